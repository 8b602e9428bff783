import {
  angleOf,
  areaOf,
  at,
  beside,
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
} from './plane';

/** How finely land is divided, in metres, and how freely: 0 keeps to even lines, 1 bends and shifts them. */
export interface Grain {
  depth: number;
  length: number;
  freedom: number;
}

/** A line that halves the land the way its borders run; nothing when the land is small enough. */
export function cutThrough(
  outline: readonly Point[],
  grain: Grain,
  random: () => number,
  plainly = false,
): Point[] | undefined {
  const frame = frameOf(outline);
  // A bent strip has a wide frame, so its own width comes from its area.
  const width = areaOf(outline) / frame.length;
  const isLong = frame.length > Math.max(1.5 * grain.length, (width * 1.4 * grain.length) / grain.depth);
  if (!isLong && width < 1.5 * grain.depth) return undefined;

  if (plainly) return straight(outline, isLong ? left(frame.along) : frame.along, random);
  const path = isLong ? across(outline, frame, grain, random) : lengthwise(outline, frame, width, grain, random);
  return path && staysInside(outline, path) ? path : undefined;
}

/** For land too crooked for anything better: through its middle from border to border. */
function straight(outline: readonly Point[], along: Point, random: () => number): Point[] | undefined {
  const [middle, ahead] = [heartOf(outline), toward(angleOf(along) + random() - 0.5, 2)];
  return reachBorders(outline, [minus(middle, ahead), plus(middle, ahead)]);
}

/** Near the middle, but such that whole strips of the wanted size fit on both sides. */
function share(extent: number, target: number, { freedom }: Grain, random: () => number): number {
  const strips = Math.max(2, Math.round(extent / target));
  return (Math.floor(strips / 2) + freedom * (random() - 0.5) * 0.8) / strips;
}

function lengthwise(
  outline: readonly Point[],
  frame: Frame,
  width: number,
  grain: Grain,
  random: () => number,
): Point[] | undefined {
  const middle = evenLine(outline, frame, share(width, grain.depth, grain, random));
  const wander = grain.freedom * Math.min(14, width * 0.08);
  const bent = middle.map((point) => plus(point, times(left(frame.along), (random() - 0.5) * 2 * wander)));
  return reachBorders(outline, bent);
}

function across(outline: readonly Point[], frame: Frame, grain: Grain, random: () => number): Point[] | undefined {
  const middle = evenLine(outline, frame, 0.5);
  const place = share(frame.length, grain.length, grain, random);
  const from = middle.findLastIndex((point) => dot(minus(point, frame.middle), frame.along) < (place - 0.5) * frame.length);
  const [a, b] = [middle[from], middle[from + 1]];
  if (!a || !b) return undefined;
  const heading = left(unit(minus(b, a)));
  const centre = between(a, b, random());
  const nudge = times(heading, 5);
  return reachBorders(outline, [minus(centre, nudge), plus(centre, nudge)]);
}

/** A line that keeps the same share of the land on its left all along. */
function evenLine(outline: readonly Point[], { middle, along, length }: Frame, share: number): Point[] {
  const stations = Math.max(3, Math.min(10, Math.round(length / 100)));
  const line: Point[] = [];
  for (let i = 0; i <= stations; i++) {
    const station = plus(middle, times(along, length * ((0.76 * i) / stations - 0.38)));
    const borders = bordersAcross(outline, station, left(along), line.at(-1) ?? station);
    if (borders) line.push(between(...borders, share));
  }
  return line;
}

/** The two borders that face each other across the land at this station. */
function bordersAcross(outline: readonly Point[], station: Point, across: Point, near: Point): [Point, Point] | undefined {
  const [from, to] = [plus(station, times(across, -1e5)), plus(station, times(across, 1e5))];
  const hits = sides(outline, true)
    .map(([a, b]) => meeting(from, to, a, b))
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
  const start = borderAhead(outline, line[1], line[0]);
  const end = borderAhead(outline, line.at(-2), line.at(-1));
  return start && end && [start, ...line, end];
}

/** Goes on past `to` and turns a little where that meets a border sooner or squarer. */
function borderAhead(outline: readonly Point[], from: Point | undefined, to: Point | undefined): Point | undefined {
  if (!from || !to) return undefined;
  const heading = angleOf(minus(to, from));
  let [best, least]: [Point | undefined, number] = [undefined, Infinity];
  for (const turn of [0, -0.25, 0.25, -0.5, 0.5, -0.8, 0.8]) {
    const ray = toward(heading + turn);
    const hit = firstBorder(outline, to, ray);
    if (!hit) continue;
    const slant = Math.abs(dot(ray, unit(minus(hit.border[1], hit.border[0]))));
    const cost = (distance(to, hit.point) + 40) * (1 + 2 * slant ** 2 + Math.abs(turn));
    if (cost < least) [best, least] = [hit.point, cost];
  }
  return best;
}

function firstBorder(outline: readonly Point[], from: Point, ray: Point) {
  const to = plus(from, times(ray, 1e5));
  let [least, border]: [number, [Point, Point] | undefined] = [Infinity, undefined];
  for (const side of sides(outline, true)) {
    const share = meeting(from, to, ...side);
    if (share !== undefined && share < least) [least, border] = [share, side];
  }
  return border && { point: between(from, to, least), border };
}

export function staysInside(outline: readonly Point[], path: readonly Point[]): boolean {
  const inner = path.slice(1, -1);
  if (inner.some((point) => distanceTo(outline, point, true) < 4)) return false;
  return !sides(inner).some(([a, b]) => sides(outline, true).some(([c, d]) => meeting(a, b, c, d) !== undefined));
}

/** The land on both sides of a path from border to border. */
export function split(outline: readonly Point[], path: readonly Point[]): [Point[], Point[]] | undefined {
  const [start, end] = [path[0], path.at(-1)];
  if (!start || !end || distance(start, end) < 1) return undefined;
  const corners = withCorner(withCorner(outline, start), end);
  const from = corners.findIndex((corner) => distance(corner, start) < 0.01);
  const to = corners.findIndex((corner) => distance(corner, end) < 0.01);
  if (from < 0 || to < 0 || from === to) return undefined;
  const around = (a: number, b: number) => (a < b ? corners.slice(a, b + 1) : [...corners.slice(a), ...corners.slice(0, b + 1)]);
  const inner = path.slice(1, -1);
  return [
    [...around(from, to), ...inner.toReversed()],
    [...around(to, from), ...inner],
  ];
}

function withCorner(outline: readonly Point[], point: Point): Point[] {
  if (outline.some((corner) => distance(corner, point) < 0.01)) return [...outline];
  let [side, least] = [0, Infinity];
  for (const [i, [a, b]] of sides(outline, true).entries()) {
    const away = distance(nearestOn(a, b, point), point);
    if (away < least) [side, least] = [i, away];
  }
  return outline.toSpliced(side + 1, 0, point);
}

/** The outline drawn inward; sharp or narrow corners may cross, which the caller has to see. */
export const shrunk = (outline: readonly Point[], by: number): Point[] => beside(outline, by, true);

export const box = (west: number, south: number, east: number, north: number): Point[] => [
  at(west, south),
  at(east, south),
  at(east, north),
  at(west, north),
];
