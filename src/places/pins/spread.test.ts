/*
 * Runs `spread` on small crowds and measures the result. `seen` projects each ground point onto a
 * tilted, turned screen, `spreadOut` gives those points to `spread` as homes, and `apart` measures
 * the distances. The crowd tests check one unturned layout, then compare the layouts of
 * neighbouring degrees.
 */
import { expect, test } from 'vitest';
import { spread, type Pushable } from './spread';

/** Where the tilted map shows a point of the ground after a turn by so many degrees. */
function seen([right, ahead]: readonly [number, number], degrees: number) {
  const turn = (degrees * Math.PI) / 180;
  const deep = right * Math.sin(turn) + ahead * Math.cos(turn);
  // Perspective: a point 400 deep is drawn at half size, one at depth 0 at full size. Depths must
  // stay well above -400, where this divides by zero.
  const size = 400 / (400 + deep);
  return { x: (right * Math.cos(turn) - ahead * Math.sin(turn)) * size, y: -0.7 * deep * size };
}

function spreadOut(places: readonly (readonly [number, number])[], degrees = 0): Pushable[] {
  // The index serves as the lean, so marks at one spot start in different directions; `pushApart`
  // skips pairs at distance 0.
  const all = places.map((place, lean) => {
    return { home: seen(place, degrees), lean, x: 0, y: 0, push: { x: 0, y: 0 } };
  });
  spread(all);
  return all;
}

const apart = (a: { x: number; y: number }, b: { x: number; y: number }) => Math.hypot(a.x - b.x, a.y - b.y);
const offHome = (one: Pushable) => apart(one, one.home);

// prettier-ignore
const CROWDS = [
  ['a church beside its graveyard', [[0, 0], [6, 8]]],
  ['two places at one spot', [[0, 0], [0, 0]]],
  ['a village square', [[0, 0], [3, 1], [-2, 4], [1, -5]]],
  ['four places at one spot', [[0, 0], [0, 0], [0, 0], [0, 0]]],
  ['a street', [[0, 0], [12, 3], [24, 5], [36, 9], [48, 11]]],
] as const;

test.each(CROWDS)('in %s pins keep apart, but near their places', (_, places) => {
  const all = spreadOut(places);
  const gaps = all.flatMap((a, i) => all.slice(0, i).map((b) => apart(a, b)));
  // Half a pin's size, and some pixels for the thumb.
  expect(Math.min(...gaps)).toBeGreaterThan(17 + 4);
  expect(Math.max(...all.map(offHome))).toBeLessThanOrEqual(30);
});

test('separate pins don’t move', () => {
  const street = [0, 30, 60].map((x) => [x, 0] as const);
  // Homes 30 pixels apart exceed the 26 that marks need, so only the lean's 0.01 remains.
  expect(Math.max(...spreadOut(street).map(offHome))).toBeLessThan(0.05);
});

test.each(CROWDS)('in %s no pin jumps while the map turns', (_, places) => {
  let last = spreadOut(places);
  for (let degrees = 1; degrees <= 360; degrees++) {
    const now = spreadOut(places, degrees);
    expect(Math.max(...now.map((one, i) => apart(one, last[i] ?? one)))).toBeLessThan(4);
    last = now;
  }
});
