import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';

/** Forward, back, and the turns to the left and to the right. */
export type Command = 'elore' | 'hatra' | 'bal' | 'jobb';

/** Pixels: a shorter movement of the finger is no swipe. */
const SWIPE = 28;

const KEYS: Readonly<Record<string, Command>> = {
  ArrowUp: 'elore',
  w: 'elore',
  ArrowDown: 'hatra',
  s: 'hatra',
  ArrowLeft: 'bal',
  a: 'bal',
  ArrowRight: 'jobb',
  d: 'jobb',
};

const BUTTONS = [
  { command: 'bal', sign: '↺', name: 'maze.left' },
  { command: 'elore', sign: '▲', name: 'maze.forward' },
  { command: 'jobb', sign: '↻', name: 'maze.right' },
  { command: 'hatra', sign: '▼', name: 'maze.back' },
] as const;

type OnCommand = (command: Command) => void;

/** The action of each key on a keyboard. */
export const mazeKeys = (onCommand: OnCommand): Record<string, () => void> =>
  Object.fromEntries(Object.entries(KEYS).map(([key, command]) => [key, () => onCommand(command)]));

/** The buttons under the player's thumbs. */
export const mazePad = (onCommand: OnCommand): HTMLElement =>
  element(
    'div',
    { class: 'game-keys maze-pad' },
    ...BUTTONS.map(({ command, sign, name }) =>
      button(sign, () => onCommand(command), { class: command, attributes: { 'aria-label': t(name), title: t(name) } }),
    ),
  );

/** The command of a swipe. A sideways swipe drags the world along: a swipe to the left turns the player right. */
function swiped(dx: number, dy: number): Command | undefined {
  if (Math.max(Math.abs(dx), Math.abs(dy)) < SWIPE) return undefined;
  if (Math.abs(dx) > Math.abs(dy)) return dx < 0 ? 'jobb' : 'bal';
  return dy < 0 ? 'elore' : 'hatra';
}

export function listenToSwipes(box: HTMLElement, onCommand: OnCommand): void {
  let from: PointerEvent | undefined;
  box.addEventListener('pointerdown', (event) => void (from = event));
  box.addEventListener('pointerup', (event) => {
    const command = from && swiped(event.clientX - from.clientX, event.clientY - from.clientY);
    from = undefined;
    if (command) onCommand(command);
  });
}
