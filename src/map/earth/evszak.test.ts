import { expect, test } from 'vitest';
import { bennVan, evszak, temaFajl, type SeasonOptions } from './evszak';

test.each([
  [2025, 11, 30, null],
  [2025, 12, 1, 'winter'],
  [2026, 1, 15, 'winter'],
  [2026, 2, 28, 'winter'],
  [2026, 3, 1, null],
  [2028, 2, 29, 'winter'],
])('%i-%i-%i', (year, month, day, season) => expect(evszak({ date: new Date(year, month - 1, day) })).toBe(season));

const summer = { date: new Date(2026, 6, 1) };

test.each<[string, SeasonOptions, string | null]>([
  ['"none" beats the server', { forced: 'none', override: 'on' }, null],
  ['a wish beats the server', { forced: 'winter', override: 'off' }, 'winter'],
  ['an unknown wish is ignored', { forced: 'constructor', override: 'on' }, 'winter'],
  ['the server ends a winter', { date: new Date(2026, 0, 1), override: 'off' }, null],
  ['without seasons there is none', { override: 'on', seasons: {} }, null],
])('%s', (_, options, season) => expect(evszak({ ...summer, ...options })).toBe(season));

test('a span within the year, and one that lacks an end', () => {
  expect(['05-31', '06-01', '08-31', '09-01'].map((day) => bennVan(day, '06-01', '08-31'))).toEqual([
    false,
    true,
    true,
    false,
  ]);
  expect(bennVan('06-01', '05-01')).toBe(false);
});

test('each season has its sheet', () => {
  expect([temaFajl('winter'), temaFajl(null), temaFajl('monsoon')]).toEqual([
    'themes/winter.css',
    'themes/medieval.css',
    'themes/medieval.css',
  ]);
});
