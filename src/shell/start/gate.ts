import { element } from '../../foundation/page/element';
import './gate.css';

declare global {
  /** The page's own way to reload where the code that came may be broken. */
  const startAnew: () => void;
}

export interface Gate {
  block: HTMLElement;
  show: () => void;
  hide: () => void;
}

/** A screen that stands before the map: one sheet on the wanderer's table. */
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

/** Takes the loading cover away: something else is to be seen. */
export const booted = (): void => document.getElementById('booting')?.remove();
