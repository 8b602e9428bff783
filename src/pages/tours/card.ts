import { CONFIG } from '../../foundation/config/config';
import { button, type Child, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { tourCfg } from '../../game/missions/settings';
import type { TourState } from '../../game/missions/state';
import * as tours from '../../game/missions/tours';
import { current, metersTo } from '../../map/earth/gpsfix';
import { madeFront } from '../../places/card/fronts/made';
import { poiCoverUrl } from '../../places/card/parts';
import type { CardContext, CardFront } from '../../places/card/screen';
import { poiDescription } from '../../places/card/story';
import type { BootPlace } from '../../places/types';
import { push } from '../../sync/sync';
import { showNotice } from '../../windows/notice/notice';
import { flash } from '../../windows/status';
import { chooseLength, chosenRoute, findBoot, turaAjanlat } from './offer';
import { turaLepes } from './progress';
import { turaMutat } from './route';
import { tourArt } from './finished';
import { turaHely, turaHossz } from './words';
import './card.css';

let shown: CardContext | undefined;

export const tourCardOpen = (): boolean => shown?.run.over === false;

/** Repaints the open card after the tour or the offer changed, or closes it when neither is left. */
export function renewTourCard(): void {
  if (tours.tour() || turaAjanlat()) shown?.renew();
  else if (tourCardOpen()) shown?.close();
}

const line = (text: string): HTMLElement => element('p', {}, text);

function tellFar(meters: number): void {
  showNotice({
    art: tourArt(),
    kind: 'bad',
    title: t('tour.farTitle'),
    lines: [t('tour.far', { m: Number.isFinite(meters) ? Math.round(meters) : '?', r: tourCfg().radius })],
    keepPoi: true,
  });
}

/** Takes the tour of the chosen length, if the player stands at its start. */
function turaIndul(card: CardContext): void {
  const start = turaAjanlat()?.start;
  const route = chosenRoute();
  if (!start || !route) return;
  const away = metersTo(start);
  if (away > tourCfg().radius) {
    tellFar(away);
    return;
  }
  const answer = tours.tourAccept(start, route);
  if (!answer.ok) {
    flash(answer.reason === 'cooldown' ? t('tour.cooldown', { n: tours.tourCooldownLeft() }) : t('mission.gone'));
    return;
  }
  card.close();
  turaMutat(route.path);
  turaLepes(start);
  void push();
}

/** Shows the chosen route on the map. Closing the card drops the choice, so it is set again. */
function viewOnMap(card: CardContext): void {
  const route = chosenRoute();
  if (!route) return;
  card.close();
  chooseLength(route.length);
  turaMutat(route.path);
}

function drop(): void {
  if (!tours.tourDrop()) return;
  flash(t('tour.dropped'));
  void push();
  const at = current();
  if (at) void findBoot(at, true);
}

const turaDropAsk = () =>
  showNotice({
    icon: 'fail',
    kind: 'bad',
    title: t('tour.dropTitle'),
    lines: [t('tour.dropAsk', { n: tourCfg().dropCooldownMin })],
    okLabel: t('mission.keep'),
    action: { label: t('mission.dropYes'), run: drop },
    keepPoi: true,
  });

function takenTour(taken: TourState, card: CardContext): Child[] {
  const { len, dist, got, cps, started, path } = taken;
  return [
    element('h3', {}, `${t('tour.active')} · ${turaHossz(len)}`),
    line(t('tour.status', { got, n: cps.length, m: Math.max(0, Math.round(dist - tours.tourWalked(taken))) })),
    !started && line(t('tour.toStart')),
    line(t('mission.untilMidnight')),
    element(
      'div',
      { class: 'buttons' },
      button(
        t('tour.show'),
        () => {
          card.close();
          turaMutat(path);
        },
        { id: 'tour-show', class: 'main-button' },
      ),
      button(t('mission.drop'), turaDropAsk, { id: 'tour-drop' }),
    ),
  ];
}

function promisedReward(length: number): Child[] {
  const route = turaAjanlat()?.routes[length];
  if (!route) return [t('tour.noRoute')];
  const min = tours.tourMinutes(route);
  if (tours.tourPaidLeft() === 0) return [t('tour.optionXp', { min, xp: tours.tourXp(route) })];
  return [`${t('tour.option', { min, n: tours.tourCoins(route) })} `, element('span', {}, t('tour.plusGift'))];
}

/** Scrolls the buttons for the chosen length into view. */
const scrollToButtons = (): void =>
  document.getElementById('tour-go')?.parentElement?.scrollIntoView({ block: 'nearest' });

function lengthChoice(length: number): HTMLButtonElement {
  const isChosen = turaAjanlat()?.chosen === length;
  return button(
    [element('strong', {}, turaHossz(length)), element('span', {}, ...promisedReward(length))],
    () => {
      chooseLength(turaAjanlat()?.chosen === length ? undefined : length);
      scrollToButtons();
    },
    {
      id: `tour-${length}`,
      class: 'sheet-choice',
      attributes: { 'aria-pressed': String(isChosen), disabled: !turaAjanlat()?.routes[length] },
    },
  );
}

function note(): Child {
  const wait = tours.tourCooldownLeft();
  if (wait > 0) return line(t('tour.cooldown', { n: wait }));
  return tours.tourPaidLeft() === 0 && line(t('tour.unpaid', { n: CONFIG.missions.tour.dailyRewarded }));
}

function offeredTours(card: CardContext): Child[] {
  const route = chosenRoute();
  return [
    element('h3', {}, t('tour.choose')),
    element('div', { id: 'tour-lengths' }, ...tourCfg().lengths.map(lengthChoice)),
    note(),
    route &&
      element(
        'div',
        { class: 'buttons' },
        line(t('tour.safety')),
        button(`${t('tour.go')} · ${turaHossz(route.length)}`, () => turaIndul(card), {
          id: 'tour-go',
          class: 'main-button',
          attributes: { disabled: tours.tourCooldownLeft() > 0 },
        }),
        button(t('tour.preview'), () => viewOnMap(card), { id: 'tour-preview' }),
      ),
  ];
}

/** The card of a walking tour: its lengths to choose from, or how far the taken one has come. */
export function tourFront(boot: BootPlace): CardFront {
  const story = poiDescription('tour');
  const front = madeFront(boot, {
    cover: poiCoverUrl('tour'),
    story: () => story,
    offer(now, card) {
      const taken = tours.tour();
      const where = turaHely(taken?.start ?? turaAjanlat()?.start ?? now);
      return [element('p', { id: 'tour-where' }, where), ...(taken ? takenTour(taken, card) : offeredTours(card))];
    },
  });
  return {
    ...front,
    render(host, card) {
      shown = card;
      card.run.signal.addEventListener('abort', () => chooseLength());
      front.render(host, card);
      scrollToButtons();
    },
  };
}
