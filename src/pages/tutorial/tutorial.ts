import { isLoggedIn } from '../../foundation/client/auth';
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { ownedPlaces, player } from '../../game/player/player';
import { settled } from '../../sync/sync';
import { queueWindow } from '../../windows/line';
import { artIcon } from '../../windows/pictures';
import { createWindow, type Opening, type WindowView } from '../../windows/window';
import { markSafety, markSeen, seen } from './marks';
import { pages } from './pages';
import './tutorial.css';

const SWIPE_PX = 50;

const guide = createWindow('tutorial-popup', { layer: 2, idPrefix: 'tut' });
let opening: Opening | undefined;
let current = 0;

function view(): WindowView {
  const all = pages();
  const page = all[current] as (typeof all)[number];
  const isLast = current === all.length - 1;
  // The last page's note is the advice on safety in the street.
  if (page.note) markSafety();
  const step = t('tut.step', { n: current + 1, osszes: all.length });
  const dots = all.map((_, i) => element('li', { class: i === current ? 'now' : '' }));
  const back = button(t('tut.prev'), () => turn(-1), { id: 'tut-prev', attributes: { hidden: current === 0 } });
  const next = button(t(isLast ? 'tut.start' : 'tut.next'), () => turn(1), { id: 'tut-next', class: 'main-button' });
  return {
    art: page.art,
    title: page.title,
    content: [
      element(
        'div',
        { class: 'tut-page' },
        element('p', { id: 'tut-text' }, page.text),
        page.note !== undefined && element('p', { id: 'tut-note' }, artIcon('warning'), element('span', {}, page.note)),
      ),
      element('ol', { id: 'tut-dots', attributes: { role: 'img', 'aria-label': step } }, ...dots),
      element('div', { class: 'buttons', attributes: { 'aria-live': 'off' } }, back, next),
    ],
  };
}

/** Lets screen readers read out a turned page, since the focus stays on the button. The first page is read anyway. */
function tellTurns(on: boolean): void {
  for (const part of guide.block.querySelectorAll('.window-title, .window-body')) part.ariaLive = on ? 'polite' : null;
}

/** Turns to the next or the previous page. From the last one, the next step closes the guide. */
function turn(by: 1 | -1): void {
  if (current + by < 0) return;
  if (current + by === pages().length) {
    closeTutorial();
    return;
  }
  current += by;
  guide.block.dataset.turn = by > 0 ? 'on' : 'back';
  tellTurns(true);
  opening?.repaint(view());
}

/** Opens the guide at its first page. */
export function openTutorial(): void {
  markSeen();
  current = 0;
  delete guide.block.dataset.turn;
  tellTurns(false);
  opening = guide.open(view());
}

const closeTutorial = (): void => guide.close();

function followKeys({ key }: KeyboardEvent): void {
  if (key === 'ArrowRight') turn(1);
  if (key === 'ArrowLeft') turn(-1);
}

/** A finger drawn over the guide turns its pages, but never closes it. */
function followFinger(): void {
  let from = 0;
  guide.block.addEventListener('pointerdown', ({ x }) => (from = x));
  guide.block.addEventListener('pointerup', ({ x }) => {
    if (from - x >= SWIPE_PX && current < pages().length - 1) turn(1);
    if (x - from >= SWIPE_PX) turn(-1);
  });
}

/** Opens the guide for a new player; others don't need it. */
function greet(): void {
  if (player.xp === 0 && ownedPlaces() === 0) openTutorial();
  else markSeen();
}

/** Shows the guide once to a new player, after the first sync: that may bring an old player's game to a new phone. */
export function wireTutorial(): void {
  guide.block.addEventListener('keydown', followKeys);
  followFinger();
  queueWindow('tutorial', {
    waits: () => !seen() || guide.isOpen,
    ready: () => !guide.isOpen && (!isLoggedIn() || settled()),
    open: greet,
  });
}
