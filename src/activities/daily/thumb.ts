import { element } from '../../foundation/page/element';

/** A button that answers as soon as it is touched. */
export function thumbButton(text: string, look: string, press: (event: PointerEvent) => void): HTMLButtonElement {
  const node = element('button', { class: look, attributes: { type: 'button' } }, text);
  answerTouch(node, press);
  return node;
}

export function answerTouch(target: HTMLElement, press: (event: PointerEvent) => void): void {
  target.addEventListener('pointerdown', (event) => {
    event.preventDefault();
    press(event);
  });
}
