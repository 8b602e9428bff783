import { MathUtils } from 'three';

export type Rgb = readonly [number, number, number];

/** Metres: how far the line is seen, and how long each drawn piece of it is. */
export const LATAS = 170;
export const SZEG = 2;

const DARK_STRIPE = 0.91;
const BALLAST: Rgb = [132, 122, 106];
const SLEEPER: Rgb = [74, 50, 32];
const RAIL: Rgb = [74, 72, 72];
const SHINE: Rgb = [196, 198, 202];

export const kever = ([r, g, b]: Rgb, [r1, g1, b1]: Rgb, k: number): Rgb => [
  MathUtils.lerp(r, r1, k),
  MathUtils.lerp(g, g1, k),
  MathUtils.lerp(b, b1, k),
];

export const rgb = (colour: Rgb, light = 1): string =>
  `rgb(${colour.map((channel) => Math.round(channel * light)).join(' ')})`;

/** The colours of the near land for each piece of the line, the nearest first: far away all fades into the air. */
export interface Shades {
  ground: readonly [string, string][];
  ballast: string[];
  sleeper: string[];
  rail: string[];
  shine: string[];
}

/** `ground` and `fog` are already in the light of the hour. */
export function shadesOf(ground: Rgb, fog: Rgb, light: number): Shades {
  const pieces = Array.from({ length: LATAS / SZEG + 2 }, (_, i) => MathUtils.smoothstep(i * SZEG, 0, LATAS));
  const lit = (colour: Rgb, least = 0): Rgb => kever([0, 0, 0], colour, Math.max(least, light));
  const fade = (colour: Rgb, most: number) => pieces.map((far) => rgb(kever(colour, fog, most * far)));
  const dark = fade(kever([0, 0, 0], ground, DARK_STRIPE), 0.9);
  return {
    ground: fade(ground, 0.9).map((colour, i) => [colour, dark[i] ?? colour]),
    ballast: fade(lit(BALLAST), 0.85),
    sleeper: fade(lit(SLEEPER), 0.9),
    rail: fade(lit(RAIL), 0.8),
    shine: fade(lit(SHINE, 0.5), 0.7),
  };
}

/** The average colour of a band of the picture, between two shares of its height. */
export function bandColour(
  picture: CanvasImageSource & { width: number; height: number },
  from: number,
  to: number,
): Rgb | undefined {
  const side = 16;
  const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side });
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  if (!pen) return undefined;
  const { width, height } = picture;
  pen.drawImage(picture, 0, from * height, width, (to - from) * height, 0, 0, side, side);
  const { data } = pen.getImageData(0, 0, side, side);
  const mean = (channel: number) =>
    data.reduce((sum, value, i) => (i % 4 === channel ? sum + value : sum), 0) / side ** 2;
  return [mean(0), mean(1), mean(2)];
}
