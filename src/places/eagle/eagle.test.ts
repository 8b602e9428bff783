import { beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../../foundation/testing/fakestore';
import { eagleLeftText, eagleNearest } from './eagle';
import { standAt } from '../testing';

const items = vi.hoisted(() => [
  { id: 'far', x: 500, z: 0, owned: null },
  { id: 'taken', x: 101, z: 0, owned: 'other' },
  { id: 'mine', x: 102, z: 0, owned: 'mine' },
  { key: 'chest', x: 100, z: 0, owned: null },
  { id: 'near', x: 100, z: 30, owned: null },
  { id: 'as near', x: 70, z: 0, owned: null },
]);
vi.mock('../list/list', () => ({ poiItems: () => items }));

beforeEach(() => fakeStore({ 'kestrine.eagle': '90000000' }));

test.each([
  [0, '25:00:00'],
  [86_148_000, '1:04:12'],
  [86_408_000, '0:59:52'],
  [89_999_600, '0:00:01'],
  [90_000_001, '0:00:00'],
])('at %d ms there is %s left', (now, text) => expect(eagleLeftText(now)).toBe(text));

test('the eagle sees the nearest free places of the map', () => {
  standAt({ x: 100, z: 0 });
  expect(eagleNearest(2).map(({ id }) => id)).toEqual(['near', 'as near']);
  expect(eagleNearest(9)).toHaveLength(3);
});
