import { expect, test } from 'vitest';
import { CountCells, poiCellM } from './cells';

test.each([
  [18, 150],
  [16, 150],
  [15, 300],
  [13, 1200],
])('at zoom %d a square has %d m', (level, size) => {
  expect(poiCellM({ minZoom: 16, cellM: 150 }, level)).toBe(size);
});

test('counts stand among their places and leave out those with a pin', () => {
  const west = { x: -1, z: 299 };
  const places = [west, { x: 0, z: 0 }, { x: 299, z: 0 }, { x: 1, z: 150 }, { x: 0, z: 50 }, { x: 100, z: 300 }];
  const cells = new CountCells(places, 300);
  const left = () => cells.list.map(({ x, z, n, pinned }) => [x, z, n - pinned]);
  expect(left()).toEqual([
    [-1, 299, 1],
    [75, 50, 4],
    [100, 300, 1],
  ]);
  cells.subtract([west, { x: 299, z: 0 }]);
  expect(left().map(([, , n]) => n)).toEqual([0, 3, 1]);
  cells.subtract([]);
  expect(left().map(([, , n]) => n)).toEqual([1, 4, 1]);
});
