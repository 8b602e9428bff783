import { CONFIG } from '../foundation/config/config';
import type { WorldPoint } from '../map/earth/geo';
import { viewer } from '../view/live';

/** True metres from the player to a point; infinitely many before the map runs. */
export function metersAway({ x, z }: WorldPoint): number {
  const map = viewer();
  if (!map) return Infinity;
  const at = map.scene.marker.position;
  // The scale halfway is exact enough even for a way across a whole country.
  return Math.hypot(x - at.x, z - at.z) / map.proj.unitsPerMeter((z + at.z) / 2);
}

/** Whether the player stands at the place now. */
export const helyKozel = (place: WorldPoint): boolean => metersAway(place) <= CONFIG.poi.nearMeters;
