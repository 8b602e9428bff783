import { rng } from '../../foundation/rng';
import { DIRECTIONS, type Direction, type Door, fal, type MazeLayout, neighbour, turned, ways } from './grid';

interface Digging {
  n: number;
  falak: number[];
}

const SMALLEST = 5;
/** A cell with all four walls. */
const CLOSED = 15;
/** The place of the door, as a share of the way to the chest. */
const DOOR_AT = 0.72;
const TRIES = 20;

function open({ falak }: Digging, cell: number, dir: Direction, next: number): void {
  falak[cell] = (falak[cell] ?? CLOSED) & ~(1 << dir);
  falak[next] = (falak[next] ?? CLOSED) & ~(1 << turned(dir, 2));
}

/** Digs until every cell is reached, each by one way only. */
function dig(grid: Digging, start: number, random: () => number): void {
  const visited = new Set([start]);
  const stack = [start];
  for (let cell = stack.at(-1); cell !== undefined; cell = stack.at(-1)) {
    const from = cell;
    const free = DIRECTIONS.flatMap((dir) => {
      const next = neighbour(grid, from, dir);
      return next === undefined || visited.has(next) ? [] : [{ dir, next }];
    });
    if (free.length === 0) {
      stack.pop();
      continue;
    }
    const { dir, next } = free[Math.floor(random() * free.length)] as (typeof free)[number];
    open(grid, cell, dir, next);
    visited.add(next);
    stack.push(next);
  }
}

/** The farthest cell that qualifies, or the first of several that are equally far. */
function farthest(distance: readonly number[], qualifies: (cell: number) => boolean = () => true): number | undefined {
  let best: number | undefined;
  for (const [cell, steps] of distance.entries()) {
    if (steps > (best === undefined ? 0 : (distance[best] ?? 0)) && qualifies(cell)) best = cell;
  }
  return best;
}

function placeDoor(grid: Digging, way: readonly number[]): Door {
  const at = Math.max(1, Math.min(way.length - 4, Math.round((way.length - 1) * DOOR_AT)));
  const [a = 0, b = 0] = way.slice(at);
  return { a, b, irany: DIRECTIONS.find((dir) => neighbour(grid, a, dir) === b) ?? 0 };
}

/** Hides the key at the end of a blind alley before the door, off the way to the chest. */
function placeKey(grid: Digging, near: readonly number[], way: readonly number[], door: Door): number {
  const isBlindEnd = (cell: number) => DIRECTIONS.filter((dir) => !fal(grid, cell, dir)).length === 1;
  const aside = farthest(near, (cell) => isBlindEnd(cell) && !way.includes(cell));
  return aside ?? farthest(near, (cell) => cell !== door.a) ?? door.a;
}

/** Opens more walls, so that some ways form loops, but no way round the door, and none into the key's cell. */
function openLoops(grid: Digging, near: readonly number[], key: number, count: number, random: () => number): void {
  const isBeforeDoor = (cell: number) => (near[cell] ?? -1) >= 0;
  for (let tries = count * TRIES, left = count; left > 0 && tries > 0; tries--) {
    // Both numbers are always drawn, since those drawn later depend on how many came before.
    const cell = Math.floor(random() * grid.falak.length);
    const dir = Math.floor(random() * 4) as Direction;
    const next = neighbour(grid, cell, dir);
    if (next === undefined || !fal(grid, cell, dir)) continue;
    if (isBeforeDoor(cell) !== isBeforeDoor(next) || cell === key || next === key) continue;
    open(grid, cell, dir, next);
    left -= 1;
  }
}

/** Builds the maze of a seed, the same one on every device. `loops`: further openings as a share of the cells. */
export function epit(seed: number, side: number, { loops = 0.08 } = {}): MazeLayout {
  const random = rng(seed);
  const n = Math.max(SMALLEST, Math.round(side));
  const grid: Digging = { n, falak: Array.from({ length: n * n }, () => CLOSED) };
  const start = (n - 1) * n + Math.floor(random() * n);
  dig(grid, start, random);

  const all = ways(grid, start);
  const lada = farthest(all.distance) ?? start;
  const way = all.to(lada) ?? [];
  const ajto = placeDoor(grid, way);
  // Steps from the start while the door is closed: −1 for the cells behind it.
  const near = ways(grid, start, ajto).distance;
  const kulcs = placeKey(grid, near, way, ajto);
  openLoops(grid, near, kulcs, Math.round(n * n * loops), random);

  const toKey = ways(grid, start, ajto).distance[kulcs] ?? 0;
  const toChest = ways(grid, kulcs).distance[lada] ?? 0;
  return { ...grid, start, startIrany: 0, kulcs, lada, ajto, lepesek: toKey + toChest };
}
