import { afterEach, beforeEach, expect, test } from 'vitest';
import { element } from '../../foundation/page/element';
import type { RgbaColor } from '../types';
import { Theme } from './theme3d';

let sheet: HTMLStyleElement;

beforeEach(() => {
  sheet = element('style');
  sheet.textContent = `
    :root { --map-bg: navy; --ground-color: #ffffff; --road-min-px: 1.7px; --label-color: #112233; --odd: nonsense }
    :root[data-daytime='night'] { --road-min-px: 2 }
    .mf { stroke: none; fill: none }
    .mf-nature { fill: rgb(200 100 50 / 50%); fill-opacity: 0.5; opacity: 0.6 }
    .mf-roads { stroke: crimson; stroke-width: 0; stroke-dasharray: 3px 3px; --casing: #000; --casing-w: 0.4; --y: 2 }
    :root[data-daytime='night'] .mf-roads { stroke: blue }
    .mf-other--aeroway-x-y { fill: red }`;
  document.head.append(sheet);
});

afterEach(() => {
  sheet.remove();
  delete document.documentElement.dataset.daytime;
});

const bytes = (color: { getHexString(): string }) => color.getHexString();
const opaque = (r: number, g: number, b: number): RgbaColor => ({ r, g, b, a: 1 });

test('reads the variables of the page root', () => {
  const theme = new Theme();
  expect(theme.bg).toEqual(opaque(0, 0, 128));
  expect(bytes(theme.groundColor())).toBe('ffffff');
  expect(theme.varNum('--road-min-px', 9)).toBe(1.7);
  expect(theme.varNum('--odd', 9)).toBe(9);
  expect(theme.varRaw('--missing', 'else')).toBe('else');
  expect(bytes(theme.varColor('--odd', '#0b1220'))).toBe('0b1220');
  sheet.textContent = '';
  theme.reload();
  expect(theme.ground).toEqual(opaque(14, 23, 38));
});

test('reads the style of a layer', () => {
  const theme = new Theme();
  expect(theme.styleFor('nature', 'forest').fill?.a).toBeCloseTo(0.15);
  expect(theme.styleFor('other', 'aeroway-x:y').fill).toEqual(opaque(255, 0, 0));
  expect(theme.styleFor('roads', 'path')).toEqual({
    fill: null,
    stroke: opaque(220, 20, 60),
    strokeWidth: 0.1,
    dash: [3, 3],
    casing: opaque(0, 0, 0),
    casingW: 0.4,
    tieGap: null,
    tieLen: null,
    tieW: null,
    tieColor: null,
    labelColor: opaque(17, 34, 51),
    height: null,
    width: null,
    y: 2,
  });
});

test('lays translucent colours over the ground in sRGB', () => {
  const theme = new Theme();
  expect(bytes(theme.bake({ ...opaque(0, 100, 255), a: 0.6 }))).toBe('66a2ff');
  expect(bytes(theme.bake(opaque(1, 2, 3)))).toBe('010203');
});

test('keeps its values until reload()', () => {
  const theme = new Theme();
  const day = theme.styleFor('roads', 'path');
  expect(theme.varNum('--road-min-px', 0)).toBe(1.7);
  document.documentElement.dataset.daytime = 'night';
  expect(theme.styleFor('roads', 'path')).toBe(day);
  expect(theme.varNum('--road-min-px', 0)).toBe(1.7);
  theme.reload();
  expect(theme.styleFor('roads', 'path').stroke).toEqual(opaque(0, 0, 255));
  expect(theme.varNum('--road-min-px', 0)).toBe(2);
});
