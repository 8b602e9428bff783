import { expect, test } from 'vitest';
import { lat2ty, Projection, tx2lon, ty2lat } from './geo';

const budapest = new Projection(47.5, 19);

test.each([
  ['x', budapest.x(19.001), 75.206],
  ['north is negative', budapest.z(47.501), -111.321],
  ['metres per pixel', budapest.mpp(17), 0.80688],
  ['the origin', budapest.x(19) + budapest.z(47.5), 0],
  ['there and back', budapest.lat(budapest.z(48.2)) + budapest.lon(budapest.x(17)), 65.2],
  ['a zoom there and back', budapest.zoomFor(budapest.mpp(16.3)), 16.3],
])('%s', (_, value, expected) => expect(value).toBeCloseTo(expected, 3));

test('the pole is finite, and tiles hold their own north edge', () => {
  expect(Number.isFinite(budapest.z(90))).toBe(true);
  expect(lat2ty(ty2lat(11_460, 15) - 1e-9, 15)).toBe(11_460);
  expect(tx2lon(2 ** 15, 15)).toBe(180);
});
