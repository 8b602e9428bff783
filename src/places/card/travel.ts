import { CONFIG } from '../../foundation/config/config';
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import type { WorldPoint } from '../../map/earth/geo';
import { doors } from '../../windows/doors';
import { showNotice } from '../../windows/notice/notice';
import { metersAway } from '../near';

/** What it costs to do something at a place from afar, in litres of elixir. */
export const poiTravelCost = (place: WorldPoint): number =>
  Math.max(1, Math.ceil((metersAway(place) / 1000) * (CONFIG.elixir.perKm || 2)));

/**
 * Asks whether to pay for the journey. A screen reader reads the question out with the first button, which takes the
 * focus.
 */
export const travelQuestion = (id: string, text: string, yes: () => unknown, no: () => void): HTMLElement[] => [
  element('p', { id: `${id}-text` }, text),
  button(t('poi.remoteYes'), yes, {
    id: `${id}-yes`,
    class: 'main-button remote',
    attributes: { 'aria-describedby': `${id}-text` },
  }),
  button(t('poi.remoteNo'), no, { id: `${id}-no` }),
];

/**
 * Tells the player that the journey costs more elixir than they have, and where to buy more. The card stays open
 * meanwhile.
 */
export function tellNoElixir(cost: number): void {
  const { market } = doors;
  showNotice({
    icon: 'elixir',
    kind: 'bad',
    title: t('elixir.empty'),
    lines: [
      t('poi.remoteNoElixir', { cost, have: player.elixir }),
      market ? t('elixir.market', { price: market.elixirPrice }) : '',
    ],
    action: market && { label: t('menu.market'), run: market.open, returnsToCard: true },
    keepPoi: true,
  });
}
