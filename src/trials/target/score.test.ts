/*
 * Checks which ring a distance scores in and which number a direction scores, using the configured
 * radii.
 */
import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { score } from './score';

const at = (r: number, degrees = 0) => {
  const angle = (degrees * Math.PI) / 180;
  return score(r * Math.sin(angle), r * Math.cos(angle), CONFIG.enemies.target.rings);
};

// Pairs of rows straddle each boundary: 0.07 is still the bullseye, 0.071 already the bull. NaN
// has to count as a miss.
test.each([
  [0.07, 50, 'bullseye'],
  [0.071, 25, 'bull'],
  [0.16, 25, 'bull'],
  [0.161, 20, 'single'],
  [0.54, 20, 'single'],
  [0.541, 60, 'triple'],
  [0.64, 60, 'triple'],
  [0.641, 20, 'single'],
  [0.9, 20, 'single'],
  [0.901, 40, 'double'],
  [1, 40, 'double'],
  [1.001, 0, 'rim'],
  [1.38, 0, 'rim'],
  [1.381, 0, 'miss'],
  [NaN, 0, 'miss'],
])('a shot %d above the middle is worth %d', (r, value, kind) => {
  expect(at(r)).toMatchObject({ value, kind });
});

// Each field is 18 degrees wide, so 20 reaches from -9 to 9.
test('the fields lie around the board as they are painted', () => {
  expect([-9.1, -8.9, 8.9, 9.1, 90, 180, 270].map((degrees) => at(0.3, degrees).value)).toEqual([
    5, 20, 20, 1, 6, 3, 11,
  ]);
});
