import { MathUtils } from 'three';
import { isReadable } from '../../foundation/page/canvas';
import { canvasOf } from '../../stages/flat/pictures';
import { LATAS, type LineView } from './view';

export type Rgb = readonly [number, number, number];

const BALLAST: Rgb = [132, 122, 106];
const STONE: Rgb = [164, 154, 136];
const SLEEPER: Rgb = [92, 62, 40];
const SHADOW: Rgb = [48, 32, 22];
const RAIL: Rgb = [74, 72, 72];
const SHINE: Rgb = [196, 198, 202];
/** The brightness of the land's darker stripes, as a share of the others'. */
const DARK = 0.91;
/** Distances from the eye, in metres, at which colours are computed. Between them, colours are interpolated. */
const DEPTHS = [LATAS, 130, 100, 75, 55, 40, 28, 18, 10, 5, 2.5];

export const kever = ([r, g, b]: Rgb, [r1, g1, b1]: Rgb, k: number): Rgb => [
  MathUtils.lerp(r, r1, k),
  MathUtils.lerp(g, g1, k),
  MathUtils.lerp(b, b1, k),
];

export const rgb = (colour: Rgb, light = 1): string =>
  `rgb(${colour.map((channel) => Math.round(channel * light)).join(' ')})`;

/** The colours of the ground and the tracks, from the horizon down: far away they fade into the haze. */
export type Shades = Readonly<
  Record<'ground' | 'stripe' | 'ballast' | 'stone' | 'shadow' | 'sleeper' | 'rail' | 'shine', CanvasGradient>
>;

/** `ground` and `fog` are already in the light of the hour. */
export function shadesOf(pen: CanvasRenderingContext2D, view: LineView, ground: Rgb, fog: Rgb, light: number): Shades {
  const bottom = view.heightAt(DEPTHS.at(-1) ?? 1);
  /** `most` is the share of haze in the colour at the end of the view. */
  const fading = (colour: Rgb, most: number) => {
    const gradient = pen.createLinearGradient(0, view.hor, 0, view.hor + bottom);
    for (const depth of DEPTHS) {
      const air = most * MathUtils.smoothstep(depth, 0, LATAS);
      gradient.addColorStop(view.heightAt(depth) / bottom, rgb(kever(colour, fog, air)));
    }
    return gradient;
  };
  const lit = (colour: Rgb, least = 0): Rgb => kever([0, 0, 0], colour, Math.max(least, light));
  return {
    ground: fading(ground, 0.9),
    stripe: fading(kever([0, 0, 0], ground, DARK), 0.9),
    ballast: fading(lit(BALLAST), 0.85),
    stone: fading(lit(STONE), 0.85),
    shadow: fading(lit(SHADOW), 0.9),
    sleeper: fading(lit(SLEEPER), 0.9),
    rail: fading(lit(RAIL), 0.8),
    shine: fading(lit(SHINE, 0.5), 0.7),
  };
}

/** The average colour between two shares of the picture's height, or undefined where no canvas can be read. */
export function bandColour(
  picture: CanvasImageSource & { width: number; height: number },
  from: number,
  to: number,
): Rgb | undefined {
  const side = 16;
  const pen = canvasOf(side, side).getContext('2d', { willReadFrequently: true });
  if (!pen || !isReadable(pen)) return undefined;
  const { width, height } = picture;
  pen.drawImage(picture, 0, from * height, width, (to - from) * height, 0, 0, side, side);
  const { data } = pen.getImageData(0, 0, side, side);
  const mean = (channel: number) =>
    data.reduce((sum, value, i) => (i % 4 === channel ? sum + value : sum), 0) / side ** 2;
  return [mean(0), mean(1), mean(2)];
}
