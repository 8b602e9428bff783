import { expect, test } from 'vitest';
import borders from '../../../public/data/countries.json';
import type { BordersFile } from './countries';
import { bennVan, evszak, temaFajl, type SeasonOptions } from './evszak';

test.each([
  [2025, 11, 30, null],
  [2025, 12, 1, 'winter'],
  [2026, 1, 15, 'winter'],
  [2026, 2, 28, 'winter'],
  [2026, 3, 1, null],
  [2028, 2, 29, 'winter'],
])('season on %i-%i-%i', (year, month, day, season) =>
  expect(evszak({ date: new Date(year, month - 1, day) })).toBe(season),
);

test.each([
  [5, 31, null],
  [6, 1, 'winter'],
  [8, 31, 'winter'],
  [9, 1, null],
  [12, 24, null],
])('2026-%i-%i in New Zealand', (month, day, season) =>
  expect(evszak({ country: 'nz', date: new Date(2026, month - 1, day) })).toBe(season),
);

test('the middle of a country decides when it has winter, if at all', () => {
  const { countries } = borders as unknown as BordersFile;
  for (const [country, { b }] of Object.entries(countries)) {
    // The box of France reaches to Guiana and Réunion.
    const middle = country === 'fr' ? 46 : (b[1] + b[3]) / 2;
    const winters = [0, 6].map((month) => evszak({ country, date: new Date(2026, month, 1) }) === 'winter');
    expect(winters, country).toEqual([middle > 24.5, middle < -24.5]);
  }
});

const summer = { date: new Date(2026, 6, 1) };

test.each<[string, SeasonOptions, string | null]>([
  ['"none" beats the server', { forced: 'none', override: 'on' }, null],
  ['"winter" beats the server', { forced: 'winter', override: 'off' }, 'winter'],
  ['an unknown season is ignored', { forced: 'constructor', override: 'on' }, 'winter'],
  ['the server ends a winter', { date: new Date(2026, 0, 1), override: 'off' }, null],
  ['the server brings a winter to the tropics', { country: 'th', override: 'on' }, 'winter'],
  ['without seasons there is none', { override: 'on', seasons: {} }, null],
])('%s', (_, options, season) => expect(evszak({ ...summer, ...options })).toBe(season));

test('dates within a span, and a span without an end', () => {
  expect(['05-31', '06-01', '08-31', '09-01'].map((day) => bennVan(day, '06-01', '08-31'))).toEqual([
    false,
    true,
    true,
    false,
  ]);
  expect(bennVan('06-01', '05-01')).toBe(false);
});

test('each season has its theme', () => {
  expect([temaFajl('winter'), temaFajl(null), temaFajl('monsoon')]).toEqual([
    'themes/winter.css',
    'themes/medieval.css',
    'themes/medieval.css',
  ]);
});
