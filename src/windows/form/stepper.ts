import { button, type Child, element } from '../../foundation/page/element';
import './stepper.css';

/** Milliseconds until a held button goes on by itself, and from then on between its steps. */
const HELD = { after: 400, every: 70 };

export interface Stepper {
  row: HTMLElement;
  value: number;
  /** Shows the value, up to the highest that is allowed now. */
  paint: (most: number) => void;
}

/** Steps once for a press, and on and on while it is held. */
function holdable(sign: string, id: string, step: () => void): HTMLButtonElement {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wasHeld = false;
  const made = button(
    sign,
    () => {
      if (!wasHeld) step();
      wasHeld = false;
    },
    { id },
  );
  const goOn = () => {
    if (made.disabled || !made.isConnected) return;
    wasHeld = true;
    step();
    timer = setTimeout(goOn, HELD.every);
  };
  made.addEventListener('pointerdown', () => {
    wasHeld = false;
    timer = setTimeout(goOn, HELD.after);
  });
  for (const end of ['pointerup', 'pointerleave', 'pointercancel']) {
    made.addEventListener(end, () => clearTimeout(timer));
  }
  return made;
}

/** A number from 1 up that the player changes with two buttons; what else belongs to it stands behind them. */
export function stepper(id: string, label: string, changed: () => void, ...more: Child[]): Stepper {
  function step(by: number, pressed: HTMLElement, other: HTMLElement): void {
    made.value += by;
    changed();
    // A button that goes off would drop the focus.
    if (pressed.matches(':disabled')) other.focus();
  }
  const minus = holdable('−', `${id}-less`, () => step(-1, minus, plus));
  const plus = holdable('+', `${id}-more`, () => step(1, plus, minus));
  const shown = element('output');
  const row = element(
    'div',
    { id, class: 'stepper', attributes: { role: 'group', 'aria-label': label } },
    element('span', {}, label),
    minus,
    shown,
    plus,
    ...more,
  );
  const made: Stepper = {
    row,
    value: 1,
    paint(most) {
      shown.textContent = String(made.value);
      minus.disabled = made.value <= 1;
      plus.disabled = made.value >= most;
    },
  };
  return made;
}
