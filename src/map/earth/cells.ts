import { RADIANS, R_LAT, R_LON, type GeoPoint } from './geo';

/** Answers whether a point is of some kind: on water, near a place that can be owned. */
export type PointTest = (lon: number, lat: number) => boolean;

/** Where the game puts nothing of its own. */
export interface ForbiddenGround {
  /** On water. */
  vizen?: PointTest;
  /** Right beside a place that can be owned. */
  foglalt?: PointTest;
}

interface Candidate extends GeoPoint {
  key: string;
  name: string;
}

/** A position to about a metre, as it stands in the keys of places. */
export const positionKey = ({ lon, lat }: GeoPoint): string => `${lon.toFixed(5)},${lat.toFixed(5)}`;

/** The grid cell of a point, the same on every device. Whole degrees in the cosine keep the columns straight. */
function cella({ lon, lat }: GeoPoint, size: number): string {
  const x = Math.floor((lon * R_LON * Math.cos(Math.floor(lat) * RADIANS)) / size);
  return `${x}:${Math.floor((lat * R_LAT) / size)}`;
}

function isBetter<T extends Candidate>(a: T, b: T, rank: (candidate: T) => number): boolean {
  const lead = rank(a) - rank(b);
  if (lead !== 0) return lead < 0;
  if ((a.name === '') !== (b.name === '')) return a.name !== '';
  return a.key < b.key;
}

/**
 * One candidate of each cell of `size` metres, sorted by key: the one of the lowest rank, then one with a name, then
 * the one with the smaller key. The order of the candidates changes nothing.
 */
export function onePerCell<T extends Candidate>(
  candidates: readonly T[],
  size: number,
  { vizen, foglalt }: ForbiddenGround = {},
  rank: (candidate: T) => number = () => 0,
): T[] {
  const seen = new Set<string>();
  const best = new Map<string, T>();
  for (const candidate of candidates) {
    const { key, lon, lat } = candidate;
    if (!Number.isFinite(lon) || !Number.isFinite(lat) || seen.has(key)) continue;
    // A refused point counts as seen: a second one at the same place stays out too.
    seen.add(key);
    if (vizen?.(lon, lat) || foglalt?.(lon, lat)) continue;
    const cell = cella(candidate, size);
    const held = best.get(cell);
    if (!held || isBetter(candidate, held, rank)) best.set(cell, candidate);
  }
  return [...best.values()].toSorted((a, b) => (a.key < b.key ? -1 : 1));
}
