import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { isOnTop } from '../../windows/order';

const MOST_DIGITS = 5;

export interface Keypad {
  node: HTMLElement;
  /** Removes the keypad, after the answer or when the time is up. */
  end: () => void;
}

/** Takes one whole number, by thumb or from a keyboard, until `signal` aborts; `display` shows what is typed. */
export function keypad(signal: AbortSignal, display: HTMLElement, send: (answer: number) => void): Keypad {
  let typed = '';

  function type(next: string): void {
    typed = next;
    display.textContent = typed || '?';
    ok.disabled = typed === '';
  }
  const add = (digit: string) => typed.length < MOST_DIGITS && type(typed === '0' ? digit : typed + digit);
  const remove = () => type(typed.slice(0, -1));
  const submit = () => typed !== '' && send(Number(typed));

  const digit = (n: number) => button(String(n), () => add(String(n)));
  const clear = button('⌫', remove, { attributes: { 'aria-label': t('riddle.clear') } });
  const ok = button('✓', submit, { class: 'ok', attributes: { 'aria-label': t('riddle.submit') } });
  const node = element(
    'div',
    { class: 'riddle-keys' },
    ...Array.from({ length: 9 }, (_, i) => digit(i + 1)),
    clear,
    digit(0),
    ok,
  );
  type('');
  // A tapped digit would get the focus, and Enter would then press that digit instead of sending the answer.
  node.addEventListener('mousedown', (event) => event.preventDefault());

  function press(event: KeyboardEvent): void {
    // A message may have come up over the riddle.
    if (!isOnTop(node) || event.ctrlKey || event.metaKey || event.altKey) return;
    if (/^\d$/.test(event.key)) add(event.key);
    else if (event.key === 'Backspace') remove();
    // Enter belongs to the button that has the focus.
    else if (event.key === 'Enter' && !(document.activeElement instanceof HTMLButtonElement)) submit();
    else return;
    event.preventDefault();
    event.stopPropagation();
  }
  window.addEventListener('keydown', press, { capture: true, signal });

  return {
    node,
    end() {
      window.removeEventListener('keydown', press, { capture: true });
      node.remove();
    },
  };
}
