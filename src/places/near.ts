import { CONFIG } from '../foundation/config/config';
import type { WorldPoint } from '../map/earth/geo';
import { viewer } from '../view/live';

/** Metres from the player; infinitely many before the map shows one. */
export function metersAway({ x, z }: WorldPoint): number {
  const at = viewer()?.scene.marker.position;
  return at ? Math.hypot(x - at.x, z - at.z) : Infinity;
}

/** Whether the player stands at the place now. */
export const helyKozel = (place: WorldPoint): boolean => metersAway(place) <= CONFIG.poi.nearMeters;
