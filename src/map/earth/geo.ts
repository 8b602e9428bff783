export { lat2tileY as lat2ty, lon2tileX as lon2tx, tileX2lon as tx2lon, tileY2lat as ty2lat } from '../file/tilemath';

/** A point on the ground in metres of a projection: x to the east, z to the south. */
export interface WorldPoint {
  x: number;
  z: number;
}

export interface GeoPoint {
  lon: number;
  lat: number;
}

/** The radius of the Earth on web maps, in metres. */
const R = 6_378_137;
export const EARTH_C = 2 * Math.PI * R;
const MAX_LAT = 85.05112878;
export const RADIANS = Math.PI / 180;

/** Metres in a degree of longitude at the equator, and in one of latitude. */
export const R_LON = 111_320;
export const R_LAT = 110_540;

export function clamp(v: number, lo: number, hi: number): number {
  if (v < lo) return lo;
  return v > hi ? hi : v;
}

export const mercX = (lon: number): number => R * lon * RADIANS;
export const mercY = (lat: number): number =>
  R * Math.log(Math.tan(Math.PI / 4 + (clamp(lat, -MAX_LAT, MAX_LAT) * RADIANS) / 2));
export const mercLon = (x: number): number => x / R / RADIANS;
export const mercLat = (y: number): number => (2 * Math.atan(Math.exp(y / R)) - Math.PI / 2) / RADIANS;

/** Converts degrees to world units and back. A unit is a true metre at the latitude of the origin. */
export class Projection {
  /** World units in a metre of the Mercator projection. */
  readonly k: number;
  readonly x0: number;
  readonly y0: number;

  constructor(
    readonly lat0: number,
    readonly lon0: number,
  ) {
    this.k = Math.cos(lat0 * RADIANS);
    this.x0 = mercX(lon0);
    this.y0 = mercY(lat0);
  }

  x(lon: number): number {
    return (mercX(lon) - this.x0) * this.k;
  }

  z(lat: number): number {
    return -(mercY(lat) - this.y0) * this.k;
  }

  lon(x: number): number {
    return mercLon(x / this.k + this.x0);
  }

  lat(z: number): number {
    return mercLat(-z / this.k + this.y0);
  }

  /** World units per true metre at the latitude of `z`. */
  unitsPerMeter(z: number): number {
    return this.k * Math.cosh((this.y0 - z / this.k) / R);
  }

  /** World metres per screen pixel at a zoom level, which may be fractional. */
  mpp(zoom: number): number {
    return (EARTH_C * this.k) / (256 * 2 ** zoom);
  }

  zoomFor(mpp: number): number {
    return Math.log2((EARTH_C * this.k) / (256 * mpp));
  }
}

/** Metres between two points that lie close together. */
export function flatDistance(a: GeoPoint, b: GeoPoint): number {
  const east = (b.lon - a.lon) * R_LON * Math.cos(a.lat * RADIANS);
  const north = (b.lat - a.lat) * R_LAT;
  return Math.hypot(east, north);
}

/** The place on the segment from the origin to (dx, dy) that is nearest to (x, y): 0 at its start, 1 at its end. */
export const alongSegment = (x: number, y: number, dx: number, dy: number): number =>
  clamp((x * dx + y * dy) / (dx * dx + dy * dy || 1), 0, 1);

/** The squared distance from the point (x, y) to the segment between the origin and the point (dx, dy). */
export function segmentDistanceSq(x: number, y: number, dx: number, dy: number): number {
  const t = alongSegment(x, y, dx, dy);
  return (x - t * dx) ** 2 + (y - t * dy) ** 2;
}
