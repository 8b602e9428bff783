/*
 * Builds thousands of mazes and checks each against the rules that make it winnable, then checks
 * the sums for reward and torch. The mazes are searched step by step through `lepes`, as a player
 * moves, and not through `ways`, on which `epit` relies, so a fault in that search can't hide
 * itself.
 */
import { afterEach, expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { epit } from './epit';
import { faklyaIdo, jutalom } from './labirintus';
import { type Direction, DIRECTIONS, fal, lepes, type MazeLayout, neighbour, turned } from './grid';

const SEEDS = 2000;

/** The fewest steps to each cell that a player can reach. */
function walk(maze: MazeLayout, from: number, doorOpen: boolean): Map<number, number> {
  const steps = new Map([[from, 0]]);
  // A Map's loop also visits entries added on the way, in the order of their adding. Nearer cells
  // thus come first, and the first count set for a cell is its lowest.
  for (const [cell, n] of steps) {
    for (const dir of DIRECTIONS) {
      const step = lepes(maze, cell, dir, doorOpen);
      if (step.ok && !steps.has(step.hova)) steps.set(step.hova, n + 1);
    }
  }
  return steps;
}

const opensAt = (maze: MazeLayout, cell: number): Direction[] => DIRECTIONS.filter((dir) => !fal(maze, cell, dir));

/** The faults of a maze, in words. */
function faults(maze: MazeLayout): string[] {
  const { n, start, kulcs, lada, ajto } = maze;
  const shut = walk(maze, start, false);
  const open = walk(maze, kulcs, true);
  // An opening must be open from both cells; one that leads beyond the border has no second cell
  // and counts as torn too.
  const isTorn = maze.falak.some((_, cell) =>
    opensAt(maze, cell).some((dir) => {
      const next = neighbour(maze, cell, dir);
      return next === undefined || fal(maze, next, turned(dir, 2));
    }),
  );
  const rules: [boolean, string][] = [
    [Math.floor(start / n) === n - 1, 'the entrance lies in the south'],
    [shut.has(kulcs) && kulcs !== start, 'the key can be reached'],
    [!shut.has(lada), 'the chest can’t be reached without it'],
    [open.size === n * n, 'with it, everything can'],
    [shut.has(ajto.a) && !shut.has(ajto.b), 'the player comes to the door from its own side'],
    [neighbour(maze, ajto.a, ajto.irany) === ajto.b, 'the door stands between its cells'],
    [!isTorn, 'walls have two sides, and the border is closed'],
    [maze.lepesek === (shut.get(kulcs) ?? 0) + (open.get(lada) ?? 0), 'the shortest way is told'],
  ];
  return rules.filter(([holds]) => !holds).map(([, rule]) => rule);
}

test.each([5, 7, 9, 11])(`${SEEDS} mazes of side %i can be won, and not without the key`, (side) => {
  // The message names the counter, not the seed itself: `seed 3` stands for `epit(23757, side)`.
  for (let seed = 0; seed < SEEDS; seed++) expect(faults(epit(seed * 7919, side)), `seed ${seed}`).toEqual([]);
});

// Half of a bonus of 5 is 2.5, rounded up to 3; a share of 2 counts as 1. The item is left out, as
// it depends on the draw.
test.each([
  ['half a torch rounds up', 6, 0.5, { coins: 10, bonus: 3, xp: 30 }],
  ['an advanced player, a whole torch', 7, 2, { coins: 15, bonus: 5, xp: 40 }],
  ['a master in the last second', 19, 0, { coins: 20, bonus: 0, xp: 50 }],
])('reward: %s', (_, level, left, reward) => expect(jutalom(1, level, left)).toMatchObject(reward));

const { torchSeconds } = CONFIG.maze;
afterEach(() => void Object.assign(CONFIG.maze, { torchSeconds }));

// In the second case 200 steps take 220 seconds, and 10 more make 230, which outlasts the 60 that
// are set. A setting of 0 counts as none.
test.each([
  ['burns for as long as the settings say', 600, 50, 600],
  ['burns longer if the way is long', 60, 200, 230],
  ['burns by the way’s length by default', 0, 50, 141],
])('the torch %s', (_, seconds, lepesek, burns) => {
  CONFIG.maze.torchSeconds = seconds;
  expect(faklyaIdo({ lepesek }, 1)).toBe(burns);
});
