import { expect, test } from 'vitest';
import { viewOf } from './framing';

test('on an upright phone, a wide enemy stands as low in the picture as any other', () => {
  const [man, griffin] = ([1, 2.7] as const).map((x) => {
    const { distance, eye, aim } = viewOf({ x, y: 1.8, z: 1 }, 2.2, 0.66, 0.7);
    return { distance, looks: [eye / distance, aim / distance].map((slope) => slope.toFixed(6)) };
  });
  expect(griffin?.distance).toBeGreaterThan(1.3 * (man?.distance ?? Infinity));
  expect(griffin?.looks).toEqual(man?.looks);
});
