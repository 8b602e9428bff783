import { element } from '../../foundation/page/element';
import type { ScreenRun } from '../../places/card/run';
import { feliratIlleszt } from './caption';

/** The box of a game's stage, with what is written over it. */
export interface GameScene {
  box: HTMLElement;
  /**
   * Shows big words over the stage, for `ms` or until the next ones; an empty text takes them away. With `aside` they
   * stand where they hide nothing.
   */
  say: (text: string, ms?: number, where?: 'aside') => void;
  /** Shows an element over the stage for `ms`. */
  show: (sight: HTMLElement, ms: number) => void;
  /** Lets a few words of the class `look` rise from a point of the picture, given in CSS lengths. */
  rise: (words: string, look: string, left: string, top?: string) => void;
}

const RISE_MS = 1000;

export function gameScene(run: ScreenRun): GameScene {
  const words = element('div', { class: 'game-words', attributes: { role: 'status' } });
  const box = element('div', { class: 'game-stage' }, words);
  let stopClearing: (() => void) | undefined;
  const fit = () => words.querySelectorAll('strong').forEach(feliratIlleszt);
  const made: GameScene = {
    box,
    say(text, ms, where) {
      stopClearing?.();
      stopClearing = ms === undefined ? undefined : run.after(ms, () => made.say(''));
      // A new element each time, so that its animation runs again.
      const caption =
        text === '' ? [] : [element('strong', { class: where ?? (text.includes(' ') ? 'phrase' : '') }, text)];
      words.replaceChildren(...caption);
      fit();
    },
    show(sight, ms) {
      box.append(sight);
      run.after(ms, () => sight.remove());
    },
    rise(text, look, left, top = '') {
      const risen = element('b', { class: `risen ${look}` }, text);
      Object.assign(risen.style, { left, top });
      made.show(risen, RISE_MS);
    },
  };
  // When a phone is turned, the words have another width to fit.
  const sizes = new ResizeObserver(fit);
  sizes.observe(words);
  run.signal.addEventListener('abort', () => sizes.disconnect());
  return made;
}
