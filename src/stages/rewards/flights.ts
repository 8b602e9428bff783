import { wantsLessMotion } from '../../foundation/device/effects';
import { element } from '../../foundation/page/element';
import { randomBetween } from '../../foundation/rng';
import { kozep, offBy, play, type ScreenPoint } from './layer';

export { kozep, type ScreenPoint };

export interface RewardFlightOptions {
  fajta: 'coins' | 'xp';
  n: number;
  honnan: ScreenPoint | undefined;
  cel: Element;
  /** A caption that shows for a moment where the flight starts. */
  felirat?: string;
  /** Called with each part that lands; together the parts are `n`. */
  erkezik?: (part: number) => void;
  /** Called once, after the last part. */
  vege?: () => void;
}

/** What flies: one piece for every `worth` coins or points, but at most `most` pieces. */
const PIECES = {
  coins: {
    worth: 4,
    most: 10,
    label: 'erme',
    piece: () => element('img', { class: 'fx-erme', attributes: { src: 'icons/coin.webp', alt: '' } }),
  },
  xp: { worth: 12, most: 7, label: 'xp', piece: () => element('span', { class: 'fx-xp' }) },
};
const LEAST_PIECES = 3;

/** The highest point of a flight, in pixels below the upper edge of the screen. */
const HIGHEST = 16;

/** After this time, the pieces still in the air are paid at once: on a hidden page, none would land. */
const STALL_MS = 2600;

/** Splits an amount into whole parts, the larger ones first. */
const shares = (amount: number, count: number): number[] =>
  Array.from({ length: count }, (_, i) => Math.floor(amount / count) + (i < amount % count ? 1 : 0));

/** Lets a reward fly to its counter. */
export function repul({ fajta, n, honnan, cel, felirat, erkezik, vege }: RewardFlightOptions): void {
  const amount = Math.max(0, Math.round(n));
  const goal = kozep(cel);
  if (amount === 0 || !honnan || !goal || wantsLessMotion()) {
    erkezik?.(amount);
    vege?.();
    return;
  }
  const { worth, most, label, piece } = PIECES[fajta];
  const count = Math.min(most, Math.max(LEAST_PIECES, Math.ceil(amount / worth)));
  const inAir = shares(amount, count);

  const land = (pieces: number) => {
    if (inAir.length === 0) return;
    const part = inAir.splice(0, pieces).reduce((sum, share) => sum + share, 0);
    if (part > 0) erkezik?.(part);
    if (inAir.length === 0) vege?.();
  };
  if (felirat) showLabel(felirat, label, honnan);
  for (let i = 0; i < count; i++) {
    fly(piece(), honnan, goal, i, () => {
      land(1);
      jump(cel);
    });
  }
  setTimeout(land, STALL_MS, count);
}

function showLabel(text: string, kind: string, at: ScreenPoint): void {
  const frames = [
    { transform: 'scale(0.7)', opacity: 0 },
    { transform: 'translateY(-40%) scale(1.08)', opacity: 1, offset: 0.25 },
    { transform: 'translateY(-170%)', opacity: 0 },
  ];
  play(element('span', { class: `fx-felirat ${kind}` }, text), at, frames, { duration: 1300, easing: 'ease-out' });
}

/** Lets a piece pop out beside the start, and fly to the goal in an arc. */
function fly(piece: HTMLElement, from: ScreenPoint, goal: ScreenPoint, i: number, landed: () => void): void {
  const way = { x: goal.x - from.x, y: goal.y - from.y };
  const angle = randomBetween(0, 2 * Math.PI);
  const far = randomBetween(26, 56);
  const out = { x: Math.cos(angle) * far, y: Math.sin(angle) * far * 0.7 };
  const peak = Math.min(out.y, way.y) - randomBetween(60, 110);
  // Otherwise, the arc to a goal near the upper edge would leave the screen.
  const top = { x: (out.x + way.x) / 2 + randomBetween(-30, 30), y: Math.max(peak, HIGHEST - from.y) };
  const frames = [
    { transform: offBy(0, 0, 0.4), opacity: 0 },
    { transform: offBy(out.x, out.y, 1.1), opacity: 1, offset: 0.18 },
    { transform: offBy(top.x, top.y, 0.95), opacity: 1, offset: 0.55 },
    { transform: offBy(way.x, way.y, 0.55), opacity: 0.9 },
  ];
  const timing = { duration: randomBetween(820, 980), delay: 120 + 70 * i, easing: 'cubic-bezier(.45,.05,.55,.95)' };
  play(piece, from, frames, timing, landed);
}

/** Lets the counter jump when a piece lands. */
function jump(goal: Element): void {
  goal.classList.remove('fx-erkez');
  // Forces a new layout, without which the animation wouldn't start again.
  goal.getBoundingClientRect();
  goal.classList.add('fx-erkez');
  goal.addEventListener('animationend', () => goal.classList.remove('fx-erkez'), { once: true });
}
