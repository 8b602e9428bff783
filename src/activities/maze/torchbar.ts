import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { percent } from '../../game/player/share';
import { percMp } from '../../quests/clock';

/** The bar turns orange below this share, and red in the last seconds, in which the torch also crackles. */
const LOW = 1 / 3;
export const LAST_MS = 15_000;

export interface TorchBar {
  node: HTMLElement;
  burn: (leftMs: number) => void;
  showKey: () => void;
}

const picture = (name: string, alt: string, look = '') =>
  element('img', { class: look, attributes: { src: `icons/riddle/small/${name}.png`, alt } });

/** How long the torch still burns, and whether the player holds the key. */
export function torchBar(totalMs: number): TorchBar {
  const left = element('i');
  const time = element('strong', { attributes: { role: 'timer' } });
  const key = picture('kulcs', t('maze.key'), 'maze-key');
  const bar = element('span', { class: 'torch-track' }, left);
  const node = element('div', { class: 'maze-bars' }, picture('faklya', ''), bar, time, key);
  const made: TorchBar = {
    node,
    burn(leftMs) {
      left.style.width = percent(leftMs / totalMs);
      time.textContent = percMp(leftMs);
      node.classList.toggle('fogy', leftMs < LOW * totalMs);
      node.classList.toggle('vege', leftMs <= LAST_MS);
    },
    showKey: () => key.classList.add('on'),
  };
  made.burn(totalMs);
  return made;
}
