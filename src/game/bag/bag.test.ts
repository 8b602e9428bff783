/*
 * Tests the bag and the prices against a fake store. The bag keeps two counters per item,
 * collected and sold, and what is held is their difference; a sale raises the second and leaves
 * the first. That lets states of two devices be merged, which the tests from the server check.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { ItemId } from '../../foundation/config/config.items';
import { fakeStore } from '../../foundation/testing/fakestore';
import * as bag from './inventory';
import { price } from './prices';

afterEach(() => void vi.unstubAllGlobals());

const holding = (got: object, sold: object = {}) =>
  fakeStore({ 'kestrine.inventory': JSON.stringify({ v: 2, got, sold }) });

test('the catalogue has finds of the land, then fish, then finds of the woodcutter, each once', () => {
  const some = ['erdeiGomba', 'gyogynoveny', 'bekalencse', 'lohere', 'keszeg', 'lapiPoc', 'tuzifa', 'madarfeszek'];
  // The filter keeps the catalogue's order, so this equality proves both the order and that none
  // of these items comes twice.
  expect(bag.catalog().filter((item) => some.includes(item))).toEqual(some);
});

test('every item has a large and a small picture: tools/art/items.ts paints them', () => {
  const painted = Object.keys(import.meta.glob('/public/icons/items/**/*.png'));
  const shown = bag.catalog().flatMap((item) => [bag.iconUrl(item), bag.iconUrl(item, true)]);
  // Equality in both directions: a missing picture fails, and so does one that belongs to no item.
  expect(painted.toSorted()).toEqual(shown.map((url) => `/public/${url}`).toSorted());
});

test.each([
  [undefined, 1],
  [0, 1],
  [2.6, 3],
  [-4, 1],
])('adding %s pieces adds %i', (n, added) => {
  fakeStore();
  expect(bag.add('makk', n)).toBe(added);
});

test('an unknown item never enters the bag', () => {
  const store = fakeStore();
  const unknown = 'makkk' as ItemId;
  expect([bag.add(unknown, 3), bag.sell(unknown, 3), bag.adopt({ items: { makkk: 3 } })]).toEqual([0, 0, false]);
  expect(store.entries.size).toBe(0);
});

test('no more is sold than is held, and a bag of the first version is carried on', () => {
  const store = fakeStore({ 'kestrine.inventory': '{"v":1,"items":{"makk":3}}' });
  expect([bag.sell('makk', 5), bag.count('makk'), bag.sell('makk', 1)]).toEqual([3, 0, 0]);
  // The old items become the collected count, and the sale of 3 is written beside it: 3 - 3 leaves
  // none.
  expect(store.entries.get('kestrine.inventory')).toBe('{"v":2,"got":{"makk":3},"sold":{"makk":3}}');
});

// The higher value of each counter wins. In the second row that is 7 of 5 and 7 collected, and 3
// of 3 and 1 sold, so the older sales figure from the server gives nothing back.
test.each([
  ['an older state undoes no sale', { items: { makk: 5 } }, false, { items: { makk: 5 }, spent: { makk: 3 } }],
  [
    'each counter grows alone',
    { items: { makk: 7 }, spent: { makk: 1 } },
    true,
    { items: { makk: 7 }, spent: { makk: 3 } },
  ],
  ['the old format lacks sales', { makk: 6, toll: 'x' }, true, { items: { makk: 6 }, spent: { makk: 3 } }],
])('from the server: %s', (_, remote, changed, sent) => {
  holding({ makk: 5 }, { makk: 3 });
  expect(bag.adopt(remote)).toBe(changed);
  expect(bag.snapshot()).toEqual(sent);
});

test('the list shows what is held; more sold than collected is nothing', () => {
  holding({ toll: 1, makk: 4, csuka: 2, removedItem: 9 }, { makk: 1, csuka: 5 });
  expect(bag.all().map(({ key, n }) => [key, n])).toEqual([
    ['makk', 3],
    ['toll', 1],
  ]);
  expect(bag.total()).toBe(4);
  // More can't be sent as sold than was collected, so csuka's 5 is cut to 2.
  expect(bag.snapshot().spent).toEqual({ makk: 1, csuka: 2 });
});

test.each([
  ['toll', [1, 3, 3, 1, 3, 3, 1]],
  ['aranyhal', [16, 24, 15, 16, 18, 22, 21]],
  ['csuka', [9, 9, 6, 10, 8, 10, 6]],
] as const)('the prices of %s in a week from 2024-10-04 on', (key, week) => {
  const begin = Date.parse('2024-10-04T00:00:00Z');
  const days = week.map((_, i) => begin + i * 86_400_000);
  expect(days.map((now) => price(key, now))).toEqual(week);
  // The last millisecond of each UTC day still has that day's price.
  expect(days.map((now) => price(key, now + 86_399_999))).toEqual(week);
});
