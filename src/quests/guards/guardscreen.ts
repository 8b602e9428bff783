import { CONFIG } from '../../foundation/config/config';
import { announce, listen } from '../../foundation/events';
import { button, element, fill } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import { stepper } from '../../foundation/page/stepper';
import { t } from '../../foundation/text/strings';
import { siegeState } from '../../game/chronicle/claim';
import { poiKey } from '../../game/chronicle/key';
import { isMine } from '../../game/chronicle/owner';
import { costText } from '../../game/chronicle/siege';
import { daysLeft, guardsAt, pool, station } from '../../game/guards/guards';
import type { CardScreen } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import { doors } from '../../windows/doors';
import { showNotice } from '../../windows/notice/notice';
import { artIcon } from '../../windows/pictures';
import { flash } from '../../windows/status';
import { refreshHolder } from '../refreshholder';
import './guardscreen.css';

function guardsLine(place: MapPlace): string {
  const key = poiKey(place);
  const guards = guardsAt(key);
  return guards ? t('guard.have', { n: guards.n, days: daysLeft(key) }) : t('guard.none');
}

/** What the guards cost a besieger. */
const effectLine = (place: MapPlace) =>
  guardsAt(poiKey(place)) ? t('guard.effect', { what: costText(siegeState(place).needBy) }) : '';

/** Tells the holder of a place how many mercenaries guard it, and for how long. */
export const guardsView = (place: MapPlace): HTMLElement =>
  element(
    'p',
    { class: guardsAt(poiKey(place)) ? 'guard-watch' : 'guard-watch empty' },
    artIcon('mercenary'),
    guardsLine(place),
  );

const poolLine = () => (pool() > 0 ? t('guard.pool', { n: pool() }) : t('guard.poolEmpty'));

const shortLine = (n: number) => t('guard.short', { n, have: pool() });

function post(place: MapPlace, n: number, days: number): void {
  if (!station(poiKey(place), n, days)) {
    flash(shortLine(n * days));
    return;
  }
  announce('kestrine:misszio', { esemeny: 'guard' });
  showNotice({
    icon: 'guard',
    title: t('guard.done', { n, days }),
    lines: [guardsLine(place), effectLine(place), poolLine()],
  });
}

/** The screen on which the holder of a place posts hired mercenaries. */
export const guardScreen = (place: MapPlace): CardScreen => ({
  title: t('guard.title'),
  render(host, card) {
    const { maxAtOnce, maxDays } = CONFIG.guards;
    const supply = element('p');
    const total = element('p', { id: 'guard-cost', attributes: { role: 'status' } });
    const count = stepper({ id: 'guard-count', label: t('guard.count'), max: maxAtOnce, changed: paint });
    const days = stepper({ id: 'guard-days', label: t('guard.days'), max: maxDays, changed: paint });
    const send = button(t('guard.place'), ask, { id: 'guard-place', class: 'main-button' });

    /**
     * Asks the server first, since the place may be lost by now. Without an answer, or when the player leaves before it
     * comes, the mercenaries are posted all the same.
     */
    function ask(): void {
      const [n, d] = [count.value, days.value];
      const answered = card.run.guarantee(() => {
        paint();
        if (isMine(place)) {
          post(place, n, d);
          return;
        }
        card.pop();
        inheritFocus(document.getElementById('poi-quests'));
      });
      send.disabled = true;
      void refreshHolder(place).then(answered);
    }

    function paint(): void {
      const [n, have] = [count.value * days.value, pool()];
      fill(supply, poolLine());
      send.disabled = n > have;
      total.classList.toggle('short', n > have);
      fill(total, n > have && have > 0 ? shortLine(n) : t('guard.cost', { n }));
    }
    paint();
    // The market opens above this card: after hiring there, the player comes back to it.
    listen('kestrine:guards', paint, card.run.signal);
    const { market } = doors;
    const effect = effectLine(place);
    fill(
      host,
      guardsView(place),
      effect !== '' && element('p', {}, effect),
      supply,
      count.row,
      days.row,
      total,
      element(
        'div',
        { class: 'buttons' },
        send,
        pool() === 0 && market && button(t('menu.market'), market.open, { id: 'guard-market' }),
      ),
    );
  },
});
