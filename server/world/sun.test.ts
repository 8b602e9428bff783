import { expect, test } from 'vitest';
import { sunTimes } from './sun';

const seconds = (iso: string) => Date.parse(iso) / 1000;

test.each([
  ['Budapest, midsummer', 47.5, 19.05, '2024-06-21T10:00Z', '2024-06-21T02:47Z', '2024-06-21T18:45Z'],
  ['Budapest, midwinter', 47.5, 19.05, '2024-12-21T10:00Z', '2024-12-21T06:28Z', '2024-12-21T14:56Z'],
  ['London, midsummer', 51.51, -0.13, '2024-06-21T12:00Z', '2024-06-21T03:43Z', '2024-06-21T20:21Z'],
  [
    'Sydney, its summer, morning of the 22nd',
    -33.87,
    151.21,
    '2024-12-21T20:00Z',
    '2024-12-21T18:41Z',
    '2024-12-22T09:05Z',
  ],
])('%s', (_, lat, lon, now, sunrise, sunset) => {
  const sun = sunTimes(seconds(now), lat, lon);
  expect(Math.abs(sun.sunrise - seconds(sunrise))).toBeLessThan(150);
  expect(Math.abs(sun.sunset - seconds(sunset))).toBeLessThan(150);
});

test('under the midnight sun the last rising and the next setting are weeks away', () => {
  const now = seconds('2024-06-21T00:00Z');
  const tromso = sunTimes(now, 69.65, 18.96);
  expect(new Date(tromso.sunrise * 1000).toISOString()).toMatch(/^2024-05-1[6-9]/);
  expect(new Date(tromso.sunset * 1000).toISOString()).toMatch(/^2024-07-2[4-8]/);
  const pole = sunTimes(now, 90, 0);
  expect(pole.sunset - pole.sunrise).toBeGreaterThan(180 * 86_400);
});

test('in the polar night the day shrinks to its noon', () => {
  const { sunrise, sunset } = sunTimes(seconds('2024-12-21T06:00Z'), 78.2, 15.6);
  expect(sunset).toBe(sunrise);
  expect(new Date(sunrise * 1000).toISOString()).toMatch(/^2024-12-21T10:5/);
});
