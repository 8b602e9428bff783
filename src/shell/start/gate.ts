import { element } from '../../foundation/page/element';
import './gate.css';

declare global {
  /** Defined in index.html: fetches the code again and reloads the page, in case the first copy was broken. */
  const startAnew: () => void;
}

export interface Gate {
  block: HTMLElement;
  show: () => void;
  hide: () => void;
}

/** A screen that covers the map, with one sheet of paper on it. */
export function createGate(id: string, ...content: Node[]): Gate {
  const block = element(
    'main',
    { id, class: 'gate', attributes: { hidden: true } },
    element('div', { class: 'menu-card' }, element('div', { class: 'window-sheet' }, ...content)),
  );
  return {
    block,
    show() {
      if (!block.isConnected) document.body.append(block);
      block.hidden = false;
      booted();
    },
    hide: () => void (block.hidden = true),
  };
}

/** Removes the loading cover, once there is something else to see. */
export const booted = (): void => document.getElementById('booting')?.remove();
