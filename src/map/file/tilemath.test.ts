import { expect, test } from 'vitest';
import { csempeBBox, lat2tileY, lon2tileX } from './tilemath';

test.each([9, 14, 15])('the north-west corner of each tile belongs to it at zoom %i', (z) => {
  for (let i = 0; i < 2 ** z; i++) {
    const { maxLat, minLon, minLat } = csempeBBox(i, i, z);
    if (lon2tileX(minLon, z) !== i || lat2tileY(maxLat, z) !== i) expect.fail(`tile ${i}`);
    if (lat2tileY(minLat + 1e-9, z) !== i && i > 0 && i < 2 ** z - 1) expect.fail(`south of tile ${i}`);
  }
});

test('known places fall into their tiles', () => {
  expect([lon2tileX(9.521, 14), lat2tileY(47.141, 14)]).toEqual([8625, 5753]);
  expect([lon2tileX(-180, 3), lat2tileY(-80, 3)]).toEqual([0, 7]);
});
