import type { PixelPoint } from './sight';

/** Something that stands on the map, drawn at its own x and y. */
export interface Pushable extends PixelPoint {
  /** Where the mark's place is seen on the screen. */
  readonly home: Readonly<PixelPoint>;
  /** The direction, in radians, in which a mark gives way to another at the very same place. Each mark has its own. */
  readonly lean: number;
  /** How far its neighbours push it. */
  readonly push: PixelPoint;
}

/** Pixels between the middles of two marks, so that neither covers the other's middle and a thumb has room. */
const ROOM = 26;
/**
 * Pixels that a mark may be off its place, less than a pin's size: further off, it would seem to mark another place.
 */
const FURTHEST = 30;
/** Pixels between two places: marks that stand further apart hardly ever meet. */
const REACH = ROOM + FURTHEST;
/**
 * Marks are moved apart in several steps, each by a part of the missing distance, or the pins of a crowd would tremble.
 */
const STEPS = 10;
const PART = 0.35;
/** Pixels by which a mark leans in its own direction, so that no two stand at exactly the same point. */
const LEANS_BY = 0.01;

/** Pushes the two apart if they are too close, and returns whether they were. */
function pushApart(a: Pushable, b: Pushable): boolean {
  const dx = a.x - b.x;
  const dy = a.y - b.y;
  const square = dx * dx + dy * dy;
  if (square >= ROOM ** 2 || square === 0) return false;
  const share = PART * (ROOM / Math.sqrt(square) - 1);
  a.push.x += dx * share;
  a.push.y += dy * share;
  b.push.x -= dx * share;
  b.push.y -= dy * share;
  return true;
}

function giveWay(one: Pushable): void {
  const { home, push } = one;
  if (push.x === 0 && push.y === 0) return;
  const x = one.x + push.x - home.x;
  const y = one.y + push.y - home.y;
  const held = Math.min(1, FURTHEST / Math.sqrt(x * x + y * y));
  one.x = home.x + x * held;
  one.y = home.y + y * held;
  push.x = push.y = 0;
}

/** The pairs that may come too close when they give way. Most marks are in none. */
function neighbours(all: readonly Pushable[]): [Pushable, Pushable][] {
  const pairs: [Pushable, Pushable][] = [];
  for (const [i, a] of all.entries()) {
    for (let j = 0; j < i; j++) {
      const b = all[j];
      if (b && (a.home.x - b.home.x) ** 2 + (a.home.y - b.home.y) ** 2 < REACH ** 2) pairs.push([a, b]);
    }
  }
  return pairs;
}

/**
 * Moves marks apart that would cover each other, each a little. Their positions depend only on their places, so they
 * move as calmly as the map.
 */
export function spread(all: readonly Pushable[]): void {
  for (const one of all) {
    one.x = one.home.x + LEANS_BY * Math.cos(one.lean);
    one.y = one.home.y + LEANS_BY * Math.sin(one.lean);
  }
  const pairs = neighbours(all);
  for (let step = 0; step < STEPS; step++) {
    let isCrowded = false;
    for (const [a, b] of pairs) isCrowded = pushApart(a, b) || isCrowded;
    if (!isCrowded) return;
    for (const one of all) giveWay(one);
  }
}
