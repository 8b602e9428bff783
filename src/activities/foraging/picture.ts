import type { ItemId } from '../../foundation/config/config.items';
import { element } from '../../foundation/page/element';
import { iconUrl } from '../../game/bag/inventory';

/** An item's large picture, or the small one where the large one can't be had. */
export function largePicture(item: ItemId): HTMLImageElement {
  const made = element('img', { attributes: { src: iconUrl(item, true), alt: '' } });
  // Without a network, as in a wood, a large picture that was never shown before can't be fetched.
  made.addEventListener('error', () => (made.src = iconUrl(item)), { once: true });
  return made;
}
