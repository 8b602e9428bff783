/*
 * Runs the search at a foraging place, as a screen on the place's card. `plan` supplies the finds
 * with their times; a ticker reveals each when it is due, takes it into the bag at once and pauses
 * the clock while it is shown. After the last one, `finish` unlocks the run, exhausts the place
 * and turns the leave button into a closing one. If the plan is empty, the screen says so and
 * offers the way back.
 */
import type { ForageItem } from '../../foundation/config/config.items';
import { rezeg } from '../../foundation/device/haptics';
import { announce } from '../../foundation/events';
import { button, element, fill } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { iconUrl, itemName } from '../../game/bag/inventory';
import { daypartNow } from '../../map/weather/now';
import type { CardContext, CardScreen } from '../../places/card/screen';
import { exhaust, plan, take } from '../../places/made/forage';
import type { ForagePlace } from '../../places/types';
import { sfx } from '../../stages/sound/audio';
import { push } from '../../sync/sync';
import { artIcon } from '../../windows/pictures';
import { calmView } from '../calm/calm';
import { emberBurst } from './embers';
import { LAND_URLS } from './lands';
import { largePicture } from './picture';
import './search.css';

const TICK_MS = 400;
/** How long a find is shown; the search pauses meanwhile. */
const SHOWN_MS = 2200;
const EMBERS = 16;

function smallPicture(item: ForageItem): HTMLImageElement {
  const name = itemName(item);
  return element('img', { attributes: { src: iconUrl(item), alt: name, title: name } });
}

/** Shows the finds one by one. The player may leave at any moment, and keeps everything found until then. */
function search(point: ForagePlace, finds: { item: ForageItem; at: number }[], host: HTMLElement, card: CardContext) {
  const { run } = card;
  const news = element('div', { class: 'find', attributes: { 'aria-live': 'polite' } });
  const stage = element(
    'div',
    { class: 'search' },
    element('div', { class: 'radar' }, element('i'), element('i'), element('i'), element('b'), artIcon('ui/szem')),
    element('p', { class: 'calm-caption calm-plate' }, t('forage.searching')),
    news,
  );
  // All finds have their places from the start. Otherwise each new one would move those before it.
  const found = element('div', { class: 'finds' }, ...finds.map(({ item }) => smallPicture(item)));
  // `next` is read on the press, not here, where it doesn't exist yet. It reaches the number of
  // finds after the last one was shown; until then the button goes back one screen.
  const leave = button(t('forage.stop'), () => (next < finds.length ? card.pop() : card.close()));
  host.append(
    calmView(LAND_URLS[point.place](daypartNow()), stage, found, element('div', { class: 'buttons' }, leave)),
  );

  /** When the search began, plus the time for which finds were shown: the search pauses meanwhile. */
  let since = Date.now();
  let next = 0;
  let shows = false;

  function revealIfDue(): void {
    // Looks at one find at a time, so the list must be sorted by `at`. Past the end this is
    // undefined, which keeps the ticker harmless after `finish`.
    const find = finds[next];
    if (find && !shows && Date.now() - since >= find.at) reveal(find.item);
  }

  function reveal(item: ForageItem): void {
    const from = Date.now();
    shows = true;
    // Taken before it is shown, so leaving during the display loses nothing. If `take` refuses,
    // the find is still displayed, but neither announced nor synced.
    if (take(point, item)) {
      announce('kestrine:misszio', { esemeny: 'forage', n: 1 });
      void push();
    }
    fill(news, largePicture(item), element('strong', { class: 'calm-plate' }, itemName(item)));
    stage.classList.add('shows');
    found.children[next]?.classList.add('found');
    emberBurst(stage, EMBERS);
    sfx('find');
    rezeg('jutalom');
    run.after(SHOWN_MS, () => {
      // Moves the start by the time really spent, even if the timer fired late. With finds at 5000
      // and 8000 and a display of 2200, the second comes 10200 after the start.
      since += Date.now() - from;
      shows = false;
      // Advances after the display, because `found.children[next]` and the leave button rely on
      // the old value until then.
      next += 1;
      if (next === finds.length) finish();
      else stage.classList.remove('shows');
    });
  }

  function finish(): void {
    run.unlock();
    // Happens here alone: a player who leaves early doesn't exhaust the place through this code.
    exhaust(point);
    announce('kestrine:forage', { key: point.key, done: true, n: finds.length });
    stage.classList.add('over');
    fill(news, artIcon('ui/zsak'), element('strong', { class: 'calm-plate' }, t('forage.done', { n: finds.length })));
    leave.textContent = t('forage.close');
    leave.className = 'main-button';
  }

  // Held until `finish` unlocks it.
  run.lock();
  run.explore();
  run.every(TICK_MS, revealIfDue);
}

export const forageScreen = (point: ForagePlace): CardScreen => ({
  title: t('forage.searchTitle'),
  render(host, card) {
    const { finds } = plan(point);
    if (finds.length > 0) {
      search(point, finds, host, card);
      return;
    }
    host.append(
      element('p', {}, t('forage.nothing')),
      element('div', { class: 'buttons' }, button(t('quest.back'), card.pop)),
    );
  },
});
