import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { t } from '../foundation/text/strings';
import { doors } from './doors';
import { lazyPart } from './part';

const notice = () => document.getElementById('notice-popup')?.checkVisibility() ?? false;
const busy = () => document.getElementById('part-busy') !== null;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  document.getElementById('notice-ok')?.click();
  vi.useRealTimers();
});

test('a part is fetched once, under a busy page on which nothing else begins', async () => {
  const bring = vi.fn(() => new Promise<string>((resolve) => setTimeout(resolve, 5000, 'game')));
  const [game, other] = [lazyPart(bring), lazyPart(async () => 'other')];
  const run = vi.fn();
  game.open(run);
  game.open(run);
  other.open(run);
  expect([busy(), run.mock.calls]).toEqual([true, []]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(busy()).toBe(false);
  game.open(run);
  expect([run.mock.calls, bring.mock.calls.length, notice()]).toEqual([[['game'], ['game']], 1, false]);
});

test.each([
  ['fails to come twice', 2, () => Promise.reject(new TypeError('no network'))],
  ['never comes', 1, () => new Promise<string>(() => {})],
])('a part that %s leaves the player in place and offers a new page; the next tap tries again', async (_, n, bring) => {
  const come = vi.fn<() => Promise<string>>().mockResolvedValue('game');
  for (let i = 0; i < n; i++) come.mockImplementationOnce(bring);
  const game = lazyPart(come);
  const run = vi.fn();
  const close = vi.fn();
  doors.placeCard = { close, locked: () => false };
  game.open(run);
  await vi.advanceTimersByTimeAsync(30_000);
  expect([busy(), notice(), run.mock.calls, close.mock.calls]).toEqual([false, true, [], []]);
  expect(document.getElementById('notice-action')?.textContent).toBe(t('err.reload'));
  game.open(run);
  await vi.advanceTimersByTimeAsync(0);
  expect(run.mock.calls).toEqual([['game']]);
});

test('one lost request goes unnoticed', async () => {
  const come = vi.fn<() => Promise<string>>().mockRejectedValueOnce(new TypeError('lost')).mockResolvedValue('game');
  const run = vi.fn();
  lazyPart(come).open(run);
  await vi.advanceTimersByTimeAsync(0);
  expect([notice(), run.mock.calls]).toEqual([false, [['game']]]);
});

test('a part isn’t opened once its screen was left', async () => {
  const left = new AbortController();
  const run = vi.fn();
  lazyPart(async () => 'game').open(run, left.signal);
  left.abort();
  await vi.advanceTimersByTimeAsync(0);
  expect([busy(), notice(), run.mock.calls]).toEqual([false, false, []]);
});
