import { expect, test } from 'vitest';
import {
  effectiveLevel,
  elixirMaxFor,
  elixirNextRank,
  hardened,
  levelFor,
  levelStart,
  maxHp,
  rankKey,
  requireFor,
  xpForLevel,
} from './levels';

test.each([
  [2, 100, 100],
  [3, 140, 240],
  [4, 180, 420],
  [5, 250, 670],
  [6, 330, 1000],
  [7, 450, 1450],
  [10, 1100, 3980],
  [11, 1490, 5470],
  [15, 4950, 18_800],
  [20, 22_180, 85_280],
  [23, 54_580, 210_240],
  [27, 181_280, 698_950],
  [30, 446_010, 1_720_060],
])('level %i costs %i and begins at %i', (level, cost, start) => {
  expect(xpForLevel(level)).toBe(cost);
  expect(levelStart(level)).toBe(start);
  expect(levelFor(start).level).toBe(level);
  expect(levelFor(start - 1).level).toBe(level - 1);
});

test.each([
  [0, 1, 0, 100],
  [99, 1, 99, 100],
  [100, 2, 0, 140],
  [1_720_065, 30, 5, 0],
])('%i experience is level %i with %i towards the %i of the next', (total, level, inLevel, next) => {
  expect(levelFor(total)).toEqual({ level, inLevel, next, byXp: level });
});

test.each([
  ['no place: level 2 at most', 1_720_060, 0, 1000, 2],
  ['one place opens 3 to 6', 670, 1, 0, 5],
  ['a coin short of level 7', 1450, 3, 19, 6],
  ['enough coins for level 7', 1450, 3, 20, 7],
  ['a place short of level 7', 1450, 2, 20, 6],
  ['the top', 1_720_060, 28, 250, 30],
])('%s', (_, xp, owned, coins, level) => {
  expect(effectiveLevel(xp, { owned, coins })).toBe(level);
});

test.each([
  [0, 'rank.vagrant', 50, { owned: 0, coins: 0 }],
  [2, 'rank.vagrant', 50, { owned: 0, coins: 0 }],
  [3, 'rank.wanderer', 100, { owned: 1, coins: 0 }],
  [14, 'rank.squire', 500, { owned: 6, coins: 40 }],
  [29, 'rank.crested', 1500, { owned: 22, coins: 180 }],
  [30, 'rank.pettyKing', 2000, { owned: 28, coins: 250 }],
])('level %i is %s, carries %i of elixir and asks for %o', (level, rank, elixir, needs) => {
  expect(rankKey(level)).toBe(rank);
  expect(elixirMaxFor(level)).toBe(elixir);
  expect(requireFor(level)).toEqual(needs);
});

test('health and the next tank follow the level', () => {
  expect([1, 7, 30].map(maxHp)).toEqual([30, 42, 88]);
  expect(elixirNextRank(3)).toEqual({ key: 'rank.pilgrim', from: 7, max: 200 });
  expect(elixirNextRank(30)).toBeUndefined();
});

test.each([
  ['quizSeconds', 60, [60, 55, 50, 45, 40, 35, 30, 30, 30]],
  ['riddleSeconds', 120, [120, 110, 100, 90, 80, 70, 60, 60, 60]],
  ['battleInterval', 1400, [1400, 1350, 1300, 1250, 1200, 1150, 1100, 1050, 1000]],
  ['quizSeconds', 20, [20, 20, 20, 20, 20, 20, 20, 20, 20]],
  ['chaseOrbit', 2.3, [2.3, 2.42, 2.54, 2.66, 2.78, 2.9, 3.02, 3.14, 3.26]],
] as const)('%s from %f on by rank', (key, base, byRank) => {
  const values = [1, 3, 7, 11, 15, 19, 23, 27, 30].map((level) => Number(hardened(key, base, level).toFixed(6)));
  expect(values).toEqual(byRank);
});
