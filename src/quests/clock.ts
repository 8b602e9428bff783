import { svgElement, element } from '../foundation/page/element';
import { t } from '../foundation/text/strings';
import { standingOf } from '../game/player/share';
import type { ScreenRun } from '../places/card/run';
import './clock.css';

const TICK_MS = 100;
/** The shares of the time left at which the clock changes its colour. */
const LIMITS = { warn: 1 / 2, low: 1 / 4 };
const RADIUS = 19;

const twoDigits = (n: number) => String(n).padStart(2, '0');

/** Seconds as minutes and seconds. */
export const percMasodperc = (s: number): string => `${twoDigits(Math.floor(s / 60))}:${twoDigits(s % 60)}`;

/** Milliseconds that are left, as minutes and seconds, rounded up: 0:00 shows only when the time is over. */
export function percMp(ms: number): string {
  const s = Math.max(0, Math.ceil(ms / 1000));
  return `${Math.floor(s / 60)}:${twoDigits(s % 60)}`;
}

export interface RoundTimer {
  node: HTMLElement;
  stop: () => void;
}

const ring = (): SVGCircleElement => svgElement('circle', { cx: 22, cy: 22, r: RADIUS, pathLength: 1 });

/**
 * The clock over a trial. It compares times instead of counting ticks, so that a page in the background gains nothing,
 * and stops when the trial's screen is left.
 */
export function quizTimer(
  run: ScreenRun,
  seconds: number,
  onEnd: () => void,
  { mmss = false }: { mmss?: boolean } = {},
): RoundTimer {
  const arc = ring();
  const number = element('span');
  const node = element(
    'div',
    { class: 'round-clock', attributes: { role: 'timer', title: t('quest.timeLeft') } },
    svgElement('svg', { viewBox: '0 0 44 44' }, ring(), arc),
    number,
  );

  const start = Date.now();
  const stop = run.every(TICK_MS, tick);
  function tick(): void {
    const left = Math.max(0, seconds - (Date.now() - start) / 1000);
    const whole = Math.ceil(left);
    number.textContent = mmss ? percMasodperc(whole) : String(whole);
    arc.style.strokeDashoffset = String(1 - left / seconds);
    node.dataset.standing = standingOf(left / seconds, LIMITS);
    if (left > 0) return;
    stop();
    onEnd();
  }
  tick();
  return { node, stop };
}
