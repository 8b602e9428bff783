import type { Scene } from '../../quests/frame/scene';

export type Aim = 'good' | 'fair' | 'bad';

/** Calls out over the picture how a blow went. `top` is a CSS length. */
export function callBlow({ box, rise }: Scene, aim: Aim, words: string, top: string): void {
  // Quick blows would write over each other.
  box.querySelector('.risen')?.remove();
  rise(words, aim, '50%', top);
}
