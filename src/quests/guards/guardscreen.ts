import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { button, element, fill } from '../../foundation/page/element';
import { stepper } from '../../foundation/page/stepper';
import { t } from '../../foundation/text/strings';
import { siegeState } from '../../game/chronicle/claim';
import { poiKey } from '../../game/chronicle/key';
import { costText } from '../../game/chronicle/siege';
import { daysLeft, guardsAt, pool, station } from '../../game/guards/guards';
import type { CardScreen } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import { doors } from '../../windows/doors';
import { showNotice } from '../../windows/notice/notice';
import { flash } from '../../windows/status';

/** Who guards the place, and what that costs a besieger. */
export function guardLines(place: MapPlace): string[] {
  const key = poiKey(place);
  const guards = guardsAt(key);
  if (!guards) return [t('guard.none')];
  return [
    t('guard.have', { n: guards.n, days: daysLeft(key) }),
    t('guard.effect', { what: costText(siegeState(place).needBy) }),
  ];
}

const poolLine = () => (pool() > 0 ? t('guard.pool', { n: pool() }) : t('guard.poolEmpty'));

function post(place: MapPlace, n: number, days: number): void {
  if (!station(poiKey(place), n, days)) {
    flash(t('guard.short', { n: n * days, have: pool() }));
    return;
  }
  announce('kestrine:misszio', { esemeny: 'guard' });
  showNotice({
    icon: 'guard',
    title: t('guard.done', { n, days }),
    lines: [...guardLines(place), poolLine()],
  });
}

/** Where the holder of a place posts hired mercenaries. */
export const guardScreen = (place: MapPlace): CardScreen => ({
  title: t('guard.title'),
  render(host, card) {
    const { maxAtOnce, maxDays } = CONFIG.guards;
    const total = element('p', { id: 'guard-cost', attributes: { role: 'status' } });
    const count = stepper({ id: 'guard-count', label: t('guard.count'), max: maxAtOnce, changed: paint });
    const days = stepper({ id: 'guard-days', label: t('guard.days'), max: maxDays, changed: paint });
    const send = button(t('guard.place'), () => post(place, count.value, days.value), {
      id: 'guard-place',
      class: 'main-button',
    });

    function paint(): void {
      const cost = count.value * days.value;
      fill(total, t('guard.cost', { n: cost }));
      send.disabled = cost > pool();
    }
    paint();
    const { market } = doors;
    const hire = () => {
      card.close();
      market?.open();
    };
    host.append(
      ...[...guardLines(place), poolLine()].map((line) => element('p', {}, line)),
      count.row,
      days.row,
      total,
      element(
        'div',
        { class: 'buttons' },
        send,
        pool() === 0 && market && button(t('menu.market'), hire, { id: 'guard-market' }),
      ),
    );
  },
});
