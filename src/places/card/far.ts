import { element } from '../../foundation/page/element';
import type { WorldPoint } from '../../map/earth/geo';
import { metersAway } from '../near';
import { distanceText } from './distance';

/** Shows the distance to the card's place, on the picture that `cover` makes. */
export const distanceLabel = element('span', { id: 'poi-distance' });
let metersShown = Number.NaN;

/** Updates the distance as the player moves; cheap enough to be called in each frame. */
export function paintDistance(place: WorldPoint): void {
  const meters = metersAway(place);
  if (meters === metersShown) return;
  metersShown = meters;
  distanceLabel.textContent = distanceText(meters);
}
