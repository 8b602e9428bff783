import { expect, test } from 'vitest';
import { hash, period, rng } from './rng';

test.each([
  ['', 2166136261],
  ['abc', 440920331],
  ['ő', 3557457148],
])('hash of "%s"', (text, value) => expect(hash(text)).toBe(value));

test('a seed gives one sequence, on every device and to every generator', () => {
  const [a, b] = [rng(1), rng(1)];
  const first = [a(), a(), a()];
  expect(first).toEqual([2693262067, 11749833, 2265367787].map((n) => n / 2 ** 32));
  expect([b(), b(), b()]).toEqual(first);
  expect(rng(-1)()).toBe(rng(2 ** 32 - 1)());
  expect(rng()()).toBe(rng(0)());
});

test('periods turn at midnight UTC and at whole multiples of their hours', () => {
  const midnight = Date.UTC(2026, 5, 1);
  expect(period(24, midnight) - period(24, midnight - 1)).toBe(1);
  expect(period(0, midnight)).toBe(period(undefined, midnight));
  const inHours = (hours: number) => period(6, midnight + hours * 3_600_000) - period(6, midnight);
  expect([5.99, 6, 11.99, 12].map(inHours)).toEqual([0, 1, 1, 2]);
});
