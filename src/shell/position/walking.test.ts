import { expect, test } from 'vitest';
import { walkPoints, type Walk } from './walking';

const at = (metresNorth: number) => ({ lon: 19, lat: 47 + metresNorth / 110_540 });

test.each([
  ['every hundred metres make a point', 100, [0, 60, 120, 201], [], [0, 0, 1, 1]],
  ['a coarse fix earns nothing and breaks the way', 100, [0, 60, 300, 360], [10, 10, 50, 10], [0, 0, 0, 0]],
  ['trembling on the spot is no walk', 1, [0, 4, 0, 4], [], [0, 0, 0, 0]],
  ['switched off', 0, [0, 500], [], [0, 0]],
])('%s', (_, perMeters, metres, accuracy, points) => {
  const walk: Walk = { rest: 0 };
  expect(metres.map((north, i) => walkPoints(walk, at(north), accuracy[i], perMeters))).toEqual(points);
});
