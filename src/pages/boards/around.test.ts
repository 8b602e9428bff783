import { afterEach, expect, test, vi } from 'vitest';
import { conquer, MILL, mill, startChronicle } from '../../game/chronicle/testing';
import { spot } from '../../places/testing';
import type { BoardPlace } from '../../places/types';

const map = vi.hoisted(() => ({ places: [] as object[] }));
vi.mock(import('../../places/list/list'), async (original) => ({
  ...(await original()),
  poiItems: () => map.places as never[],
}));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

const board: BoardPlace = { ...spot, type: 'board', key: 'b|19,47', cat: 'poi/pub' };
const wood = { ...spot, type: 'forest', id: 'wood', lon: 19.01, owned: 'other' };
const chest = { ...spot, type: 'treasure', key: 't|chest', coins: 9 };
const grass = { ...spot, type: 'forage', key: 'f|grass', place: 'park' } as const;

test('a board keeps what stood around it at the first look of the day, but for what is gone since', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-10-20T12:00:00Z') });
  const device = await startChronicle();
  const found = async () => {
    const { tipusok, szabad, idegen, gyujto, lada } = (await import('./around')).tablaKornyek(board);
    return [tipusok.join(), szabad, idegen, gyujto, lada];
  };
  map.places = [];
  expect(await found()).toEqual(['', 0, 0, 0, 0]);
  // First the board's own part of the map arrives, then the view moves on to another tile.
  map.places = [board, { ...spot, ...mill, id: 'mill' }, chest, grass];
  const first = ['windmill', 1, 0, 1, 1];
  expect(await found()).toEqual(first);
  map.places = [board, wood];
  expect(await found()).toEqual(first);

  (await import('../../places/made/treasure')).open(chest);
  (await import('../../places/made/forage')).exhaust(grass);
  conquer(device, mill, Date.now());
  const left = ['windmill', 0, 0, 0, 0];
  expect(await found()).toEqual(left);
  vi.resetModules();
  expect(await found()).toEqual(left);
  vi.setSystemTime(Date.parse('2026-10-21T12:00:00Z'));
  expect((await found())[0]).toBe('forest');
});

test('a new UTC day renews a board’s chests, but not its other places', async () => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ now: Date.parse('2026-10-20T15:00:00-04:00') });
  await startChronicle();
  const { tablaKornyek } = await import('./around');
  map.places = [board, { ...spot, ...mill, id: 'mill' }, chest];
  expect(tablaKornyek(board)).toMatchObject({ tipusok: ['windmill'], lada: 1 });
  vi.setSystemTime(Date.parse('2026-10-20T21:00:00-04:00'));
  map.places = [board, wood];
  expect(tablaKornyek(board)).toMatchObject({ tipusok: ['windmill'], lada: 0 });
});

test('a rival’s place is counted even if its owner becomes known after the first look', async () => {
  const { chronicle } = await startChronicle();
  const { tablaKornyek } = await import('./around');
  const woods = Array.from({ length: 30 }, (_, i) => ({ ...wood, id: `wood ${i}`, name: `${i}`, owned: null }));
  map.places = [board, ...woods, { ...spot, ...mill, id: 'mill' }];
  expect(tablaKornyek(board).idegen).toBe(0);
  const held = { ...mill, key: MILL, owner: 'Bors', owned_since: '2026-10-19', claims: 1 };
  chronicle.setRemoteArea({ minLon: 19, minLat: 47, maxLon: 20, maxLat: 48 }, [held]);
  // The new list has the mill's owner; then the mill's tile is unloaded.
  map.places = [board, ...woods, { ...spot, ...mill, id: 'mill', owned: 'other' }];
  expect(tablaKornyek(board).idegen).toBe(1);
  map.places = [board, ...woods];
  expect(tablaKornyek(board).idegen).toBe(1);
});
