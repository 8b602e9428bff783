import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { wound } from './hunt';

test.each([
  [1.001, undefined],
  [1, { damage: 3, critical: false }],
  [0.301, { damage: 3, critical: false }],
  [0.3, { damage: 5, critical: true }],
])('an arrow %d from the middle of the body', (off, hit) => {
  expect(wound(off, () => 0)).toEqual(hit);
  expect(CONFIG.enemies.chase.crit.center).toBe(0.3);
});
