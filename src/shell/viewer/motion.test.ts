import { expect, test } from 'vitest';
import { movesFast, showsAt } from './motion';

const still = { focus: { x: 0, z: 0 }, zoom: 17, yaw: 0, pitch: 0.7 };

test.each([
  ['nothing', {}, 0.016, false],
  ['the glide behind a walker', { focus: { x: 1, z: 1 } }, 0.016, false],
  ['a drag of half a screen in a tenth of a second', { focus: { x: 250, z: 0 } }, 0.1, true],
  ['a quick zoom', { zoom: 17.1 }, 0.1, true],
  ['a slow turn', { yaw: 0.03 }, 0.1, false],
  ['a turn and a tilt together', { yaw: 0.03, pitch: 0.72 }, 0.1, true],
])('%s: %o in %d s', (_, change, dt, fast) => {
  expect(movesFast(still, { ...still, ...change }, 500, dt)).toBe(fast);
});

test.each([
  [15.99, false, false],
  [16, false, true],
  [15.96, true, true],
  [15.94, true, false],
])('zoom %d, names shown before: %s', (zoom, shown, next) => expect(showsAt(zoom, 16, shown, 0.05)).toBe(next));
