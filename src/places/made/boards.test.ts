import { afterEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../../foundation/testing/fakestore';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.resetModules();
});

const board = (i: number) => ({ key: `b|${i}`, name: '', cat: 'poi/cafe', lon: 19 + i / 1000, lat: 47 });

test('the last 200 boards met are remembered, written once for all that are met together', async () => {
  vi.useFakeTimers();
  const store = fakeStore({ 'kestrine.boards': JSON.stringify([board(1), { key: 'b|x' }, null, board(0)]) });
  const write = vi.spyOn(store, 'setItem');
  const { tablaLatott, seenBoards } = await import('./boards');
  tablaLatott({ ...board(1), cat: 'townhall' });
  expect(seenBoards()).toEqual([board(1), board(0)]);
  for (let i = 2; i < 201; i++) tablaLatott(board(i));
  tablaLatott({ ...board(0), name: 'Renamed' });
  expect([seenBoards().length, seenBoards()[0]?.key, seenBoards().at(-1)?.name]).toEqual([200, 'b|2', 'Renamed']);
  const writes = () => write.mock.calls.filter(([name]) => name === 'kestrine.boards').length;
  vi.advanceTimersByTime(1999);
  expect(writes()).toBe(0);
  vi.advanceTimersByTime(5000);
  expect(writes()).toBe(1);
  expect(JSON.parse(store.getItem('kestrine.boards') ?? '')).toEqual(seenBoards());
});

test('a board that the loaded map lacks is forgotten, and no other', async () => {
  vi.useFakeTimers();
  fakeStore();
  const { points, seenBoards } = await import('./boards');
  const weak = { cat: 'poi/cafe', name: '', lon: 19.0001, lat: 47 } as const;
  const strong = { ...weak, name: 'Better', lon: 19.0002 };
  const far = { ...weak, name: 'Far', lon: 19.1 };
  points([weak, far], [], {}, () => true);
  points([weak, strong], [], {}, (lon) => lon < 19.05);
  expect(seenBoards().map(({ name }) => name)).toEqual(['Far', 'Better']);
});

test('a town hall’s board stays while the tile of the hall isn’t loaded', async () => {
  vi.useFakeTimers();
  fakeStore();
  const { points, seenBoards } = await import('./boards');
  points([], [{ name: 'Hall', lon: 19, lat: 47.0001 }], {}, () => true);
  points([], [], {}, (_, lat) => lat < 47);
  expect(seenBoards()).toHaveLength(1);
  points([], [], {}, () => true);
  expect(seenBoards()).toEqual([]);
});
