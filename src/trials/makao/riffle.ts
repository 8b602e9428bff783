import { MathUtils, type Object3D } from 'three';
import { ease, easeOut } from '../../stages/small/ease';
import { CARD, PAKLI } from './felt';

/** The duration of a shuffle, the same as that of its sound. */
export const SHUFFLE_MS = 4300;
/** Where the dealer holds the deck: x and z. */
const KEVER = [0, -0.04] as const;

const { lerp } = MathUtils;
const { sin, PI } = Math;

/** The height of a card that lies on this many others. */
export const heightIn = (pile: number): number => CARD.thickness * (0.5 + 1.15 * pile);

const phase = (ms: number, from: number, to: number): number => MathUtils.clamp((ms - from) / (to - from), 0, 1);

/** Lays the deck's cards as they are at a moment of the shuffle: split, riffled, knocked, cut and riffled again. */
export function keverKocka(deck: readonly Object3D[], ms: number): void {
  const half = deck.length / 2;
  const away = ease(phase(ms, 0, 300)) - ease(phase(ms, 4100, SHUFFLE_MS));
  const baseX = lerp(PAKLI[0], KEVER[0], away);
  const baseZ = lerp(PAKLI[1], KEVER[1], away);
  const split = ease(phase(ms, 300, 520));
  const knocks = 0.006 * (sin(PI * phase(ms, 1950, 2250)) + sin(PI * phase(ms, 2350, 2650)));
  const cut = sin(PI * phase(ms, 2750, 3350));

  for (const [i, card] of deck.entries()) {
    const side = i < half ? -1 : 1;
    const inHalf = i % half;
    const merged = 2 * inHalf + (side > 0 ? 1 : 0);
    const starts = 500 + (1400 * merged) / deck.length;
    const apart = easeOut(phase(ms, starts, starts + 140));
    const open = split * (1 - apart);
    const flick = sin(PI * phase(ms, 3400 + (620 * merged) / deck.length, 3560 + (620 * merged) / deck.length));
    const upper = merged >= half ? cut : 0;
    card.position.set(
      baseX + side * 0.09 * open + 0.14 * upper,
      lerp(heightIn(inHalf) + 0.012 * split, heightIn(merged), apart) + knocks + 0.04 * upper + 0.05 * flick,
      baseZ,
    );
    card.rotation.set(side * 0.18 * open + 0.9 * flick, -side * 0.32 * open, 0);
  }
}
