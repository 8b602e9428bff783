import { beforeAll, expect, test, vi } from 'vitest';
import { player } from '../../game/player/player';
import type { Waiting } from '../../windows/line';
import { syncOwned, wireLevel } from './level';

const game = vi.hoisted(() => ({ owned: 0, told: [] as (string | undefined)[], line: {} as Waiting }));
vi.mock('../../game/chronicle/queries', () => ({ summary: () => ({ owned: game.owned }) }));
vi.mock('../../windows/line', () => ({ joinLine: (_: string, waiting: Waiting) => void (game.line = waiting) }));
vi.mock('../../windows/notice/notice', () => ({
  showNotice: ({ title }: { title?: string }) => void game.told.push(title),
}));

beforeAll(() => {
  vi.stubGlobal('window', new EventTarget());
  // Enough for level 6, which needs a place.
  player.addXp(1000, 'test');
  wireLevel();
});

/** In this order: each begins where the last one ended. */
test.each([
  ['the first place is won', [1], false, 'level.up'],
  ['it is lost', [0], false, 'level.demoted'],
  ['it is won back', [1], false, 'level.regained'],
  ['it is lost and won back before the calm', [0, 1], false, undefined],
  ['the server takes it', [0], true, 'level.demoted'],
  ['the server gives it back', [1], true, undefined],
])('%s', (_, owned, fromServer, title) => {
  for (const n of owned) {
    game.owned = n;
    syncOwned(false, fromServer);
  }
  game.told = [];
  if (game.line.waits()) game.line.open();
  expect([...game.told, game.line.waits()]).toEqual(title ? [title, false] : [false]);
});
