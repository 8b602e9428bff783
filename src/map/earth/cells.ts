import { RADIANS, R_LAT, R_LON, type GeoPoint } from './geo';

/** Tells whether a point has some property, such as lying on water. */
export type PointTest = (lon: number, lat: number) => boolean;

/** Tests for points where the game places nothing of its own. */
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

/** A position rounded to about a metre, as used in the keys of places. */
export const positionKey = ({ lon, lat }: GeoPoint): string => `${lon.toFixed(5)},${lat.toFixed(5)}`;

/**
 * The grid cell of a point, the same on every device. The cosine is taken of whole degrees, so that columns run
 * straight within each degree of latitude.
 */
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
 * Chooses one candidate in each grid cell of `size` metres: the one of the lowest rank; among equals, one with a name;
 * then the one with the smallest key. The result is sorted by key and doesn't depend on the order of `candidates`.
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
    // Forbidden points count as seen, so that a second candidate with the same key is left out too.
    seen.add(key);
    if (vizen?.(lon, lat) || foglalt?.(lon, lat)) continue;
    const cell = cella(candidate, size);
    const held = best.get(cell);
    if (!held || isBetter(candidate, held, rank)) best.set(cell, candidate);
  }
  return [...best.values()].toSorted((a, b) => (a.key < b.key ? -1 : 1));
}
