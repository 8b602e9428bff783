import { element } from '../../foundation/page/element';
import type { ScreenRun } from '../../places/card/run';
import { feliratIlleszt } from '../../quests/frame/caption';

/** The box of the enemy's stage, with what is written over it. */
export interface Arena {
  box: HTMLElement;
  /** The big words in its middle; none take them away. */
  say: (text: string) => void;
  /** Shows something for a moment. */
  show: (sight: HTMLElement, ms: number) => void;
  /** Lets a few words rise from a place in the picture, named by CSS lengths. */
  rise: (words: string, look: string, left: string, top?: string) => void;
}

const RISE_MS = 1000;

export function arena(run: ScreenRun): Arena {
  const words = element('div', { class: 'battle-words', attributes: { role: 'status' } });
  const box = element('div', { class: 'battle-stage' }, words);
  const made: Arena = {
    box,
    say(text) {
      // A new element each time, so that each word beats.
      const caption = text === '' ? [] : [element('strong', {}, text)];
      words.replaceChildren(...caption);
      caption.forEach(feliratIlleszt);
    },
    show(sight, ms) {
      box.append(sight);
      run.after(ms, () => sight.remove());
    },
    rise(text, look, left, top = '') {
      const risen = element('b', { class: `battle-number ${look}` }, text);
      Object.assign(risen.style, { left, top });
      made.show(risen, RISE_MS);
    },
  };
  return made;
}
