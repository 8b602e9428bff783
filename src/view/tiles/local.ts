import type { Projection, WorldPoint } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import { ringArea } from './areas';
import type { Path } from './path';

/** In square metres. An outline with a smaller area is a line or a point, and encloses nothing. */
const LEAST_AREA = 1e-3;

/** A line in metres around a tile's centre, without repeated points. */
export function toLocalLine(proj: Projection, center: WorldPoint, line: readonly LonLat[]): Path {
  const path: Path = [];
  for (const [lon, lat] of line) {
    const x = proj.x(lon) - center.x;
    const z = proj.z(lat) - center.z;
    if (x !== path.at(-2) || z !== path.at(-1)) path.push(x, z);
  }
  return path;
}

/**
 * The outline and its holes, without the repeated last points. Empty if the outline encloses nothing: otherwise, the
 * first hole would be taken for the outline.
 */
export function toLocalRings(proj: Projection, center: WorldPoint, rings: readonly LonLat[][]): Path[] {
  const [outline, ...holes] = rings.map((ring) => toLocalRing(proj, center, ring));
  if (!outline || ringArea(outline) < LEAST_AREA) return [];
  return [outline, ...holes.filter((hole) => hole.length)];
}

/** Empty when the ring has too few points to enclose anything. */
function toLocalRing(proj: Projection, center: WorldPoint, ring: readonly LonLat[]): Path {
  if (ring.length < 4) return [];
  const path: Path = [];
  for (const [lon, lat] of ring) path.push(proj.x(lon) - center.x, proj.z(lat) - center.z);
  if (path[0] === path.at(-2) && path[1] === path.at(-1)) path.length -= 2;
  return path;
}
