import type { GameScene } from '../../quests/frame/scene';

export type Accuracy = 'good' | 'fair' | 'bad';

/** Calls out over the picture how a blow went. `top` is a CSS length. */
export function showBlow({ box, rise }: GameScene, accuracy: Accuracy, words: string, top: string): void {
  // Quick blows would write over each other.
  box.querySelector('.risen')?.remove();
  rise(words, accuracy, '50%', top);
}
