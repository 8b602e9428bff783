import { listen } from '../../foundation/events';
import type { RewardDetail } from '../../game/player/player';
import { kozep, repul, type ScreenPoint } from '../../stages/rewards/flights';

interface RewardFlight {
  kind: RewardDetail['kind'];
  /** Milliseconds from the first reward to the flight. What comes meanwhile flies along. */
  gatherMs: number;
  /** Stands above all windows while something flies to it, and until its new sum has glowed. */
  counter: HTMLElement;
  /** The part of the counter to which the rewards fly. */
  goal: Element;
  text: (n: number) => string;
  from: () => ScreenPoint;
  earned?: (n: number) => void;
  landed?: (n: number) => void;
}

/** Milliseconds for which a counter glows when its sum has grown. */
export const GLOW_MS = 700;

/** How far the amount of experience starts below that of the coins, in pixels. */
export const BELOW_COINS = 26;

const RESULT_MARK = '#poi-popup .trial-result > .mark';

/**
 * Where rewards start to fly: from the first of these on the page, such as a pin just won or the open notice. In a game
 * the amounts rise over the picture: over the result they would cover its text.
 */
const SOURCES = [
  '.poi-pin.unnep',
  '#notice-art > *',
  '#market-purse',
  '#poi-popup .game-stage',
  RESULT_MARK,
  '#poi-popup > .menu-card',
];

/** The point of the screen where a reward starts to fly. */
export function jutalomForras(): ScreenPoint {
  for (const source of SOURCES) {
    const point = kozep(document.querySelector(source));
    // Both amounts must start above the headline, which stands right under the mark.
    if (point) return source === RESULT_MARK ? { x: point.x, y: point.y - BELOW_COINS } : point;
  }
  return { x: innerWidth / 2, y: innerHeight * 0.45 };
}

/** Whether a game still shows how it ended. Rewards wait: the raised counters would cover its clock and buttons. */
const isOutcomeShown = (): boolean => document.querySelector('.game.decided') !== null;

/** Lets the rewards of one kind fly to their counter. The flight is only for show: the player has them at once. */
export function followRewards({ kind, gatherMs, counter, goal, text, from, earned, landed }: RewardFlight): void {
  let gathered = 0;
  let flights = 0;

  function send(): void {
    if (isOutcomeShown()) {
      setTimeout(send, gatherMs);
      return;
    }
    const n = gathered;
    gathered = 0;
    flights += 1;
    counter.classList.add('raised');
    const lower = () => {
      flights -= 1;
      counter.classList.toggle('raised', flights > 0);
    };
    // The counter stays raised while its new sum glows.
    const vege = () => void setTimeout(lower, landed ? GLOW_MS : 0);
    repul({ fajta: kind, n, honnan: from(), cel: goal, felirat: text(n), erkezik: landed, vege });
  }

  listen('kestrine:jutalom', (reward) => {
    if (reward.kind !== kind || reward.n <= 0 || counter.getClientRects().length === 0) return;
    if (gathered === 0) setTimeout(send, gatherMs);
    gathered += reward.n;
    earned?.(reward.n);
  });
}
