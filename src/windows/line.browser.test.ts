import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { element } from '../foundation/page/element';
import { queueWindow } from './line';

const account = vi.hoisted(() => ({ signedIn: true }));
vi.mock(import('../foundation/client/auth'), async (original) => ({
  ...(await original()),
  ready: () => true,
  isLoggedIn: () => account.signedIn,
}));

type Name = Parameters<typeof queueWindow>[0];

const NAMES: Name[] = ['position', 'level', 'rank', 'safety', 'system', 'gift', 'login', 'tutorial'];
const LONG_MS = 30_000;

let wanting: Name[] = [];
let unready: Name | undefined;
let opened: Name[] = [];
const part = (id: string) => element('div', { id, attributes: { hidden: true } });
const [ours, menu, fog] = [part('ours-popup'), part('menu'), part('intro-fog')];

beforeAll(() => {
  vi.useFakeTimers();
  document.body.append(ours, menu, fog);
  for (const name of NAMES) {
    queueWindow(name, {
      waits: () => wanting.includes(name),
      ready: () => name !== unready && ours.hidden === true,
      open: () => {
        opened.push(name);
        wanting = wanting.filter((other) => other !== name);
        ours.hidden = false;
        setTimeout(() => (ours.hidden = true), 2000);
      },
      forget: () => (wanting = wanting.filter((other) => other !== name)),
    });
  }
});

afterEach(() => {
  [wanting, opened, unready] = [[], [], undefined];
  for (const cover of [menu, fog]) cover.hidden = true;
  vi.restoreAllMocks();
  vi.advanceTimersByTime(LONG_MS);
});

afterAll(() => void vi.useRealTimers());

test.each<[string, () => void, Name[], Name[]]>([
  ['all open in their order, one at a time', () => undefined, NAMES, NAMES.toReversed()],
  [
    'one that may soon come holds back those behind it',
    () => (unready = 'system'),
    ['rank', 'gift', 'system'],
    ['gift'],
  ],
  [
    'over the menu only those that need no calm',
    () => (menu.hidden = false),
    ['rank', 'gift', 'login'],
    ['login', 'gift'],
  ],
  ['none before the player sees the town', () => (fog.hidden = false), ['system', 'login'], []],
  ['none on a hidden page', () => vi.spyOn(document, 'hidden', 'get').mockReturnValue(true), ['rank', 'gift'], []],
])('waiting windows: %s', (_, arrange, names, order) => {
  arrange();
  wanting = names;
  vi.advanceTimersByTime(2 * LONG_MS);
  expect(opened).toEqual(order);
});

test('the calm counts from its last interruption', () => {
  wanting = ['rank'];
  for (let i = 0; i < 20; i++) {
    menu.hidden = !menu.hidden;
    vi.advanceTimersByTime(500);
  }
  expect(opened).toEqual([]);
  vi.advanceTimersByTime(500);
  expect(opened).toEqual(['rank']);
});

test('waiting windows are dropped at sign-out', () => {
  menu.hidden = false;
  wanting = ['rank'];
  vi.advanceTimersByTime(1000);
  account.signedIn = false;
  vi.advanceTimersByTime(1000);
  account.signedIn = true;
  menu.hidden = true;
  vi.advanceTimersByTime(LONG_MS);
  expect(opened).toEqual([]);
});
