import type { GeoPoint } from '../../map/earth/geo';
import type { SiteRecord } from '../../map/worker/messages';
import { cfg, enabled } from './settings';

export interface BoardPoint extends GeoPoint {
  type: 'board';
  /** The board's identity, on every device and day. */
  key: string;
  name: string;
  cat: string;
}

export interface TownHall extends GeoPoint {
  name?: string | null;
}

export interface BoardTests {
  /** Whether a point lies on water. */
  vizen?: (lon: number, lat: number) => boolean;
  /** Whether a point lies right beside a place that can be claimed. */
  foglalt?: (lon: number, lat: number) => boolean;
}

const LON_METERS = 111_320;
const LAT_METERS = 110_540;
const RADIANS = Math.PI / 180;

/** Metres between two points that lie close together, the same in both directions. */
export function meters(a: GeoPoint, b: GeoPoint): number {
  const east = (a.lon - b.lon) * LON_METERS * Math.cos(((a.lat + b.lat) / 2) * RADIANS);
  return Math.hypot(east, (a.lat - b.lat) * LAT_METERS);
}

/** Whole degrees in the cosine: the borders of the cells hang on nothing but the position. */
function cella({ lon, lat }: GeoPoint, size: number): string {
  const x = Math.floor((lon * LON_METERS * Math.cos(Math.floor(lat) * RADIANS)) / size);
  return `${x}:${Math.floor((lat * LAT_METERS) / size)}`;
}

function boardAt(cat: string, { lon, lat }: GeoPoint, name?: string | null): BoardPoint {
  return { type: 'board', key: `b|${lon.toFixed(5)},${lat.toFixed(5)}`, name: (name ?? '').trim(), cat, lon, lat };
}

function candidates(sites: readonly SiteRecord[], townhalls: readonly TownHall[]): BoardPoint[] {
  const { cats, townhall, townhallOffsetMeters } = cfg();
  const south = townhallOffsetMeters / LAT_METERS;
  const halls = townhall ? townhalls : [];
  return [
    ...halls.map(({ lon, lat, name }) => boardAt('townhall', { lon, lat: lat - south }, name)),
    ...sites.filter(({ cat }) => cats.includes(cat)).map((site) => boardAt(site.cat, site, site.name)),
  ];
}

function isBetter(a: BoardPoint, b: BoardPoint, cats: readonly string[]): boolean {
  // A town hall is in no list, so its -1 comes before every site.
  const lead = cats.indexOf(a.cat) - cats.indexOf(b.cat);
  if (lead !== 0) return lead < 0;
  if ((a.name === '') !== (b.name === '')) return a.name !== '';
  return a.key < b.key;
}

/** Where the notice boards stand: at most one in a cell, the same for every player. */
export function boardPoints(
  sites: readonly SiteRecord[],
  townhalls: readonly TownHall[],
  { vizen, foglalt }: BoardTests = {},
): BoardPoint[] {
  if (!enabled()) return [];
  const { cats, cellMeters } = cfg();
  const seen = new Set<string>();
  const best = new Map<string, BoardPoint>();
  for (const board of candidates(sites, townhalls)) {
    const { key, lon, lat } = board;
    if (!Number.isFinite(lon) || !Number.isFinite(lat) || seen.has(key)) continue;
    // A refused point counts as seen: a second one at the same place stays out too.
    seen.add(key);
    if (vizen?.(lon, lat) || foglalt?.(lon, lat)) continue;
    const cell = cella(board, cellMeters);
    const held = best.get(cell);
    if (!held || isBetter(board, held, cats)) best.set(cell, board);
  }
  return [...best.values()].toSorted((a, b) => (a.key < b.key ? -1 : 1));
}
