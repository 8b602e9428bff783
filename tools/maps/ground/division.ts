import {
  angleOf,
  areaOf,
  at,
  between,
  curve,
  distance,
  distanceTo,
  dot,
  frameOf,
  heartOf,
  left,
  meeting,
  minus,
  nearestOn,
  plus,
  sides,
  times,
  toward,
  unit,
  type Frame,
  type Point,
  type Side,
} from './plane';

/** How finely land is divided, in metres, and how freely: 0 keeps to even lines, 1 bends and shifts them. */
export interface Grain {
  depth: number;
  length: number;
  freedom: number;
}

/** How land that is still too large is to be cut. */
export interface Cut {
  /** Whether to cut across the longer side of the frame instead of along it. */
  across: boolean;
  frame: Frame;
  /** The land's own width: a bent strip has a much wider frame. */
  width: number;
}

/** How to cut the land next, or nothing when it is small enough. */
export function cutNeeded(outline: readonly Point[], grain: Grain): Cut | undefined {
  const frame = frameOf(outline);
  const width = areaOf(outline) / frame.length;
  const across = frame.length > Math.max(1.5 * grain.length, (width * 1.4 * grain.length) / grain.depth);
  return across || width > 1.5 * grain.depth ? { across, frame, width } : undefined;
}

/** A cut from border to border that follows the shape of the land, or nothing if another border is in its way. */
export function cutThrough(
  outline: readonly Point[],
  cut: Cut,
  grain: Grain,
  random: () => number,
): Point[] | undefined {
  const path = cut.across ? across(outline, cut.frame, grain, random) : lengthwise(outline, cut, grain, random);
  return path && staysInside(outline, path) ? path : undefined;
}

/** A straight cut through the roomiest place in the land. */
export function cutStraight(
  outline: readonly Point[],
  { across, frame }: Cut,
  random: () => number,
): Point[] | undefined {
  const along = across ? left(frame.along) : frame.along;
  const [middle, ahead] = [heartOf(outline), toward(angleOf(along) + random() - 0.5, 2)];
  return reachBorders(outline, [minus(middle, ahead), plus(middle, ahead)]);
}

/** Where to cut, as a share of the extent: near the middle, but so that whole strips of about `target` fit. */
function share(extent: number, target: number, { freedom }: Grain, random: () => number): number {
  const strips = Math.max(2, Math.round(extent / target));
  return (Math.floor(strips / 2) + freedom * (random() - 0.5) * 0.8) / strips;
}

function lengthwise(outline: readonly Point[], { frame, width }: Cut, grain: Grain, random: () => number) {
  const middle = evenLine(outline, frame, share(width, grain.depth, grain, random));
  const wander = grain.freedom * Math.min(20, width * 0.11);
  const bent = middle.map((point) => plus(point, times(left(frame.along), (random() - 0.5) * 2 * wander)));
  return reachBorders(outline, bent);
}

function across(outline: readonly Point[], frame: Frame, grain: Grain, random: () => number): Point[] | undefined {
  const middle = evenLine(outline, frame, 0.5);
  const place = share(frame.length, grain.length, grain, random);
  const from = middle.findLastIndex(
    (point) => dot(minus(point, frame.middle), frame.along) < (place - 0.5) * frame.length,
  );
  const [a, b] = [middle[from], middle[from + 1]];
  if (!a || !b) return undefined;
  const heading = left(unit(minus(b, a)));
  const centre = between(a, b, random());
  const nudge = times(heading, 5);
  const path = reachBorders(outline, [minus(centre, nudge), plus(centre, nudge)]);
  const [start, end] = [path?.[0], path?.at(-1)];
  if (!start || !end) return undefined;
  const bow = times(unit(minus(b, a)), grain.freedom * (random() - 0.5) * 0.3 * distance(start, end));
  return curve([start, plus(centre, bow), end], 35);
}

/** A line that keeps the same share of the land on its left all along. */
function evenLine(outline: readonly Point[], { middle, along, length }: Frame, share: number): Point[] {
  const stations = Math.max(3, Math.min(10, Math.round(length / 100)));
  const borders = sides(outline, true);
  const line: Point[] = [];
  for (let i = 0; i <= stations; i++) {
    const station = plus(middle, times(along, length * ((0.76 * i) / stations - 0.38)));
    const ends = bordersAcross(borders, station, left(along), line.at(-1) ?? station);
    if (ends) line.push(between(...ends, share));
  }
  return line;
}

/** The two borders that face each other across the land at this station. */
function bordersAcross(
  borders: readonly Side[],
  station: Point,
  across: Point,
  near: Point,
): [Point, Point] | undefined {
  const line: Side = [plus(station, times(across, -1e5)), plus(station, times(across, 1e5))];
  const [from, to] = line;
  const hits = borders
    .map((border) => meeting(line, border))
    .filter((share) => share !== undefined)
    .toSorted((a, b) => a - b);
  const spot = dot(minus(near, from), across) / 2e5;
  let best: [number, number] | undefined;
  for (let i = 0; i + 1 < hits.length; i += 2) {
    const [low = 0, high = 0] = hits.slice(i, i + 2);
    const away = Math.max(low - spot, spot - high, 0);
    const awayOfBest = best ? Math.max(best[0] - spot, spot - best[1], 0) : Infinity;
    if (away < awayOfBest) best = [low, high];
  }
  return best && [between(from, to, best[0]), between(from, to, best[1])];
}

function reachBorders(outline: readonly Point[], middle: Point[]): Point[] | undefined {
  const line = middle.length > 2 ? curve(middle, 45) : middle;
  const borders = sides(outline, true);
  const start = borderAhead(borders, line[1], line[0]);
  const end = borderAhead(borders, line.at(-2), line.at(-1));
  return start && end && [start, ...line, end];
}

/** Where the line, continued past `to`, meets a border; it may turn to meet one sooner or at a squarer angle. */
function borderAhead(borders: readonly Side[], from: Point | undefined, to: Point | undefined): Point | undefined {
  if (!from || !to) return undefined;
  const heading = angleOf(minus(to, from));
  let [best, least]: [Point | undefined, number] = [undefined, Infinity];
  for (const turn of [0, -0.25, 0.25, -0.5, 0.5, -0.8, 0.8]) {
    const ray = toward(heading + turn);
    const hit = firstBorder(borders, to, ray);
    if (!hit) continue;
    const slant = Math.abs(dot(ray, unit(minus(hit.border[1], hit.border[0]))));
    const cost = (distance(to, hit.point) + 40) * (1 + 2 * slant ** 2 + Math.abs(turn));
    if (cost < least) [best, least] = [hit.point, cost];
  }
  return best;
}

function firstBorder(borders: readonly Side[], from: Point, ray: Point) {
  const to = plus(from, times(ray, 1e5));
  let [least, border]: [number, Side | undefined] = [Infinity, undefined];
  for (const side of borders) {
    const share = meeting([from, to], side);
    if (share !== undefined && share < least) [least, border] = [share, side];
  }
  return border && { point: between(from, to, least), border };
}

function staysInside(outline: readonly Point[], path: readonly Point[]): boolean {
  const inner = path.slice(1, -1);
  if (inner.some((point) => distanceTo(outline, point, true) < 4)) return false;
  const borders = sides(outline, true);
  return !sides(inner).some((piece) => borders.some((border) => meeting(piece, border) !== undefined));
}

/** The land on both sides of a path from border to border. */
export function split(outline: readonly Point[], path: readonly Point[]): [Point[], Point[]] | undefined {
  const [start, end] = [path[0], path.at(-1)];
  if (!start || !end || distance(start, end) < 1) return undefined;
  const corners = withCorner(withCorner(outline, start), end);
  const inner = path.slice(1, -1);
  const whole = areaOf(outline);
  // An outline runs along both sides of a dead end, so a corner there has two indices. Only one of them parts the land.
  for (const from of placesOf(start, corners)) {
    for (const to of placesOf(end, corners)) {
      const halves: [Point[], Point[]] = [
        [...around(corners, from, to), ...inner.toReversed()],
        [...around(corners, to, from), ...inner],
      ];
      const [one, other] = [areaOf(halves[0]), areaOf(halves[1])];
      if (one > 0 && other > 0 && Math.abs(one + other - whole) < whole * 0.01) return halves;
    }
  }
  return undefined;
}

const ON_BORDER = 0.02;

function withCorner(outline: readonly Point[], point: Point): Point[] {
  return sides(outline, true).flatMap(([a, b]) => {
    const isBetween = distance(a, point) > ON_BORDER && distance(b, point) > ON_BORDER;
    return isBetween && distance(nearestOn(a, b, point), point) <= ON_BORDER ? [a, point] : [a];
  });
}

const placesOf = (point: Point, corners: readonly Point[]): number[] =>
  [...corners.keys()].filter((i) => distance(corners[i] ?? point, point) <= ON_BORDER);

const around = (corners: readonly Point[], from: number, to: number): Point[] =>
  from < to ? corners.slice(from, to + 1) : [...corners.slice(from), ...corners.slice(0, to + 1)];

export const box = (west: number, south: number, east: number, north: number): Point[] => [
  at(west, south),
  at(east, south),
  at(east, north),
  at(west, north),
];
