import { element } from './element';
import { shieldFromDoubleTap } from './haste';
import './stepper.css';

/** Milliseconds until a held button starts to repeat its step, and then between two steps. */
const HELD = { after: 400, every: 70 };

export interface StepperOptions {
  /** The start of the buttons' ids, which end in `-less` and `-more`. */
  id: string;
  label: string;
  max: number;
  /** Called when the player has chosen another number. */
  changed: () => void;
}

export interface Stepper {
  row: HTMLElement;
  value: number;
  max: number;
}

/** A button that steps once for each press, and repeatedly while it is held. */
function repeatingButton(text: string, id: string, label: string, step: () => void): HTMLButtonElement {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wasHeld = false;
  // The click that ends a held press is no step. It may never come, so a click by a key or a program always counts.
  const click = ({ detail }: MouseEvent) => {
    if (!wasHeld || detail === 0) step();
    wasHeld = false;
  };
  const made = element('button', { id, attributes: { type: 'button', 'aria-label': label }, on: { click } }, text);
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

/** Moves the focus to the other button, since a disabled one loses it. A held key mustn't press that button too. */
function moveFocusTo(other: HTMLElement): void {
  other.focus();
  shieldFromDoubleTap(other);
}

/** A whole number from 1 upwards, between two buttons that decrease and increase it. */
export function stepper({ id, label, max: highest, changed }: StepperOptions): Stepper {
  let [value, max] = [1, highest];
  const shown = element('output');
  const stepButton = (name: string, text: string, by: number) =>
    repeatingButton(text, `${id}-${name}`, `${label} ${text}1`, () => {
      made.value += by;
      changed();
    });
  const less = stepButton('less', '−', -1);
  const more = stepButton('more', '+', 1);

  function paint(): void {
    // Screen readers read out every text that is set here, and the market sets the same number again each second.
    if (shown.textContent !== String(value)) shown.textContent = String(value);
    const held = document.activeElement;
    less.disabled = value <= 1;
    more.disabled = value >= max;
    if (held === less && less.disabled) moveFocusTo(more);
    if (held === more && more.disabled) moveFocusTo(less);
  }

  const made: Stepper = {
    row: element(
      'div',
      { class: 'stepper', attributes: { role: 'group', 'aria-label': label } },
      element('span', {}, label),
      less,
      shown,
      more,
    ),
    get value() {
      return value;
    },
    set value(n) {
      value = n;
      paint();
    },
    get max() {
      return max;
    },
    set max(n) {
      max = n;
      paint();
    },
  };
  paint();
  return made;
}
