import type { Land } from './land';
import { hills } from './noise';
import { beside, corridor, curve, distance, left, minus, plus, times, unit, type Point } from './plane';

const [gulfs, bays, rocks] = [hills('gulfs', 1300), hills('bays', 450), hills('rocks', 110)];

/** A shore that strays from its course by up to about `by` metres, in gulfs, bays and rocks. */
export function ragged(course: readonly Point[], by: (place: Point) => number, closed = false): Point[] {
  const line = curve(course, 40, closed);
  return line.map((place, i) => {
    const ahead = line[i + 1] ?? (closed ? line[0] : undefined) ?? place;
    const behind = line[i - 1] ?? (closed ? line.at(-1) : undefined) ?? place;
    const out = left(unit(minus(ahead, behind)));
    return plus(place, times(out, by(place) * (0.6 * gulfs(place) + 0.35 * bays(place) + 0.1 * rocks(place))));
  });
}

/** Links islands to the shore by undrawn borders: otherwise the parcel of water around an island would cover it. */
export function linkIslands(land: Land, islands: readonly (readonly Point[])[], shore: readonly Point[]): void {
  let known = shore;
  for (const island of islands) {
    const [from, to] = nearest(island, known);
    if (from && to) land.way([from, to], 'border');
    known = [...known, ...island];
  }
}

function nearest(island: readonly Point[], shore: readonly Point[]): [Point?, Point?] {
  let [best, least]: [[Point?, Point?], number] = [[], Infinity];
  for (const from of island) {
    for (const to of shore) {
      const away = distance(from, to);
      if (away < least) [best, least] = [[from, to], away];
    }
  }
  return best;
}

/** Points in one piece of an open coastline. Each tile stores all of every piece it touches: long ones waste room. */
const PIECE = 60;

/** Draws a shore with the land on its left, and gives the path that follows it on land. */
export function drawCoast(land: Land, line: readonly Point[], closed = false): Point[] {
  const whole = closed ? [...line, ...line.slice(0, 1)] : line;
  for (let i = 0; i < whole.length - 1; i += closed ? whole.length : PIECE) {
    land.line(closed ? whole : whole.slice(i, i + PIECE + 1), { natural: 'coastline' });
  }
  land.way(whole, 'shore');
  // In a narrow bay the path of one side must not run into the water of the other.
  const isWet = corridor(whole, SHORE_PATH * 0.8);
  const path = beside(line, SHORE_PATH, closed).filter((place) => !isWet(place));
  return closed ? [...path, ...path.slice(0, 1)] : path;
}

/** Metres from the water to the path along it. */
export const SHORE_PATH = 13;
