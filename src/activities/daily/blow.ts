import type { GameScene } from '../../quests/frame/scene';

export type Accuracy = 'good' | 'fair' | 'bad';

/** Shows `words` over the picture, in the colour of the blow's accuracy. `top` is a CSS length. */
export function showBlow({ box, rise }: GameScene, accuracy: Accuracy, words: string, top: string): void {
  // Otherwise the words of quick blows would overlap.
  box.querySelector('.risen')?.remove();
  rise(words, accuracy, '50%', top);
}
