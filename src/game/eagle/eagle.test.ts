/*
 * Checks how the one stored expiry is extended, read, cleared and merged with a server's value,
 * with the time passed in wherever `now` matters.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../../foundation/testing/fakestore';
import { active, add, adopt, clear, remainMs, until } from './eagle';

afterEach(() => void vi.unstubAllGlobals());

const at = (time: string) => Date.parse(`2026-03-01T${time}:00Z`);

// Hours count from the later of the stored end and now: at 10:30 with an end of 11:00, two hours
// give 13:00, but at 12:00 they give 14:00.
test.each([
  ['the first hour begins now', '', 1, '10:00', '11:00'],
  ['new hours extend the old', '11:00', 2, '10:30', '13:00'],
  ['after the end it begins anew', '11:00', 2, '12:00', '14:00'],
  ['0 hours count as 1', '', 0, '10:00', '11:00'],
  ['only whole hours', '', 2.7, '10:00', '12:00'],
])('%s', (_, open, hours, now, end) => {
  fakeStore(open ? { 'kestrine.eagle': String(at(open)) } : {});
  expect(add(hours, at(now))).toBe(at(end));
  expect(until()).toBe(at(end));
});

test('the eagle’s hour ends', () => {
  fakeStore({ 'kestrine.eagle': String(at('11:00')) });
  expect([active(at('10:59')), remainMs(at('10:59'))]).toEqual([true, 60_000]);
  expect([active(at('11:00')), remainMs(at('11:01'))]).toEqual([false, 0]);
  clear();
  expect(until()).toBe(0);
});

// Only a strictly later end is taken; 6000.9 loses its fraction.
test.each([
  [5000, false, 5000],
  [4000, false, 5000],
  ['6000', true, 6000],
  [6000.9, true, 6000],
  ['later', false, 5000],
  [-1, false, 5000],
  [null, false, 5000],
])('adopt(%j)', (remote, taken, end) => {
  fakeStore({ 'kestrine.eagle': '5000' });
  expect(adopt(remote)).toBe(taken);
  expect(until()).toBe(end);
});
