import { onePerCell, positionKey, type ForbiddenGround } from '../../map/earth/cells';
import { RADIANS, R_LAT, R_LON, type GeoPoint } from '../../map/earth/geo';
import type { SiteRecord } from '../../map/worker/messages';
import { cfg, enabled } from './settings';

export interface BoardPoint extends GeoPoint {
  type: 'board';
  /** Identifies the board on every device and on every day. */
  key: string;
  name: string;
  cat: string;
}

export interface TownHall extends GeoPoint {
  name?: string | null;
}

/** Metres between two points that lie close together, the same in both directions. */
export function meters(a: GeoPoint, b: GeoPoint): number {
  const east = (a.lon - b.lon) * R_LON * Math.cos(((a.lat + b.lat) / 2) * RADIANS);
  return Math.hypot(east, (a.lat - b.lat) * R_LAT);
}

function boardAt(cat: string, { lon, lat }: GeoPoint, name?: string | null): BoardPoint {
  return { type: 'board', key: `b|${positionKey({ lon, lat })}`, name: (name ?? '').trim(), cat, lon, lat };
}

function candidates(sites: readonly SiteRecord[], townhalls: readonly TownHall[]): BoardPoint[] {
  const { cats, townhall, townhallOffsetMeters } = cfg();
  const south = townhallOffsetMeters / R_LAT;
  const halls = townhall ? townhalls : [];
  return [
    ...halls.map(({ lon, lat, name }) => boardAt('townhall', { lon, lat: lat - south }, name)),
    ...sites.filter(({ cat }) => cats.includes(cat)).map((site) => boardAt(site.cat, site, site.name)),
  ];
}

/** Where the notice boards stand: at most one in a cell, the same for every player. */
export function boardPoints(
  sites: readonly SiteRecord[],
  townhalls: readonly TownHall[],
  ground?: ForbiddenGround,
): BoardPoint[] {
  if (!enabled()) return [];
  const { cats, cellMeters } = cfg();
  // A town hall's category isn't in `cats`: its index, -1, puts it before every site.
  return onePerCell(candidates(sites, townhalls), cellMeters, ground, ({ cat }) => cats.indexOf(cat));
}
