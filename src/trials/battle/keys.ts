import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { timeOf } from '../../foundation/page/haste';
import { t } from '../../foundation/text/strings';
import { keyIcon } from './icons';

const ANSWER_MS = 220;

/** How a key answers: to a hit, to a critical hit, or to a wrong press. */
const ANSWERS = {
  good: { boxShadow: ['0 0 0 5px #fdf3dc', '0 0 0 5px transparent'], filter: ['brightness(1.7)', 'none'] },
  critical: { boxShadow: ['0 0 34px 9px #ffd76a', '0 0 34px 9px transparent'], filter: ['brightness(2.2)', 'none'] },
  bad: { boxShadow: ['0 0 0 5px #e0503c', '0 0 0 5px transparent'], filter: ['brightness(0.5)', 'none'] },
} satisfies Record<string, PropertyIndexedKeyframes>;

export interface BattleKeys {
  /** Called with the key that was pressed, and when: a busy device reports presses late. */
  onPress: ((key: number, at: number) => void) | undefined;
  node: HTMLElement;
  /** The number keys of a keyboard press the buttons, too: with Tab, nobody would reach the lit one in time. */
  shortcuts: Readonly<Record<string, () => void>>;
  /** Lights a key, which dims within `ms`, and darkens all others. */
  light: (key: number | undefined, ms?: number) => void;
  answer: (key: number, how: keyof typeof ANSWERS) => void;
}

/** A held Enter would click again and again. */
function ignoreRepeats(event: KeyboardEvent): void {
  if (event.repeat && event.key === 'Enter') event.preventDefault();
}

/** The buttons of a fight. They answer to the finger's touch, not to its lifting: here tens of milliseconds count. */
export function battleKeys(): BattleKeys {
  const keys = CONFIG.enemies.reaction.keys.map(({ id, icon, color }, i) => {
    const onDown = (event: PointerEvent) => {
      event.preventDefault();
      made.onPress?.(i, event.timeStamp);
    };
    // Only clicks by keyboard: those of a finger were already handled as `pointerdown`.
    const onClick = (event: MouseEvent) => {
      if (event.detail === 0) made.onPress?.(i, timeOf(event));
    };
    const name = element('span', {}, t(`battle.key.${id}`));
    const on = { pointerdown: onDown, click: onClick, keydown: ignoreRepeats };
    const key = element(
      'button',
      { attributes: { type: 'button', 'aria-keyshortcuts': i + 1 }, on },
      keyIcon(icon),
      name,
    );
    key.style.setProperty('--key', color);
    return key;
  });
  const made: BattleKeys = {
    onPress: undefined,
    node: element('div', { class: 'game-keys battle-keys' }, ...keys),
    shortcuts: Object.fromEntries(keys.map((_, i) => [i + 1, () => made.onPress?.(i, performance.now())])),
    light(lit, ms = 0) {
      for (const [i, key] of keys.entries()) {
        key.classList.toggle('lit', i === lit);
        key.style.setProperty('--window', `${ms}ms`);
      }
    },
    answer: (i, how) => void keys[i]?.animate(ANSWERS[how], ANSWER_MS),
  };
  return made;
}
