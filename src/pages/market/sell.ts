import { largePicture } from '../../activities/foraging/picture';
import type { ItemId } from '../../foundation/config/config.items';
import { announce } from '../../foundation/events';
import { button, type Child, element, fill } from '../../foundation/page/element';
import { stepper } from '../../foundation/page/stepper';
import { t } from '../../foundation/text/strings';
import { all, count as held, iconUrl, itemName } from '../../game/bag/inventory';
import { price as priceOf } from '../../game/bag/prices';
import { push } from '../../sync/sync';
import { showNotice } from '../../windows/notice/notice';
import { sell } from './deals';
import { goods, type Stall, ware } from './parts';

const rowOf = (key: ItemId) => `sell-${key}`;

export function sellList(stall: Stall): Child[] {
  const rows = all().map(({ key, name, n }) => ({
    id: rowOf(key),
    icon: element('img', { attributes: { src: iconUrl(key), alt: '', loading: 'lazy' } }),
    name: [name, element('small', {}, t('bag.count', { n }))],
    price: t('market.sell.unit', { price: priceOf(key) }),
    open: () => showSellItem(key, stall),
  }));
  return [
    element('p', {}, t('market.sell.intro')),
    rows.length > 0
      ? goods('market.sell.col.item', 'market.sell.col.price', rows)
      : element('p', { class: 'warning' }, t('market.sell.empty')),
  ];
}

function tellSold(key: ItemId, sold: number, total: number): void {
  showNotice({
    art: largePicture(key),
    title: t('market.soldTitle', { name: itemName(key) }),
    lines: [t('market.sold', { n: sold }), t('market.gained', { total }), t('market.left', { n: held(key) })],
    parazs: 'kek',
    // The player may have come from the card of a place to which the journey is paid.
    keepPoi: true,
  });
}

function showSellItem(key: ItemId, stall: Stall): void {
  const have = held(key);
  if (have === 0) {
    stall.showList();
    return;
  }
  // The price shown holds, even if the prices change while the page is open.
  const price = priceOf(key);
  const total = element('strong');
  const count = stepper({ id: 'market-count', label: t('market.quantity'), max: have, changed: paint });

  function paint(): void {
    fill(total, t('market.sell.total', { total: count.value * price }));
  }

  function trade(): void {
    const sold = sell(key, count.value, price);
    stall.showList(rowOf(key));
    if (sold === 0) return;
    announce('kestrine:misszio', { esemeny: 'sell', n: sold });
    void push();
    tellSold(key, sold, sold * price);
  }

  paint();
  stall.showPage(
    rowOf(key),
    itemName(key),
    ware(
      largePicture(key),
      element('strong', {}, t('market.sell.unit', { price })),
      element('span', {}, t('market.sell.have', { n: have })),
    ),
    element('p', {}, t('market.sell.desc')),
    count.row,
    element('p', { class: 'total' }, total),
    element(
      'div',
      { class: 'buttons' },
      button(t('market.sell.button'), trade, { id: 'market-sell', class: 'main-button' }),
    ),
  );
}
