import { expect, test } from 'vitest';
import { parseColor } from './color';
import { parseDash, shadeRGB } from './theme3d';

const rgb = (r: number, g: number, b: number, a = 1) => ({ r, g, b, a });

test.each([
  ['#abc', rgb(170, 187, 204)],
  ['#abcd', rgb(170, 187, 204, 221 / 255)],
  [' #0E1726 ', rgb(14, 23, 38)],
  ['#11223300', null],
  ['#12345', null],
  ['#12345g', null],
  ['rgb(1 2.5 3 / 0.5)', rgb(1, 2.5, 3, 0.5)],
  ['rgb(1, 2, 3)', rgb(1, 2, 3)],
  ['RGBA(1,2,3,.25)', rgb(1, 2, 3, 0.25)],
  ['rgba(1, 2, 3, 0)', null],
  ['rgb(1 2 3 / -1)', null],
  ['none', null],
  ['transparent', null],
  ['currentcolor', null],
  ['  ', null],
])('the colour "%s"', (text, color) => {
  expect(parseColor(text)).toEqual(color);
});

const normalise = (name: string) => (name === 'moss' ? '#6d7f3f' : name);

test('unknown colours are normalised', () => {
  expect(parseColor('moss', normalise)).toEqual(rgb(109, 127, 63));
  expect(parseColor('rgb(1 2 3 / 50%)', () => 'rgba(1, 2, 3, 0.5)')).toEqual(rgb(1, 2, 3, 0.5));
  expect(parseColor('no colour', normalise)).toBeNull();
});

test('shades keep the opacity and stay within a byte', () => {
  expect(shadeRGB(rgb(200, 100, 0, 0.5), 1.3)).toEqual(rgb(255, 130, 0, 0.5));
  expect(shadeRGB(rgb(200, 100, 0), 0.7)).toEqual(rgb(140, 70, 0));
});

test.each([
  ['3px, 3px', [3, 3]],
  ['8 3 2 3', [8, 3]],
  ['5, 0', [5, 0]],
  ['0 4', null],
  ['4', null],
  ['none', null],
])('the dashes "%s"', (text, dash) => {
  expect(parseDash(text)).toEqual(dash);
});
