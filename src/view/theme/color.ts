import type { RgbaColor } from '../types';

const NO_COLOR = new Set(['', 'none', 'transparent', 'currentcolor']);
const CHANNEL = String.raw`(\d*\.?\d+)`;
const RGB = new RegExp(
  String.raw`rgba?\(\s*${CHANNEL}[\s,]+${CHANNEL}[\s,]+${CHANNEL}(?:[\s,/]+(-?\d*\.?\d+))?\s*\)`,
  'i',
);

/** Reads "#…" and "rgb(…)". Any other text is first converted to one of these forms by `normalise`, if possible. */
export function parseColor(text: string, normalise?: (name: string) => string | null): RgbaColor | null {
  const value = text.trim();
  if (NO_COLOR.has(value)) return null;
  if (value.startsWith('#')) return fromHex(value.slice(1));
  const [, r, g, b, a = 1] = RGB.exec(value) ?? [];
  if (r) return visible({ r: Number(r), g: Number(g), b: Number(b), a: Number(a) });
  const known = normalise?.(value);
  return known ? parseColor(known) : null;
}

/** Brightens or darkens a colour and keeps its opacity. */
export function shadeRGB({ r, g, b, a }: RgbaColor, factor: number): RgbaColor {
  const shade = (channel: number) => Math.min(255, channel * factor);
  return { r: shade(r), g: shade(g), b: shade(b), a };
}

export function fade(color: RgbaColor | null, opacity: number): RgbaColor | null {
  return color && visible({ ...color, a: color.a * opacity });
}

/** The colour that results from laying one colour over another. */
export function blend(over: RgbaColor, under: RgbaColor): RgbaColor {
  const mix = (top: number, below: number) => top * over.a + below * (1 - over.a);
  return { r: mix(over.r, under.r), g: mix(over.g, under.g), b: mix(over.b, under.b), a: 1 };
}

function fromHex(digits: string): RgbaColor | null {
  if (!/^([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.test(digits)) return null;
  const pairs = digits.length < 6 ? digits.replace(/./g, '$&$&') : digits;
  const byte = (at: number) => Number.parseInt(pairs.slice(at, at + 2), 16);
  return visible({ r: byte(0), g: byte(2), b: byte(4), a: pairs.length > 6 ? byte(6) / 255 : 1 });
}

function visible(color: RgbaColor): RgbaColor | null {
  return color.a > 0 ? { ...color, a: Math.min(1, color.a) } : null;
}
