import { hash } from '../../../src/foundation/rng';
import { at, between, distance, plus, sides, type Point } from './plane';

/** Smooth noise between -1 and 1, always the same for one seed; `width` is the size of its cells in metres. */
export function hills(seed: string, width: number): (at: Point) => number {
  const heights = new Map<number, number>();
  const corner = (column: number, row: number) => {
    const key = column * 100_003 + row;
    const known = heights.get(key);
    if (known !== undefined) return known;
    const fresh = hash(`${seed}|${column}|${row}`) / 2 ** 31 - 1;
    heights.set(key, fresh);
    return fresh;
  };
  return ({ x, y }) => {
    const [column, row] = [Math.floor(x / width), Math.floor(y / width)];
    const [u, v] = [ease(x / width - column), ease(y / width - row)];
    const south = corner(column, row) * (1 - u) + corner(column + 1, row) * u;
    const north = corner(column, row + 1) * (1 - u) + corner(column + 1, row + 1) * u;
    return south * (1 - v) + north * v;
  };
}

const ease = (t: number): number => t * t * (3 - 2 * t);

const [toEast, toNorth] = [hills('east', 130), hills('north', 130)];

/** A frayed outline, as woods have; where two outlines meet, both fray alike. */
export function frayed(outline: readonly Point[], by: number, step: number): Point[] {
  return sides(outline, true).flatMap(([a, b]) => {
    const pieces = Math.max(1, Math.round(distance(a, b) / step));
    return Array.from({ length: pieces }, (_, i) => {
      const place = between(a, b, i / pieces);
      return plus(place, at(toEast(place) * by, toNorth(place) * by));
    });
  });
}
