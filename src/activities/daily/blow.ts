import type { Arena } from '../../trials/battle/arena';

export type Aim = 'good' | 'fair' | 'bad';

const LOOKS: Record<Aim, string> = { good: 'foe', fair: 'missed', bad: '' };

/** Calls out over the picture how a blow went. `top` is a CSS length. */
export function callBlow({ box, rise }: Arena, aim: Aim, words: string, top: string): void {
  // Quick blows would write over each other.
  box.querySelector('.battle-number')?.remove();
  rise(words, LOOKS[aim], '50%', top);
}
