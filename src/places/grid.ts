import { CONFIG } from '../foundation/config/config';
import { RADIANS, R_LON, type GeoPoint } from '../map/earth/geo';

/** Metres in a degree of latitude, as every grid of places counts them. */
export const METERS_PER_LAT = R_LON;

/** Metres in a degree of longitude; close to the poles no fewer than a fifth of those at the equator. */
export const metersPerLon = (lat: number): number => R_LON * Math.max(0.2, Math.cos(lat * RADIANS));

/** Metres between two points of the grid that places of a surface stand on. */
export const gridStep = (): number => CONFIG.poi.surface.stepMeters ?? 1.4 * CONFIG.poi.nearMeters;

/** Metres between points that lie close together, measured with the degrees at `from`. */
export const metersFrom = (from: GeoPoint, { lon, lat }: GeoPoint): number =>
  Math.hypot((lon - from.lon) * metersPerLon(from.lat), (lat - from.lat) * METERS_PER_LAT);
