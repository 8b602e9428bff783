import type { LonLat } from '../../map/file/types';
import type { FeatureGeometry } from '../../map/tiles/types';

export interface Box {
  minX: number;
  minY: number;
  maxX: number;
  maxY: number;
}

/** A polygon with the box around its outer ring, in degrees. */
export interface BoxedPolygon extends Box {
  /** The outer ring, then the holes. */
  rings: LonLat[][];
}

/** An outer ring of fewer points, the first repeated at the end, has no inside. */
const LEAST_RING = 4;

/** The polygons of a surface, each with its own holes. */
export function polygonsOf({ type, coordinates }: FeatureGeometry): LonLat[][][] {
  const polygons = type === 'Polygon' ? [coordinates] : type === 'MultiPolygon' ? coordinates : [];
  return polygons.filter(([outer]) => outer && outer.length >= LEAST_RING);
}

export function boxOf(ring: readonly LonLat[]): Box {
  const box = { minX: Infinity, minY: Infinity, maxX: -Infinity, maxY: -Infinity };
  for (const [x, y] of ring) {
    if (x < box.minX) box.minX = x;
    if (x > box.maxX) box.maxX = x;
    if (y < box.minY) box.minY = y;
    if (y > box.maxY) box.maxY = y;
  }
  return box;
}

export const boxed = (rings: LonLat[][]): BoxedPolygon => ({ rings, ...boxOf(rings[0] ?? []) });

/** The longitudes at which a ring crosses a latitude. */
function crossings(ring: readonly LonLat[], lat: number): number[] {
  const found: number[] = [];
  let before = ring.at(-1);
  for (const at of ring) {
    if (before && at[1] > lat !== before[1] > lat) {
      found.push(((before[0] - at[0]) * (lat - at[1])) / (before[1] - at[1]) + at[0]);
    }
    before = at;
  }
  return found;
}

const isInside = (crossed: readonly number[], lon: number): boolean =>
  crossed.reduce((inside, edge) => (lon < edge ? !inside : inside), false);

export const inRing = (ring: readonly LonLat[], lon: number, lat: number): boolean =>
  isInside(crossings(ring, lat), lon);

/** A test for the points of one latitude: whether they lie inside a polygon's outer ring and in no hole. */
export function rowIn([outer = [], ...holes]: LonLat[][], lat: number): (lon: number) => boolean {
  const border = crossings(outer, lat);
  const gaps = border.length ? holes.map((hole) => crossings(hole, lat)) : [];
  return (lon) => isInside(border, lon) && !gaps.some((gap) => isInside(gap, lon));
}

const inPolygon = (rings: LonLat[][], lon: number, lat: number): boolean => rowIn(rings, lat)(lon);

export const inBox = ({ minX, minY, maxX, maxY }: Box, lon: number, lat: number): boolean =>
  lon >= minX && lon <= maxX && lat >= minY && lat <= maxY;

export const inAny = (polygons: readonly BoxedPolygon[], lon: number, lat: number): boolean =>
  polygons.some((polygon) => inBox(polygon, lon, lat) && inPolygon(polygon.rings, lon, lat));
