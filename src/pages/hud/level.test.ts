import { beforeAll, expect, test, vi } from 'vitest';
import { fakeStore } from '../../foundation/testing/fakestore';
import type { WaitingWindow } from '../../windows/line';

const game = vi.hoisted(() => ({ owned: 0, told: [] as (string | undefined)[], line: {} as WaitingWindow }));
vi.mock('../../game/chronicle/queries', () => ({ summary: () => ({ owned: game.owned }) }));
vi.mock('../../windows/line', () => ({
  queueWindow: (_: string, waiting: WaitingWindow) => void (game.line = waiting),
}));
vi.mock('../../windows/notice/notice', () => ({
  showNotice: ({ title }: { title?: string }) => void game.told.push(title),
}));

async function start() {
  vi.resetModules();
  vi.stubGlobal('window', new EventTarget());
  const { syncOwned, wireLevel } = await import('./level');
  wireLevel();
  return syncOwned;
}

let syncOwned: Awaited<ReturnType<typeof start>>;

beforeAll(async () => {
  // Enough for level 6, which needs a place.
  fakeStore({ 'kestrine.xp': '1000' });
  syncOwned = await start();
});

/** What the player is told in a calm moment. */
function news() {
  game.told = [];
  if (game.line.waits()) game.line.open();
  return [...game.told, game.line.waits()];
}

/** The order of the cases matters: each begins where the one before ended. */
test.each([
  ['the first place is won', [1], false, 'level.up'],
  ['the place is lost', [0], false, 'level.demoted'],
  ['the place is won back', [1], false, 'level.regained'],
  ['lost and won back before being told', [0, 1], false, undefined],
  ['the server takes the place', [0], true, 'level.demoted'],
  ['the server returns the place', [1], true, undefined],
])('%s', (_, owned, fromServer, title) => {
  for (const n of owned) {
    game.owned = n;
    syncOwned(fromServer);
  }
  expect(news()).toEqual(title ? [title, false] : [false]);
});

test('another game on this device begins without the news and the levels of the one before', async () => {
  const { clearStored } = await import('../../foundation/stored');
  const { player } = await import('../../game/player/player');
  game.owned = 0;
  syncOwned();
  clearStored('handover');
  syncOwned(true);
  expect(news()).toEqual([false]);
  player.addXp(1000, 'quiz');
  game.owned = 1;
  syncOwned();
  expect(news()).toEqual(['level.up', false]);
});

test('a place lost before there was a map is told once, however often the game is closed before', async () => {
  game.owned = 0;
  await start();
  await start();
  expect(news()).toEqual(['level.demoted', false]);
  await start();
  expect(news()).toEqual([false]);
});

test('places not yet downloaded neither lower the level nor are announced when they come', async () => {
  const store = fakeStore({ 'kestrine.xp': '1000', 'kestrine.sync': '{"missing":true}' });
  game.owned = 0;
  syncOwned = await start();
  const { player } = await import('../../game/player/player');
  expect([player.level, ...news()]).toEqual([6, false]);
  player.die();
  expect(player).toMatchObject({ level: 5, xp: 670 });
  store.setItem('kestrine.sync', '{}');
  syncOwned(true);
  expect([player.level, ...news()]).toEqual([2, false]);

  // The loss of a place that this device had counted is news, even if some places were missing here meanwhile.
  game.owned = 1;
  syncOwned(true);
  store.setItem('kestrine.sync', '{"missing":true}');
  game.owned = 0;
  syncOwned(true);
  expect([player.level, ...news()]).toEqual([5, false]);
  store.setItem('kestrine.sync', '{}');
  syncOwned(true);
  expect([player.level, ...news()]).toEqual([2, 'level.demoted', false]);
});
