import { beforeEach, expect, test, vi } from 'vitest';
import { devtools } from '../testing/devtools';
import { button } from './element';
import { clickForOverlappingTouches } from './fingers';

const AT = { one: 50, six: 250, edge: 350 };
type Spot = keyof typeof AT;
const Y = 50;

const pressed = vi.fn();
const keys = [
  ['1', 0],
  ['6', 200],
] as const;
document.body.append(
  ...keys.map(([text, left]) => {
    const key = button(text, () => pressed(text));
    key.style.cssText = `position: fixed; inset: 0 auto auto ${left}px; width: 100px; height: 100px; touch-action: none`;
    return key;
  }),
);
clickForOverlappingTouches();
beforeEach(() => void pressed.mockClear());

/** The real coordinates of a spot: the test runner shows the page scaled. */
function real(spot: Spot) {
  const { left, top, width } = window.frameElement?.getBoundingClientRect() ?? { left: 0, top: 0, width: innerWidth };
  return { x: left + (AT[spot] * width) / innerWidth, y: top + (Y * width) / innerWidth };
}

/**
 * Touches the spots with real fingers, one after the other, and lifts them all together. All events have the same time,
 * however slow the machine is.
 */
async function touch(...spots: Spot[]): Promise<void> {
  const timestamp = Date.now() / 1000;
  const touchPoints = spots.map((at, id) => ({ ...real(at), id }));
  await devtools('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp });
  await devtools('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
}

async function click(spot: Spot): Promise<void> {
  for (const type of ['mousePressed', 'mouseReleased']) {
    await devtools('Input.dispatchMouseEvent', { type, ...real(spot), button: 'left', clickCount: 1 });
  }
}

const ID: Record<Spot, number> = { one: 11, six: 12, edge: 13 };

function finger(type: 'down' | 'move' | 'up' | 'cancel', spot: Spot, at: Spot = spot, isPrimary = false): void {
  const place = { clientX: AT[at], clientY: Y };
  const options = { pointerId: ID[spot], pointerType: 'touch', isPrimary, bubbles: true, ...place };
  document.elementFromPoint(AT[spot], Y)?.dispatchEvent(new PointerEvent(`pointer${type}`, options));
}

const pause = (ms: number) => new Promise((resolve) => void setTimeout(resolve, ms));

test.each<[string, () => unknown, string[]]>([
  ['a finger alone', () => touch('one'), ['1']],
  ['overlapping taps', () => touch('one', 'six'), ['1', '6']],
  ['a broad thumb that touches twice', () => touch('six', 'six'), ['6']],
  [
    'taps beside a resting finger',
    () => {
      finger('down', 'edge');
      for (let i = 0; i < 3; i++) for (const type of ['down', 'up'] as const) finger(type, 'six');
    },
    ['6', '6', '6'],
  ],
  [
    'a tap that the browser also clicks',
    async () => {
      for (const type of ['down', 'up'] as const) finger(type, 'six');
      await click('six');
    },
    ['6'],
  ],
  [
    'a long press',
    async () => {
      finger('down', 'six');
      await pause(450);
      finger('up', 'six');
    },
    [],
  ],
  [
    'a finger held during a pinch',
    () => {
      for (const spot of ['six', 'edge'] as const) finger('down', spot);
      finger('move', 'edge', 'one');
      finger('up', 'six');
    },
    [],
  ],
  [
    'a touch after one whose end was missed',
    () => {
      finger('down', 'edge');
      finger('down', 'six', 'six', true);
      finger('up', 'six');
    },
    [],
  ],
  [
    'a touch that slides off, and one that the browser cancels',
    () => {
      for (const spot of ['six', 'one'] as const) finger('down', spot);
      finger('up', 'six', 'edge');
      finger('cancel', 'one');
    },
    [],
  ],
])('clicks from %s', async (_, play, heard) => {
  await play();
  await pause(50);
  expect(pressed.mock.calls.flat()).toEqual(heard);
});

test.each([
  ['touch', true],
  ['mouse', false],
])('the browser’s context menu is blocked for a %s on a button: %s', (pointerType, isKept) => {
  const menu = new PointerEvent('contextmenu', { pointerType, bubbles: true, cancelable: true });
  document.elementFromPoint(AT.one, Y)?.dispatchEvent(menu);
  expect(menu.defaultPrevented).toBe(isKept);
});
