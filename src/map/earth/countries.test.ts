import { expect, test } from 'vitest';
import borders from '../../../public/data/countries.json';
import { fakeServer } from '../../foundation/testing/fakeserver';
import { Countries, type BordersFile } from './countries';

const shipped = new Countries(borders as unknown as BordersFile);

test.each([
  ['Ajka', 17.62, 47.05, 'hu'],
  ['the sea off Istria', 13.95, 45.2, 'hr'],
  ['Budapest', 19.05, 47.5, 'hu'],
  ['Komárom', 18.12, 47.73, 'hu'],
  ['Komárno', 18.13, 47.78, 'sk'],
  ['Vienna', 16.37, 48.21, 'at'],
  ['Sarajevo', 18.41, 43.86, 'ba'],
  ['Belgrade', 20.46, 44.82, 'rs'],
  ['Pristina', 21.17, 42.66, 'xk'],
  ['Geneva', 6.14, 46.2, 'ch'],
  ['Athens', 23.73, 37.98, 'gr'],
  ['Monte Carlo', 7.42, 43.74, 'mc'],
  ['Nice', 7.26, 43.7, 'fr'],
  ['Vaduz', 9.52, 47.14, 'li'],
  ['San Marino', 12.45, 43.94, 'sm'],
  ["Saint Peter's", 12.4534, 41.9022, 'va'],
  ['the Colosseum', 12.4922, 41.8902, 'it'],
  ['Nicosia, north', 33.36, 35.2, 'cy'],
  ['Reykjavík, as far north as the Russian islands', -21.9, 64.14, 'is'],
  ['Chukotka, beyond the 180th meridian', -173, 66.5, 'ru'],
  ['the South Pole', 0, -90, 'aq'],
  ['the Atlantic', -40, 40, null],
])('%s', (_, lon, lat, code) => expect(shipped.codeAt(lon, lat)).toBe(code));

/** A square island with a square enclave, written as whole degrees. */
const square = (x: string, y: string, right: string, left: string) => `${x}${y}${right}AA${right}${left}AA${left}`;
const island = square('A', 'A', 'U', 'T');
const enclave = square('I', 'I', 'E', 'D');
const world = new Countries({
  generated: '',
  source: '',
  precision: 0,
  countries: {
    is: { b: [0, 0, 10, 10], r: [island, enclave] },
    en: { b: [4, 4, 6, 6], r: [enclave] },
    zw: { b: [10, 0, 20, 10], r: [square('U', 'A', 'U', 'T')] },
  },
});

test.each([
  ['inside', 9.99, 5, 'is'],
  ['in the enclave', 5, 5, 'en'],
  ['20 km off the coast', 5, -0.18, 'is'],
  ['40 km off the coast', 5, -0.36, null],
  ['on the corner of two countries', 10, 10, 'is'],
])('%s', (_, lon, lat, code) => expect(world.codeAt(lon, lat)).toBe(code));

test.each([
  ['at a border', 9.99, 5, ['is', 'zw']],
  ['in the enclave', 5, 5, ['is', 'en']],
  ['far from all others', 2, 2, ['is']],
  ['out at sea', 5, -2, []],
])('countries near a point %s', (_, lon, lat, codes) => expect(world.codesNear(lon, lat, 1)).toEqual(codes));

test('boxes are copies and codes may be in capitals', () => {
  world.bboxOf('EN')?.fill(0);
  expect([world.bboxOf('EN'), world.has('EN'), world.has('toString')]).toEqual([[4, 4, 6, 6], true, false]);
});

test('the file is fetched, or the failure names its status', async () => {
  fakeServer(({ url }) => (url === 'borders' ? [200, shipped.data] : [404]));
  expect((await Countries.load('borders')).codeAt(19, 47.5)).toBe('hu');
  await expect(Countries.load('elsewhere')).rejects.toThrow('404');
});
