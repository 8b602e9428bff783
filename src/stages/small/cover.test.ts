import { expect, test } from 'vitest';
import { cropAround } from './cover';

test.each([
  ['a tall box shows the middle of the width', 0.5, 1, 0.5, { repeat: [0.5, 1], offset: [0.25, 0] }],
  ['a wide box shows the horizon', 0.4, 1, 2, { repeat: [1, 0.5], offset: [0, 0.35] }],
  ['the crop stays in the picture', 0.1, 1, 2, { repeat: [1, 0.5], offset: [0, 0.5] }],
])('%s', (_, horizon, picture, box, crop) => {
  const { repeat, offset } = cropAround(horizon, picture, box);
  expect(repeat).toEqual(crop.repeat);
  expect(offset[0]).toBeCloseTo(crop.offset[0] ?? 0);
  expect(offset[1]).toBeCloseTo(crop.offset[1] ?? 0);
});
