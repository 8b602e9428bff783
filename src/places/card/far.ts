import { element } from '../../foundation/page/element';
import type { WorldPoint } from '../../map/earth/geo';
import { metersAway } from '../near';
import { distanceText } from './distance';

/** How far the card's place is, for its front to show where it likes. */
export const distanceLabel = element('span', { id: 'poi-distance' });
let metersShown = Number.NaN;

/** Follows the player; cheap enough for each frame. */
export function paintDistance(place: WorldPoint): void {
  const meters = metersAway(place);
  if (meters === metersShown) return;
  metersShown = meters;
  distanceLabel.textContent = distanceText(meters);
}
