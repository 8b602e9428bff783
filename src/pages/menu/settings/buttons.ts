import { button, element } from '../../../foundation/page/element';
import { inheritFocus } from '../../../foundation/page/focus';
import { t, type TextKey } from '../../../foundation/text/strings';

export interface OnOffButton {
  made: HTMLButtonElement;
  /** Shows a state, or a sign in place of one that isn't known. */
  paint: (on: boolean | '…' | '–') => void;
}

/** A button that shows whether something is on. It takes no second press before the first has had its effect. */
export function onOffButton(label: TextKey, press: () => void | Promise<void>): OnOffButton {
  const state = element('b');
  const made = button([t(label), state], () => whileDisabled(made, press), {
    class: 'switch sheet-choice',
    attributes: { role: 'switch', 'aria-checked': 'false' },
  });
  return {
    made,
    paint(on) {
      state.textContent = typeof on === 'string' ? on : t(on ? 'menu.audio.on' : 'menu.audio.off');
      made.ariaChecked = String(on === true);
    },
  };
}

/** Disables a button while its work lasts, and then gives it the focus back. */
export async function whileDisabled(pressed: HTMLButtonElement, work: () => void | Promise<void>): Promise<void> {
  pressed.disabled = true;
  await work();
  pressed.disabled = false;
  inheritFocus(pressed);
}

export interface Switch {
  bekapcsolva: () => boolean;
  /** Sets the state, and returns the one that holds from now on. */
  allit: (on: boolean) => boolean;
}

/** A switch for a setting that is stored on this device. */
export function switchButton(label: TextKey, { bekapcsolva, allit }: Switch): HTMLButtonElement {
  const { made, paint } = onOffButton(label, () => paint(allit(!bekapcsolva())));
  paint(bekapcsolva());
  return made;
}

export const hint = (key: TextKey): HTMLElement => element('p', { class: 'hint' }, t(key));
