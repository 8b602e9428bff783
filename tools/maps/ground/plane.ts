/** Metres east and north of the middle of the town. */
export interface Point {
  readonly x: number;
  readonly y: number;
}

export const at = (x: number, y: number): Point => ({ x, y });
export const points = (...metres: [x: number, y: number][]): Point[] => metres.map(([x, y]) => at(x, y));
export const plus = (a: Point, b: Point): Point => at(a.x + b.x, a.y + b.y);
export const minus = (a: Point, b: Point): Point => at(a.x - b.x, a.y - b.y);
export const times = (a: Point, factor: number): Point => at(a.x * factor, a.y * factor);
export const between = (a: Point, b: Point, share: number): Point => plus(a, times(minus(b, a), share));
export const dot = (a: Point, b: Point): number => a.x * b.x + a.y * b.y;
export const cross = (a: Point, b: Point): number => a.x * b.y - a.y * b.x;
/** Math.hypot would be several times slower. */
export const distance = (a: Point, b: Point): number => Math.sqrt((a.x - b.x) ** 2 + (a.y - b.y) ** 2);
// Rounded, since versions of Node differ in the last digits of these functions, and one digit changes the whole town.
export const sin = (angle: number): number => Math.fround(Math.sin(angle));
export const cos = (angle: number): number => Math.fround(Math.cos(angle));
export const angleOf = (a: Point): number => Math.fround(Math.atan2(a.y, a.x));
export const toward = (angle: number, length = 1): Point => at(cos(angle) * length, sin(angle) * length);
/** A quarter turn to the left. */
export const left = (a: Point): Point => at(-a.y, a.x);

export function unit(a: Point): Point {
  const length = Math.sqrt(a.x * a.x + a.y * a.y);
  return length ? times(a, 1 / length) : at(1, 0);
}

export type Side = readonly [from: Point, to: Point];

/** The straight pieces of a line; a closed outline also has the one from its last point to its first. */
export function sides(points: readonly Point[], closed = false): Side[] {
  const pairs: Side[] = [];
  let last = closed ? points.at(-1) : undefined;
  for (const point of points) {
    if (last) pairs.push([last, point]);
    last = point;
  }
  // The side that closes an outline comes last, so that every corner has the number of the side that leaves it.
  if (closed) pairs.push(...pairs.splice(0, 1));
  return pairs;
}

export const lengthOf = (line: readonly Point[]): number =>
  sides(line).reduce((sum, [a, b]) => sum + distance(a, b), 0);

/** Positive when the outline runs counter-clockwise. */
export const areaOf = (outline: readonly Point[]): number =>
  sides(outline, true).reduce((sum, [a, b]) => sum + cross(a, b), 0) / 2;

export function middleOf(points: readonly Point[]): Point {
  return times(points.reduce(plus, at(0, 0)), 1 / points.length);
}

export function isInside(outline: readonly Point[], place: Point): boolean {
  let inside = false;
  let last = outline.at(-1);
  for (const point of outline) {
    if (last && liesEast(place, last, point)) inside = !inside;
    last = point;
  }
  return inside;
}

/** Whether a line to the east from the place meets the side from a to b. */
const liesEast = ({ x, y }: Point, a: Point, b: Point): boolean =>
  a.y > y !== b.y > y && x < a.x + ((y - a.y) / (b.y - a.y)) * (b.x - a.x);

const BAND = 100;

/** Like `isInside`, but faster for many places in one long outline: it only looks at sides near the place's `y`. */
export function region(outline: readonly Point[]): (place: Point) => boolean {
  const bands = new Map<number, Side[]>();
  for (const side of sides(outline, true)) {
    const ends = side.map(({ y }) => Math.floor(y / BAND));
    for (let band = Math.min(...ends); band <= Math.max(...ends); band++) {
      const known = bands.get(band);
      if (known) known.push(side);
      else bands.set(band, [side]);
    }
  }
  return (place) => {
    let inside = false;
    for (const [a, b] of bands.get(Math.floor(place.y / BAND)) ?? []) if (liesEast(place, a, b)) inside = !inside;
    return inside;
  };
}

export function nearestOn(a: Point, b: Point, to: Point): Point {
  const along = minus(b, a);
  const square = dot(along, along);
  return square ? between(a, b, Math.min(1, Math.max(0, dot(minus(to, a), along) / square))) : a;
}

export function distanceTo(line: readonly Point[], to: Point, closed = false): number {
  let least = Infinity;
  let last = closed ? line.at(-1) : undefined;
  for (const point of line) {
    if (last) {
      // Written without the functions above, for speed: this runs for every house and every road.
      const dx = point.x - last.x;
      const dy = point.y - last.y;
      const px = to.x - last.x;
      const py = to.y - last.y;
      const share = Math.min(1, Math.max(0, (px * dx + py * dy) / (dx * dx + dy * dy || 1)));
      least = Math.min(least, (px - share * dx) ** 2 + (py - share * dy) ** 2);
    }
    last = point;
  }
  return Math.sqrt(least);
}

/** Tells whether a place lies within `half` metres of a long line, looking only at its pieces nearby. */
export function corridor(line: readonly Point[], half: number): (place: Point) => boolean {
  const cell = 4 * half;
  const key = (x: number, y: number) => Math.floor(x / cell) * 100_003 + Math.floor(y / cell);
  const pieces = new Map<number, Set<Side>>();
  for (const piece of sides(line)) {
    const steps = Math.ceil(distance(...piece) / half);
    for (let i = 0; i <= steps; i++) {
      const { x, y } = between(...piece, i / steps);
      for (const dx of [-half, half]) {
        for (const dy of [-half, half]) {
          const here = key(x + dx, y + dy);
          pieces.set(here, (pieces.get(here) ?? new Set()).add(piece));
        }
      }
    }
  }
  return (place) => {
    for (const piece of pieces.get(key(place.x, place.y)) ?? []) {
      if (distanceTo(piece, place) < half) return true;
    }
    return false;
  };
}

/** Where `other` meets `one`, as a share of the length of `one`; nothing when they don't meet. */
export function meeting(one: Side, other: Side): number | undefined {
  // By index, since this runs so often that destructuring the pairs would take noticeable time.
  const a = one[0];
  const b = one[1];
  const c = other[0];
  const d = other[1];
  const abX = b.x - a.x;
  const abY = b.y - a.y;
  const cdX = d.x - c.x;
  const cdY = d.y - c.y;
  const acX = c.x - a.x;
  const acY = c.y - a.y;
  const turn = abX * cdY - abY * cdX;
  if (!turn) return undefined;
  const onAb = (acX * cdY - acY * cdX) / turn;
  const onCd = (acX * abY - acY * abX) / turn;
  return onAb >= 0 && onAb <= 1 && onCd >= 0 && onCd <= 1 ? onAb : undefined;
}

/** A soft curve through the points, a corner about every `step` metres. */
export function curve(points: readonly Point[], step = 40, closed = false): Point[] {
  const line: Point[] = closed ? [] : points.slice(0, 1);
  const pick = (i: number): Point => {
    const { length } = points;
    const index = closed ? (i + length) % length : Math.min(length - 1, Math.max(0, i));
    return points[index] ?? at(0, 0);
  };
  for (const i of sides(points, closed).keys()) {
    const [before, a, b, after] = [pick(i - 1), pick(i), pick(i + 1), pick(i + 2)];
    const pieces = Math.max(1, Math.round(distance(a, b) / step));
    // The tangent at each end is parallel to the line between that point's neighbours, and as long as this piece.
    const leaving = times(unit(minus(b, before)), distance(a, b));
    const arriving = times(unit(minus(after, a)), distance(a, b));
    for (let k = 1; k <= pieces; k++) {
      const t = k / pieces;
      const rest = 1 - t;
      // Written without `** 3`, whose last digits also differ between versions of Node.
      const [h0, h1, h2, h3] = [(1 + 2 * t) * rest * rest, t * rest * rest, t * t * (3 - 2 * t), t * t * (t - 1)];
      line.push(plus(plus(times(a, h0), times(leaving, h1)), plus(times(b, h2), times(arriving, h3))));
    }
  }
  return line;
}

/** The line moved sideways, to the left when `by` is positive. */
export function beside(line: readonly Point[], by: number | ((i: number) => number), closed = false): Point[] {
  const count = line.length;
  return line.map((point, i) => {
    const before = line[closed ? (i + count - 1) % count : Math.max(0, i - 1)] ?? point;
    const after = line[closed ? (i + 1) % count : Math.min(count - 1, i + 1)] ?? point;
    const [arriving, leaving] = [unit(minus(point, before)), unit(minus(after, point))];
    const out = left(unit(before === point ? leaving : after === point ? arriving : plus(arriving, leaving)));
    // At a corner, the point moves farther than `by`, so that the pieces on both sides keep that distance; at a sharp
    // corner, twice as far at most.
    const sharp = Math.max(0.5, dot(out, left(before === point ? leaving : arriving)));
    return plus(point, times(out, (typeof by === 'number' ? by : by(i)) / sharp));
  });
}

export interface Frame {
  middle: Point;
  /** The direction of the longer side. */
  along: Point;
  length: number;
  width: number;
}

/** The tightest rectangle around an outline that lies along one of its longest sides. */
export function frameOf(outline: readonly Point[]): Frame {
  const longest = sides(outline, true)
    .toSorted((a, b) => distance(...b) - distance(...a))
    .slice(0, 6);
  let best: Frame | undefined;
  for (const [a, b] of longest) {
    const along = unit(minus(b, a));
    let [u0, u1, v0, v1] = [Infinity, -Infinity, Infinity, -Infinity];
    for (const { x, y } of outline) {
      const [u, v] = [x * along.x + y * along.y, y * along.x - x * along.y];
      [u0, u1, v0, v1] = [Math.min(u0, u), Math.max(u1, u), Math.min(v0, v), Math.max(v1, v)];
    }
    const [length, width] = [u1 - u0, v1 - v0];
    if (best && best.length * best.width <= length * width) continue;
    const middle = plus(times(along, (u0 + u1) / 2), times(left(along), (v0 + v1) / 2));
    best = { middle, length, width, along };
  }
  if (!best) return { middle: middleOf(outline), along: at(1, 0), length: 0, width: 0 };
  return best.length >= best.width
    ? best
    : { ...best, along: left(best.along), length: best.width, width: best.length };
}

/** The roomiest place inside an outline, found by trying a few. */
export function heartOf(outline: readonly Point[]): Point {
  const { middle, along, length, width } = frameOf(outline);
  let [best, room]: [Point, number] = [middle, isInside(outline, middle) ? distanceTo(outline, middle, true) * 1.2 : 0];
  if (room > width * 0.4) return middle;
  for (let u = -0.4; u < 0.45; u += 0.2) {
    for (let v = -0.4; v < 0.45; v += 0.2) {
      const place = plus(middle, plus(times(along, u * length), times(left(along), v * width)));
      const away = isInside(outline, place) ? distanceTo(outline, place, true) : 0;
      if (away > room) [best, room] = [place, away];
    }
  }
  return best;
}
