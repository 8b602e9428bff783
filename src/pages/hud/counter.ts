import { button, type Child, element } from '../../foundation/page/element';
import { artIcon } from '../../windows/pictures';
import type { GameWindow } from '../../windows/window';
import { closeOnSignOut } from '../page';

/** Says in words what a counter's picture and number mean, in its tooltip and to screen readers. */
export function describe(counter: HTMLElement, text: string): void {
  counter.title = text;
  counter.ariaLabel = text;
}

/** Tells in a window what a counter counts, until the player signs out. */
export function explain(
  explanation: GameWindow,
  { icon, title, lines, close }: { icon: string; title: string; lines: Child[]; close: string },
): void {
  const leave = button(close, () => opening.close(), { class: 'main-button' });
  const opening = explanation.open({
    art: artIcon(icon),
    title,
    content: [...lines.map((line) => element('p', {}, line)), element('div', { class: 'buttons' }, leave)],
  });
  closeOnSignOut(opening);
}
