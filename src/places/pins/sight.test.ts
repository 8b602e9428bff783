import { expect, test } from 'vitest';
import { clearFace, fogOpacity } from './sight';

const FOOT = { x: 200, y: 400 };

function cleared(x: number, y: number): number {
  const spot = { x, y };
  clearFace(spot, FOOT);
  expect(spot.x).toBe(x);
  return Math.round(spot.y);
}

test.each([
  ['ahead of the player', 200, 350, 318],
  ['ahead to the left', 180, 340, 322],
  ['reached', 200, 385, 414],
  ['under the player', 200, 400, 414],
  ['beside the player', 250, 370, 370],
  ['far ahead', 200, 300, 300],
  ['behind the player', 200, 420, 420],
])('a pin %s', (_, x, y, shown) => expect(cleared(x, y)).toBe(shown));

test('no pin leaps while the map moves under the player', () => {
  for (let x = 140; x <= 260; x += 4) {
    const way = Array.from({ length: 300 }, (_, i) => cleared(x, 280 + i / 2));
    expect(Math.max(...way.map((y, i) => Math.abs(y - (way[i - 1] ?? y))))).toBeLessThanOrEqual(8);
  }
});

test.each([
  [0, 1],
  [0.4, 1],
  [0.7, 0.61],
  [0.9, 0.35],
  [1, 0.35],
])('in fog of %d a mark keeps %d of itself', (fog, opacity) => expect(fogOpacity(fog)).toBe(opacity));
