/*
 * Shapes villages along their roads, lays roads through settlements and names the streets. Roads
 * go into the land first, in pieces that carry the name for where they run; `nameStreets` then
 * works on the finished network and leaves lines that already have a name alone.
 */
import type { Land } from '../ground/land';
import { angleOf, beside, cos, curve, distance, isInside, minus, sides, toward, type Point } from '../ground/plane';
import { WAYS, type Way, type WayName } from '../ground/ways';
import type { Line, Node } from '../ground/network';

export interface Settlement {
  name: string;
  place: 'town' | 'village' | 'suburb' | 'hamlet';
  at: Point;
  outline: readonly Point[];
}

/** The edge of a village that has grown along its road. */
export function ribbon(
  road: readonly Point[],
  at: Point,
  length: number,
  depth: number,
  random: () => number,
): Point[] {
  const part = curve(road, 60).filter((point) => distance(point, at) < length / 2);
  const swell = () => (i: number) => {
    // Villages are narrower at their ends. With a depth of 100 m, a side reaches 62 to 92 m there
    // and 97 to 127 m in the middle.
    const fromEnd = Math.min(i, part.length - 1 - i) / part.length;
    return depth * (0.62 + Math.min(0.35, fromEnd) + random() * 0.3);
  };
  const [leftDepth, rightDepth] = [swell(), swell()];
  const leftSide = beside(part, leftDepth);
  const rightSide = beside(part, (i) => -rightDepth(i));
  return curve(
    [...rightSide, ...leftSide.toReversed()].filter((_, i) => i % 2 === 0),
    70,
    true,
  );
}

/** Lays a road in pieces; `wayIn` gives its kind and name for each settlement and for the land between them. */
export function layRoad(
  land: Land,
  course: readonly Point[],
  settlements: readonly Settlement[],
  wayIn: (settlement?: Settlement) => Way,
): void {
  let piece: Point[] = [];
  let home: Settlement | undefined;
  const lay = () => {
    const { kind, name, ref } = wayIn(home);
    if (piece.length > 1) land.way(piece, kind, name, ref);
  };
  // A side belongs to the settlement that holds its end point. The new piece starts from the
  // side's first point, where the old one stopped, so the road has no gap.
  for (const [from, to] of sides(course)) {
    const here = settlements.find(({ outline }) => isInside(outline, to));
    if (here !== home) {
      lay();
      piece = [];
      home = here;
    }
    if (!piece.length) piece.push(from);
    piece.push(to);
  }
  lay();
}

const STRAIGHT_ON = 0.5;

/** Names every street that has houses; one that goes straight on over a corner keeps its name. */
export function nameStreets(land: Land, nameOf: (middle: Point, kind: WayName) => string | undefined): void {
  const nameless = new Set(land.network.lines.filter(({ kind }) => WAYS[kind.kind].hasHouses && !kind.name));
  // Named parts leave the set during the loop, so each street is named once.
  for (const line of nameless) {
    const middle = line.nodes[Math.floor(line.nodes.length / 2)];
    const name = middle && nameOf(middle, line.kind.kind);
    if (!name) continue;
    for (const part of continuing(line, nameless)) {
      part.kind.name = name;
      nameless.delete(part);
    }
  }
}

function continuing(line: Line<Way>, among: Set<Line<Way>>): Set<Line<Way>> {
  const street = new Set([line]);
  // The set grows while it is walked, and added parts are visited too, so the street spreads from
  // both ends.
  for (const part of street) {
    for (const nodes of [part.nodes, part.nodes.toReversed()]) {
      const [end, before] = [nodes.at(-1), nodes.at(-2)];
      if (!end || !before) continue;
      for (const next of among) {
        if (!street.has(next) && next.kind.kind === part.kind.kind && goesOn(before, end, next)) street.add(next);
      }
    }
  }
  return street;
}

function goesOn(before: Point, end: Node<Way>, next: Line<Way>): boolean {
  const { nodes } = next;
  const after = nodes[0] === end ? nodes[1] : nodes.at(-1) === end ? nodes.at(-2) : undefined;
  if (!after) return false;
  const turn = angleOf(minus(after, end)) - angleOf(minus(end, before));
  // Comparing cosines makes full turns harmless: 6.2 radians counts as a bend of about 0.08, well
  // under the limit.
  return toward(turn).x > cos(STRAIGHT_ON);
}
