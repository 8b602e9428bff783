import { expect, test } from 'vitest';
import { fitFog, fogAmount, plainFog, type FogRange } from './fog';

const clear: FogRange = { near: 0, far: 0 };
const fit = { cover: 1000, ahead: 0, dist: 800, pitch: (42 * Math.PI) / 180, tanHalf: 0.52, aspect: 0.5 };

test.each([
  ['closes before the corners of the view leave the covered land', fit, false, 971.4, 1451.2],
  ['comes nearer in foggy weather', fit, true, 480, 1190.7],
  ['leaves a wide view a third of the covered land', { ...fit, aspect: 2 }, false, 821.3, 1060.1],
  [
    'rises softly though the sides of the view lie wholly outside',
    { cover: 2390, ahead: 1656, dist: 2652, pitch: (35 * Math.PI) / 180, tanHalf: 0.5206, aspect: 1.6 },
    false,
    3129.1,
    4693.7,
  ],
  ['leaves the ground clear from above', { ...fit, pitch: Math.PI / 2 }, false, 800, 801],
])('the fog %s', (_, seen, foggy, near, far) => {
  const fog = { ...clear };
  fitFog(fog, seen, foggy);
  expect(fog.near).toBeCloseTo(near, 1);
  expect(fog.far).toBeCloseTo(far, 1);
});

test.each([
  [false, 550, 2400],
  [true, 247.5, 1080],
])('before any tile is known the fog follows the view alone (foggy: %s)', (foggy, near, far) => {
  const fog = { ...clear };
  plainFog(fog, 1000, foggy);
  expect(fog).toEqual({ near: expect.closeTo(near, 6), far: expect.closeTo(far, 6) });
});

test('a point is lost in the fog between its two edges', () => {
  const fog = { near: 100, far: 300 };
  expect([50, 100, 200, 300, 400].map((depth) => fogAmount(fog, depth))).toEqual([0, 0, 0.5, 1, 1]);
  expect(fogAmount({ near: 100, far: 100.1 }, 100.5)).toBe(0.5);
});
