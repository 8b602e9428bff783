/*
 * Fills the store with every known key, plays on while the store refuses writes, then clears it in
 * one of three ways. What is left must match the lists below exactly, and the running modules must
 * be back at their starting values too.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { STORED } from '../foundation/keys';
import { conquer, mill, startChronicle } from './chronicle/testing';

afterEach(() => void vi.unstubAllGlobals());

const SETTINGS = ['appleWeb', 'locale', 'effects', 'haptics', 'audio', 'compass'];
const MARKS = ['device', 'session', 'signout', 'played', 'sysmsg', 'pushAsk', 'tutorial', 'safety', 'mapskip'];
const WORLD = ['game', 'weather', 'mapfind', 'map.last'];
const TRIALS = ['quiz', 'riddle', 'dice', 'makao'];
const TRACES = ['view', 'places', 'places.remote', 'placecheck', 'tourBoot', 'offer.owned', 'lang.pending'];
const DAYS = ['maze', 'fishing', 'fishing.records', 'woodcut', 'harvest', 'handcar', 'wells', 'sunday', 'boards'];
const NOTICES = ['poivisit', 'poionce'];
/** A new player has these at once. */
const BEGINS_WITH = { coins: '10', hp: '{"n":30}' };

/**
 * What outlives all three endings; `KEPT` adds what only a deletion removes.
 */
const STAYS = [...SETTINGS, ...MARKS, ...WORLD];
const KEPT = [...STAYS, ...TRIALS, ...TRACES];

// The gift date 'daily' outlives a wipe but not a handover, which keeps the day's games and
// notices instead.
test.each([
  ['wipe', [...KEPT, 'daily']],
  ['deletion', STAYS],
  ['handover', [...KEPT, ...DAYS, ...NOTICES]],
] as const)('a %s deletes the game, not the device’s data', async (ending, kept) => {
  // Each key gets the filler 'x' first; the entries after the spread replace it where the game
  // needs a real value, so xp is 1450.
  const device = await startChronicle(
    {
      ...Object.fromEntries(Object.values(STORED).flatMap((room) => Object.keys(room).map((name) => [name, 'x']))),
      xp: 1450,
      deaths: 3,
      name: 'Ilka',
      daily: '2026-02-28',
    },
    '',
  );
  const { player, chronicle, guards, store } = device;
  const { clearStored } = await import('../foundation/stored');
  const bag = await import('./bag/inventory');
  const eagle = await import('./eagle/eagle');
  const inbox = await import('./inbox/messages');

  // What a full store refuses is kept in memory only, and must be deleted all the same.
  store.full = true;
  conquer(device, mill, Date.now());
  bag.add('makk');
  eagle.add();
  guards.addPool(3);
  inbox.add('msg.daily');
  // The store must take writes again before the clearing, or the new player's 10 coins and 30 hp
  // couldn't be found in it.
  store.full = false;
  clearStored(ending);

  const left = Object.fromEntries([...store.entries].map(([key, value]) => [key.replace('kestrine.', ''), value]));
  // Comparing whole sorted lists fails on a key left behind as well as on one deleted by mistake.
  expect(Object.keys(left).toSorted()).toEqual([...kept, ...Object.keys(BEGINS_WITH)].toSorted());
  expect(left).toMatchObject(BEGINS_WITH);
  expect(player).toMatchObject({ xp: 0, level: 1, coins: 10, hp: 30, elixir: 50, name: 'Wayfarer' });
  expect(player.snapshot().deaths).toBe(0);
  expect([chronicle.exportAll(), inbox.list(), bag.total(), eagle.until(), guards.pool()]).toEqual([[], [], 0, 0, 0]);
});
