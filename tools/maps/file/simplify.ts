import type { LonLat } from '../../../src/map/file/types';
import type { WayFeature } from '../country';
import { boxOf } from './tilegrid';

/** How much detail a range of zooms can do without, in degrees. */
export interface Detail {
  /** The smallest span of an area that is kept. */
  leastArea: number;
  /** How far simplified lines, and the outlines of areas, may stray from the original ones. */
  lines: number;
  areas: number;
}

/** The way without the corners that nobody would see, or nothing when nobody would see the way. */
export function simplified(way: WayFeature, { leastArea, lines, areas }: Detail): WayFeature | undefined {
  const span = boxOf(way.rings.flat());
  if (way.area && Math.max(span.maxLon - span.minLon, span.maxLat - span.minLat) < leastArea) return undefined;
  const tolerance = way.area ? areas : lines;
  if (!tolerance) return way;
  const rings = way.rings.map((ring) => {
    const plain = straightened(ring, tolerance);
    return isRing(ring) && plain.length < 4 ? ring : plain;
  });
  return { ...way, rings };
}

const isRing = (line: LonLat[]): boolean => line.length > 3 && String(line[0]) === String(line.at(-1));

/** The Douglas–Peucker algorithm: leaves out corners that lie within `tolerance` of the simplified line. */
export function straightened(line: LonLat[], tolerance: number): LonLat[] {
  const [first, last] = [line[0], line.at(-1)];
  if (!first || !last || line.length < 3) return line;
  let [farthest, distance] = [0, tolerance];
  for (const [i, place] of line.entries()) {
    const away = awayFrom(place, first, last);
    if (away > distance) [farthest, distance] = [i, away];
  }
  if (!farthest) return [first, last];
  const before = straightened(line.slice(0, farthest + 1), tolerance);
  return [...before, ...straightened(line.slice(farthest), tolerance).slice(1)];
}

function awayFrom([lon, lat]: LonLat, [fromLon, fromLat]: LonLat, [toLon, toLat]: LonLat): number {
  const [dLon, dLat] = [toLon - fromLon, toLat - fromLat];
  const square = dLon * dLon + dLat * dLat;
  const share = square ? ((lon - fromLon) * dLon + (lat - fromLat) * dLat) / square : 0;
  const along = Math.min(1, Math.max(0, share));
  return Math.sqrt((lon - fromLon - along * dLon) ** 2 + (lat - fromLat - along * dLat) ** 2);
}
