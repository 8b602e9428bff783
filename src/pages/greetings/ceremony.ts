import { rezeg } from '../../foundation/device/haptics';
import { listen } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { shieldFromDoubleTap } from '../../foundation/page/haste';
import { randomBetween } from '../../foundation/rng';
import { t, type TextKey } from '../../foundation/text/strings';
import type { RankUpDetail } from '../../game/player/player';
import { sfx } from '../../stages/sound/audio';
import { queueWindow } from '../../windows/line';
import { artIcon, picture } from '../../windows/pictures';
import { keepGesturesFromMap } from '../../windows/window';
import './ceremony.css';

const SPARKS = 22;
/** Milliseconds from the opening; the times of the animations are in the style sheet. */
const AT = { landing: 480, focus: 1700, backdrop: 1800 };
const FADE_MS = 320;

function spark(): HTMLElement {
  const direction = randomBetween(0, 2 * Math.PI);
  const distance = randomBetween(90, 210);
  const made = element('i');
  made.style.cssText = `
    --x: ${Math.round(Math.cos(direction) * distance)}px;
    --y: ${Math.round(Math.sin(direction) * distance * 0.85 - 30)}px;
    animation-delay: ${randomBetween(0.48, 0.73)}s;
    animation-duration: ${randomBetween(0.9, 1.6)}s`;
  return made;
}

const crest = (rank: string): HTMLElement =>
  element(
    'div',
    { class: 'ceremony-crest' },
    element('div', { class: 'ceremony-wave' }),
    picture('ui/rang-pajzs.webp', { class: 'ceremony-shield' }),
    element('div', { class: 'ceremony-coin' }, artIcon(`ranks/${rank.replace('rank.', '')}`)),
    ...Array.from({ length: SPARKS }, spark),
  );

/** Celebrates a new rank over the whole screen. */
function rangCeremonia({ level, rank, gift }: RankUpDetail): void {
  const over = new AbortController();
  const go = button(t('rankup.ok'), close, { class: 'main-button' });
  const ceremony = element(
    'dialog',
    { id: 'rang-popup', attributes: { 'aria-labelledby': 'ceremony-name', autofocus: true } },
    element('div', { class: 'ceremony-rays' }),
    element('p', { class: 'ceremony-caption' }, t('rankup.title')),
    crest(rank),
    element('h2', { id: 'ceremony-name' }, element('span', { class: 'ceremony-text' }, t(rank as TextKey))),
    element('p', { class: 'ceremony-level' }, t('rankup.level', { level })),
    gift > 0 && element('p', { class: 'ceremony-gift' }, artIcon('coin'), t('level.gift', { n: gift })),
    element('div', { class: 'buttons ceremony-go' }, go),
  );

  function close(): void {
    if (over.signal.aborted) return;
    over.abort();
    ceremony.classList.add('leaving');
    setTimeout(() => {
      // Gives the focus back to the element that had it before.
      ceremony.close();
      ceremony.remove();
    }, FADE_MS);
  }

  const opened = performance.now();
  const later = (ms: number, act: () => void) => void setTimeout(() => over.signal.aborted || act(), ms);
  later(AT.landing, () => {
    sfx('rang');
    rezeg('rang');
  });
  later(AT.focus, () => go.focus({ preventScroll: true }));

  const { signal } = over;
  ceremony.addEventListener('keydown', ({ key }) => key === 'Enter' && close(), { signal });
  ceremony.addEventListener(
    'click',
    // An early tap was meant for the map.
    ({ target }) => target === ceremony && performance.now() - opened > AT.backdrop && close(),
    { signal },
  );
  ceremony.addEventListener('cancel', (event) => {
    event.preventDefault();
    close();
  });
  keepGesturesFromMap(ceremony);
  document.body.append(ceremony);
  ceremony.showModal();
  shieldFromDoubleTap(ceremony);
}

/** Ranks reached before the ceremony can open share one ceremony, which names the sum of their gifts. */
export function wireRangCeremonia(): void {
  let reached: RankUpDetail | undefined;
  listen('kestrine:rang', (rang) => (reached = { ...rang, gift: rang.gift + (reached?.gift ?? 0) }));
  queueWindow('rank', {
    waits: () => reached !== undefined,
    open: () => {
      if (reached) rangCeremonia(reached);
      reached = undefined;
    },
    forget: () => (reached = undefined),
  });
}
