import { expect, test, vi } from 'vitest';
import { CONFIG } from './config';
import { countryName, isDaytime, mapUrlFor, poiDisplayName } from './helpers';

test.each([
  [{ type: 'pharmacy', name: 'Chain No. 5' }, ''],
  [{ type: 'church', name: 'St Anne' }, 'St Anne'],
  [{ type: 'church' }, ''],
  [{ type: 'constructor', name: 'Odd' }, 'Odd'],
  [null, ''],
])('%o shows as "%s"', (item, name) => expect(poiDisplayName(item)).toBe(name));

test('country names from codes in any case', () => {
  expect(countryName('hu')).toBe('Hungary');
  expect(countryName('HU')).toBe('Hungary');
  expect(countryName('not a code')).toBe('NOT A CODE');
  expect(countryName(null)).toBe('');
});

test('a map’s address has one slash before its name', () => {
  vi.spyOn(CONFIG.maps, 'baseUrl', 'get').mockReturnValue('https://maps.example//');
  expect(mapUrlFor('HU')).toBe('https://maps.example/hu.map');
});

const isDayAt = (hour: number, minute: number) => isDaytime(new Date(2026, 5, 1, hour, minute));

test.each([
  [6, 18, [false, true, true, false]],
  [20, 4, [false, false, false, false]],
  [18, 6, [true, false, false, true]],
])('day from %i to %i at 05:59, 06:00, 17:59 and 18:00', (dayStartHour, dayEndHour, day) => {
  Object.assign(CONFIG.daytime, { dayStartHour, dayEndHour });
  expect([isDayAt(5, 59), isDayAt(6, 0), isDayAt(17, 59), isDayAt(18, 0)]).toEqual(day);
});
