/*
 * Checks the fade at and between its limits: fog 0.7 loses 0.6 of 0.65, which leaves 0.61.
 */
import { expect, test } from 'vitest';
import { fogOpacity } from './sight';

test.each([
  [0, 1],
  [0.4, 1],
  [0.7, 0.61],
  [0.9, 0.35],
  [1, 0.35],
])('in fog of %d a pin has an opacity of %d', (fog, opacity) => expect(fogOpacity(fog)).toBe(opacity));
