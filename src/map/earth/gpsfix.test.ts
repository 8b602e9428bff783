import { afterEach, beforeEach, expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { flatDistance } from './geo';
import { accept, current, measuredPosition, metersTo, reset } from './gpsfix';

const shipped = { ...CONFIG.geolocation.fix };
beforeEach(reset);
afterEach(() => void Object.assign(CONFIG.geolocation.fix, shipped));

const START = 1_800_000_000_000;
const fix = (north: number, accuracy?: number) => ({ longitude: 19, latitude: 47 + north / 110_540, accuracy });

/** The verdict on a fix after a first one at 0 m. */
function after(first: number | undefined, north: number, accuracy: number | undefined, seconds: number) {
  accept(fix(0, first), START);
  const verdict = accept(fix(north, accuracy), START + seconds * 1000);
  return verdict ? (verdict.moved ? 'moves' : 'stays') : 'dropped';
}

test.each([
  ['just exact enough', 10, 200, 30, 4, 'moves'],
  ['not exact enough', 10, 200, 31, 4, 'dropped'],
  ['not exact enough, but the shown one is old', 10, 200, 31, 20, 'moves'],
  ['no accuracy shown to compare with', undefined, 200, 900, 4, 'moves'],
  ['inside the smallest band', 3, 4.99, 3, 1, 'stays'],
  ['outside the smallest band', 3, 5.1, 3, 1, 'moves'],
  ['inside the accuracy’s band', 12, 11.9, 12, 1, 'stays'],
  ['outside the accuracy’s band', 12, 12.1, 12, 1, 'moves'],
  ['inside the widest band', 60, 24.9, 60, 1, 'stays'],
  ['outside the widest band', 60, 25.1, 60, 1, 'moves'],
  ['no accuracy, outside the smallest band', 3, 5.1, undefined, 1, 'moves'],
])('the next fix: %s', (_, first, north, accuracy, seconds, verdict) => {
  expect(after(first, north, accuracy, seconds)).toBe(verdict);
});

test('the first fix is taken however coarse, and a broken one changes nothing', () => {
  expect(accept(fix(0, 1500), START)).toEqual({ lon: 19, lat: 47, accuracy: 1500, moved: true });
  expect(accept({ ...fix(0, 5), latitude: NaN }, START)).toBeUndefined();
  expect(current()).toEqual({ lon: 19, lat: 47, accuracy: 1500 });
});

test('distances count from the last fix, not from the marker, unless the fix is rough', () => {
  const flag = { lon: 19, lat: 47 + 20 / 110_540 };
  const away = () => [
    measuredPosition() && Math.round(flatDistance(measuredPosition() ?? flag, flag)),
    Math.round(metersTo(flag)),
  ];
  accept(fix(0, 25), START);
  accept(fix(18, 25), START);
  expect([current()?.lat, ...away()]).toEqual([47, 2, 2]);
  accept(fix(-4, 25), START);
  expect(away()).toEqual([24, 20]);
  accept(fix(18, 41), START);
  expect(away()).toEqual([undefined, 20]);
  reset();
  // On a device that never gave an exact fix, a rough one counts.
  accept(fix(18, 41), START);
  expect(away()).toEqual([2, 2]);
});

test('small steps add up from the shown position', () => {
  accept(fix(0, 5), START);
  expect(accept(fix(3, 4), START)).toEqual({ lon: 19, lat: 47, accuracy: 4, moved: false });
  expect(accept(fix(6, 4), START)?.moved).toBe(true);
});

test('fixes that stay keep the shown one fresh, dropped ones do not', () => {
  accept(fix(0, 5), START);
  accept(fix(0, 5), START + 15_000);
  expect(accept(fix(300, 100), START + 34_000)).toBeUndefined();
  expect(accept(fix(300, 100), START + 35_000)?.moved).toBe(true);
});

test('switched off, every fix moves; a setting of 0 means its default', () => {
  CONFIG.geolocation.fix.enabled = false;
  expect(after(3, 1, 3, 1)).toBe('moves');
  Object.assign(CONFIG.geolocation.fix, { enabled: true, minMoveM: 0, moveFactor: 0 });
  reset();
  expect(after(20, 9.9, 20, 1)).toBe('stays');
  reset();
  expect(after(20, 10.1, 20, 1)).toBe('moves');
});
