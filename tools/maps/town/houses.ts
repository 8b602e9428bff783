/*
 * Fills blocks of land with buildings in four styles: closed rows, villas, longhouses and loose
 * ranks. Each style makes one `Yard` for its block and offers it outlines, and the yard draws
 * those that fit. The first three follow the block's street fronts and note a door for each main
 * house; `ranks` lays lines across the whole block and notes none. All chance comes from `random`,
 * so an added or dropped draw changes the houses that come after it.
 */
import type { FeatureTags } from '../country';
import type { Block, Front, Land } from '../ground/land';
import {
  angleOf,
  at,
  between,
  distance,
  distanceTo,
  frameOf,
  isInside,
  left,
  lengthOf,
  meeting,
  middleOf,
  minus,
  plus,
  sides,
  times,
  toward,
  unit,
  type Point,
} from '../ground/plane';
import { WAYS } from '../ground/ways';

/** The point that lies so many metres along a line, and the line's direction there. */
function along(line: readonly Point[], metres: number): { point: Point; ahead: Point } {
  let rest = metres;
  const pieces = sides(line);
  for (const [i, [a, b]] of pieces.entries()) {
    const length = distance(a, b);
    // The last piece takes whatever is left. With pieces of 30 and 40 metres, 50 metres leads
    // halfway along the second.
    if (rest <= length || i === pieces.length - 1)
      return { point: between(a, b, rest / length), ahead: unit(minus(b, a)) };
    rest -= length;
  }
  return { point: line[0] ?? at(0, 0), ahead: at(1, 0) };
}

/** Places a ground plan that is given in metres along the direction `ahead` and to the left of it. */
export function placed(from: Point, ahead: Point, plan: readonly (readonly [number, number])[]): Point[] {
  return plan.map(([u, v]) => plus(from, plus(times(ahead, u), times(left(ahead), v))));
}

/**
 * `u` is the middle of the width, but `v` is the near edge: `rectangle(10, 4, 0, 2)` reaches from
 * -5 to 5 and from 2 to 6.
 */
export const rectangle = (width: number, depth: number, u = 0, v = 0): [number, number][] => [
  [u - width / 2, v],
  [u + width / 2, v],
  [u + width / 2, v + depth],
  [u - width / 2, v + depth],
];

interface Plot {
  corners: readonly Point[];
  middle: Point;
  radius: number;
}

function plotOf(corners: readonly Point[]): Plot {
  const middle = middleOf(corners);
  // Neighbours share their walls, so a plot counts as a little smaller than its house.
  const smaller = corners.map((corner) => between(corner, middle, 0.06));
  // The radius reaches the farthest corner, so `overlap` can dismiss distant pairs by their
  // middles alone.
  return { corners: smaller, middle, radius: Math.max(...smaller.map((corner) => distance(corner, middle))) };
}

/** The houses of one block, which never overlap. */
export class Yard {
  readonly #built: Plot[] = [];

  constructor(
    private readonly block: Block,
    private readonly land: Land,
  ) {}

  /** Builds the house unless something is in its way; `room` is its distance from the block's edges. */
  build(house: Point[], tags: FeatureTags, room = 0, name?: string): boolean {
    const { outline } = this.block;
    if (!house.every((corner) => isInside(outline, corner))) return false;
    // Without `room`, a house may touch the block's edge.
    if (room && house.some((corner) => distanceTo(outline, corner, true) < room)) return false;
    const plot = plotOf(house);
    if (this.#built.some((other) => overlap(other, plot))) return false;
    // The smaller plot is only for comparing; the land gets the full outline.
    this.#built.push(plot);
    this.land.area(house, tags, name);
    return true;
  }
}

function overlap(a: Plot, b: Plot): boolean {
  if (distance(a.middle, b.middle) > a.radius + b.radius) return false;
  // Both directions count, as one plot may lie wholly within the other. Plots that cross like a
  // plus sign have no corner inside each other, so the sides are compared as well.
  if (a.corners.some((p) => isInside(b.corners, p)) || b.corners.some((p) => isInside(a.corners, p))) return true;
  return sides(a.corners, true).some((side) =>
    sides(b.corners, true).some((other) => meeting(side, other) !== undefined),
  );
}

/**
 * Half of the houses get a number of levels, a quarter a height and a quarter neither. Two levels
 * give a height between 8.2 and 10.2 metres.
 */
const levels = (count: number, random: () => number): FeatureTags => {
  const draw = random();
  if (draw < 0.5) return { 'building:levels': count };
  return draw < 0.75 ? { height: Math.round((count * 3.1 + 2 + random() * 2) * 10) / 10 } : {};
};

/** Houses wall to wall along the streets, with wings into the yards behind. */
export function rows(block: Block, land: Land, storeys: number): void {
  const { random } = land;
  const yard = new Yard(block, land);
  for (const { line, way } of block.fronts) {
    const half = WAYS[way.kind].half;
    const depth = 10 + random() * 3;
    const end = lengthOf(line) - half;
    let from = half + depth * 0.8;
    while (end - from > 7) {
      const width = Math.min(end - from, 9 + random() * 11);
      // A rest under 7 metres is too narrow for a house, so the last one takes it: with 25 metres
      // left and a width of 19, the house gets all 25.
      const to = end - from - width < 7 ? end : from + width;
      const [a, b] = [along(line, from), along(line, to)];
      const back = half + depth + (random() - 0.5) * 3;
      const inward = (p: typeof a, by: number) => plus(p.point, times(left(p.ahead), by));
      const house = [inward(a, half), inward(b, half), inward(b, back), inward(a, back)];
      const height = Math.max(1, Math.round(storeys + random() * 1.6 - 0.8));
      const built = random() > 0.05 && yard.build(house, { building: 'yes', ...levels(height, random) });
      if (built) land.doors.push(inward(along(line, (from + to) / 2), half + 3));
      if (built && random() < 0.25) {
        const wing = placed(a.point, a.ahead, rectangle(5.5, 8 + random() * 10, 3, back));
        yard.build(wing, { building: 'yes', ...levels(1, random) }, 3);
      }
      // Moves on even if nothing was built, which leaves a gap in the row.
      from = to;
    }
  }
}

/**
 * The plain rectangle is in the list twice, so half of the draws pick it.
 */
const HOUSE_PLANS: ((w: number, d: number) => [number, number][])[] = [
  (w, d) => rectangle(w, d),
  (w, d) => rectangle(w, d),
  // One plan with a wing towards the garden, and one with a porch towards the street.
  (w, d) => [
    [-w / 2, 0],
    [w / 2, 0],
    [w / 2, d * 0.6],
    [w * 0.05, d * 0.6],
    [w * 0.05, d],
    [-w / 2, d],
  ],
  (w, d) => [
    [-w / 2, 0],
    [0, 0],
    [0, d * 0.25],
    [w / 2, d * 0.25],
    [w / 2, d],
    [-w / 2, d],
  ],
];

/** Houses with a garden each. */
export function villas(block: Block, land: Land, lot: number): void {
  const { random } = land;
  const yard = new Yard(block, land);
  for (const front of block.fronts) {
    const garden = 3 + random() * 5;
    for (const { point, ahead, half } of lots(front, lot, random)) {
      if (random() < 0.06) continue;
      const turned = toward(angleOf(ahead) + (random() - 0.5) * 0.06);
      const [width, depth] = [lot * (0.42 + random() * 0.18), 9 + random() * 5];
      const plan = HOUSE_PLANS[Math.floor(random() * HOUSE_PLANS.length)]?.(width, depth) ?? [];
      const house = placed(plus(point, times(left(ahead), half + garden + random() * 2)), turned, plan);
      // Without a house, there is neither door nor garage.
      if (!yard.build(house, { building: 'house', ...levels(1 + Math.round(random()), random) }, 3)) continue;
      land.doors.push(plus(point, times(left(ahead), half + garden + 4)));
      if (random() > 0.35) continue;
      const shed = rectangle(4 + random() * 2, 5 + random() * 2, lot * 0.3, half + garden + depth + 6 + random() * 8);
      yard.build(placed(point, turned, shed), { building: 'garage' }, 3);
    }
  }
}

function* lots({ line, way }: Front, width: number, random: () => number) {
  const half = WAYS[way.kind].half;
  const length = lengthOf(line) - 2 * half;
  const count = Math.floor(length / width);
  for (let i = 0; i < count; i++) {
    // The lots share the whole length: 100 metres at a width of 19 make five lots of 20. Each
    // middle shifts by at most 7.5% of its lot.
    const middle = half + ((i + 0.5 + (random() - 0.5) * 0.15) * length) / count;
    yield { ...along(line, middle), half };
  }
}

/** Long narrow houses with their gable to the street, all on the same side of their plots, and barns behind. */
export function longhouses(block: Block, land: Land): void {
  const { random } = land;
  const yard = new Yard(block, land);
  for (const front of block.fronts) {
    for (const { point, ahead, half } of lots(front, 19, random)) {
      if (random() < 0.12) continue;
      const length = 13 + random() * 11;
      const setback = half + 2 + random() * 2;
      const house =
        random() < 0.3
          ? placed(point, ahead, rectangle(11, 9 + random() * 3, 0, setback + 2))
          : placed(point, ahead, rectangle(6.5 + random(), length, -4.5, setback));
      if (!yard.build(house, { building: 'house', ...levels(1, random) }, 3)) continue;
      // This point lies inside either plan, the broad one as well as the narrow one.
      land.doors.push(placed(point, ahead, [[-4, setback + 3]])[0] ?? point);
      if (random() < 0.45) {
        const barn = rectangle(9 + random() * 5, 6 + random() * 2, -1, setback + length + 7 + random() * 8);
        yard.build(placed(point, ahead, barn), { building: 'barn' }, 3);
      }
    }
  }
}

/** Blocks of flats or halls in loose ranks, as the shape of the land allows. */
export function ranks(
  block: Block,
  land: Land,
  { width, depth, apart, tags }: { width: number; depth: number; apart: number; tags: () => FeatureTags },
): void {
  const { random } = land;
  const yard = new Yard(block, land);
  const frame = frameOf(block.outline);
  const across = left(frame.along);
  for (let v = -frame.width / 2 + apart * 0.4; v < frame.width / 2; v += depth + apart) {
    for (let u = -frame.length / 2 + apart * 0.4; u < frame.length / 2;) {
      const long = width * (0.6 + random() * 0.8);
      const corner = plus(
        frame.middle,
        plus(times(frame.along, u + long / 2), times(across, v + random() * apart * 0.3)),
      );
      const deep = depth * (0.85 + random() * 0.3);
      const built = yard.build(placed(corner, frame.along, rectangle(long, deep)), tags(), 9);
      // After a failure, the next try is just 12 metres on, so that a slanting edge doesn't cost a
      // whole building's length.
      u += built ? long + apart * (0.5 + random() * 0.8) : 12;
    }
  }
}
