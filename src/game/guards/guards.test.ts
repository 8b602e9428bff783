/*
 * Follows mercenary-days from the pool to garrisons, then merges this device's record with the
 * server's. Tests seed the stored record or start empty, and pass a fixed `NOW`, so that expiry is
 * exact.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Garrison, GuardsBundle } from '../../foundation/client/wire';
import { fakeStore } from '../../foundation/testing/fakestore';
import {
  addPool,
  adopt,
  claimBonus,
  clearAt,
  clearGuards,
  daysLeft,
  guardsAt,
  pool,
  setRemote,
  snapshot,
  station,
} from './guards';

const DAY = 86_400_000;
const NOW = Date.parse('2026-03-07T10:00:00Z');

const store = (guards: object) => fakeStore({ 'kestrine.guards': JSON.stringify({ v: 1, ...guards }) });
/**
 * With 0 days the garrison ends exactly at `NOW` and counts as expired. `at` is left out unless
 * given, because garrisons without posting times merge by another rule.
 */
const posted = (n: number, days: number, at?: number): Garrison => ({ n, until: NOW + days * DAY, ...(at && { at }) });

beforeEach(() => void fakeStore());
// Reported garrisons live in a module-level map that a new fake store doesn't empty; the mill's
// would carry over into the next test.
afterEach(() => {
  clearGuards();
  setRemote('mill');
  vi.unstubAllGlobals();
});

test('hired days go into the pool and from there to a place', () => {
  expect([addPool(0), addPool(-3), addPool(6)]).toEqual([0, 0, 6]);
  // 2.4 rounds to 2 guards: 4 days would cost 8 of the 6 in the pool, 3 days cost exactly 6.
  expect(station('mill', 2.4, 4, NOW)).toBe(false);
  expect(station('mill', 2.4, 3, NOW)).toBe(true);
  expect(pool()).toBe(0);
  expect(guardsAt('mill', NOW)).toEqual({ n: 2, until: NOW + 3 * DAY, left: 3 * DAY });
  addPool(1);
  expect(station('keep', 0, 0, NOW)).toBe(true);
  expect(guardsAt('keep', NOW)).toMatchObject({ n: 1, left: DAY });
  clearAt('mill');
  // Dismissing guards refunds nothing: the mill's 6 days and the keep's 1 stay spent.
  expect(snapshot()).toEqual({ pool: 0, hired: 7, spent: 7, places: { keep: { n: 1, until: NOW + DAY, at: NOW } } });
});

test.each([
  ['joins those there', posted(3, 5), { n: 5, until: NOW + 5 * DAY }],
  ['replaces expired ones', posted(3, 0), { n: 2, until: NOW + DAY }],
])('a reinforcement %s', (_, there, after) => {
  store({ pool: 2, places: { mill: there } });
  station('mill', 2, 1, NOW);
  expect(guardsAt('mill', NOW)).toMatchObject(after);
});

// The new posting is dated 1 ms after the stored one, which lies a minute ahead of `NOW`, so the
// server's copy loses.
test('a reinforcement counts as the later posting, also by a clock that is behind', () => {
  store({ pool: 1, places: { mill: posted(3, 5, NOW + 60_000) } });
  station('mill', 1, 1, NOW);
  adopt({ pool: 0, places: { mill: posted(3, 5, NOW + 60_000) } }, NOW);
  expect(guardsAt('mill', NOW)?.n).toBe(4);
});

// The larger garrison counts, not the sum, and the bonus stops at 8.
test.each([
  [posted(3, 1), 5, 5, 5],
  [posted(10, 1), 0, 10, 8],
  [posted(3, 0), 0, 0, 0],
])('%j here and %d at the server guard as %d, which costs %d wins', (here, there, n, bonus) => {
  store({ pool: 0, places: { mill: here } });
  setRemote('mill', { n: there, until: new Date(NOW + DAY).toISOString() });
  expect(guardsAt('mill', NOW)?.n ?? 0).toBe(n);
  expect(claimBonus('mill', NOW)).toBe(bonus);
});

test.each([
  [1, 1],
  [2 * DAY, 2],
  [2 * DAY + 1, 3],
  [0, 0],
])('%d ms read as %d days', (left, days) => {
  store({ pool: 0, places: { mill: { n: 1, until: NOW + left } } });
  expect(daysLeft('mill', NOW)).toBe(days);
});

// With counters on the server, the larger `hired` and the larger `spent` survive: 20 − 6 = 14. A
// bare pool can only raise ours.
test.each<[string, Partial<GuardsBundle>, Partial<GuardsBundle>, number]>([
  ['posted days aren’t given back', { pool: 4, hired: 10, spent: 6 }, { pool: 10, hired: 10, spent: 0 }, 4],
  ['hired on one device, posted on the other', { pool: 20 }, { pool: 4, hired: 10, spent: 6 }, 14],
  ['a server without counters has more', { pool: 4, hired: 10, spent: 6 }, { pool: 9 }, 9],
  ['a server without counters has fewer', { pool: 4, hired: 10, spent: 6 }, { pool: 3 }, 4],
])('two pools: %s', (_, ours, theirs, after) => {
  store({ places: {}, ...ours });
  adopt(theirs, NOW);
  expect(pool()).toBe(after);
  // Merging the same state again must report no change.
  expect(adopt(theirs, NOW)).toBe(false);
});

// When both have times, the later posting wins whole, even with fewer guards and an earlier end.
test.each<[string, Garrison, Garrison, Garrison]>([
  ['without times, the larger count and the later end', posted(2, 5), posted(3, 2), posted(3, 5)],
  ['the later posting', posted(2, 1, 9), posted(5, 5, 8), posted(2, 1, 9)],
  ['not what has expired', posted(2, 1), posted(9, 0), posted(2, 1)],
])('two garrisons: %s', (_, ours, theirs, after) => {
  store({ pool: 0, places: { mill: ours } });
  adopt({ pool: 0, places: { mill: theirs, keep: posted(1, 1) } }, NOW);
  expect(snapshot().places).toEqual({ mill: after, keep: posted(1, 1) });
});
