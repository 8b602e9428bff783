import type { ItemId } from '../../foundation/config/config.items';
import { button, element } from '../../foundation/page/element';
import { loadImage } from '../../foundation/page/loading';
import { LOCALE, t } from '../../foundation/text/strings';
import { catalog, count, iconUrl, itemName } from '../../game/bag/inventory';
import { showPage, showSubpage } from '../page';
import './bag.css';

const pocketId = (key: ItemId) => `item-${key}`;

function pocket(key: ItemId, name: string, n: number): HTMLElement {
  const content = [
    element('img', { attributes: { src: iconUrl(key), alt: '', loading: 'lazy' } }),
    element('span', {}, name, element('b', {}, t('bag.count', { n }))),
  ];
  return element(
    'li',
    {},
    n > 0
      ? button(content, () => showItemCard(key), { id: pocketId(key), class: 'pocket' })
      : element('div', { class: 'pocket missing' }, ...content),
  );
}

/** Shows everything that a bag can hold, beginning with what the player has most of. */
export function showInventory(): void {
  const items = catalog()
    .map((key) => ({ key, name: itemName(key), n: count(key) }))
    .toSorted((a, b) => b.n - a.n || a.name.localeCompare(b.name, LOCALE));
  showPage(
    t('bag.title'),
    items[0]?.n === 0 && element('p', {}, t('bag.empty')),
    element('ul', { class: 'bag' }, ...items.map(({ key, name, n }) => pocket(key, name, n))),
  );
}

export function showItemCard(key: ItemId): void {
  const image = element('img', { attributes: { alt: '' } });
  const frame = element('div', { class: 'item-picture' }, image);
  loadImage(image, iconUrl(key, true), frame);

  function back(): void {
    showInventory();
    document.getElementById(pocketId(key))?.focus();
  }
  showSubpage(
    { title: t('bag.title'), back, backLabel: t('bag.back') },
    frame,
    element('p', { class: 'item-name' }, itemName(key)),
    element('p', { class: 'item-count' }, t('bag.count', { n: count(key) })),
  );
}
