import type { Pen } from '../../view/scene/pen';

export interface Palette {
  /** The colour of the sky. */
  top: string;
  /** The colour of the ground. */
  bottom: string;
  /** The colour of the light on the horizon, behind the figure. */
  glow: string;
  /** The colour of every silhouette. */
  shape: string;
  /** The colour of the ground right under the figure. */
  floor: string;
}

export interface Look extends Palette {
  /** The height of the horizon, from 0 at the top to 1 at the bottom. */
  horizon: number;
}

/** Paints one thing on a surface that is 1 wide and 1 high, with the origin in its upper left corner. */
export type Layer = (pen: Pen, look: Look) => void;

type Colour = 'glow' | 'shape' | `#${string}`;
type Stop = readonly [at: number, opacity: number];

const colourOf = (look: Look, colour: Colour): string =>
  colour === 'glow' || colour === 'shape' ? look[colour] : colour;

/** One colour, fading along a gradient. */
export function fade(gradient: CanvasGradient, colour: string, ...stops: Stop[]): CanvasGradient {
  for (const [at, opacity] of stops) {
    const alpha = Math.round(opacity * 255);
    gradient.addColorStop(at, colour + alpha.toString(16).padStart(2, '0'));
  }
  return gradient;
}

export function fill(pen: Pen, style: CanvasGradient, x = 0, y = 0, width = 1, height = 1): void {
  pen.fillStyle = style;
  pen.fillRect(x, y, width, height);
}

/** The rows of a pattern, each made from its index. */
export const times = <Row>(count: number, row: (i: number) => Row): Row[] =>
  Array.from({ length: count }, (_, i) => row(i));

/** Light on the horizon. */
export const glow =
  (radius = 0.62, opacity = 0.5): Layer =>
  (pen, look) => {
    const light = pen.createRadialGradient(0.5, look.horizon, 0, 0.5, look.horizon, radius);
    fill(pen, fade(light, look.glow, [0, opacity], [0.45, opacity * 0.28], [1, 0]));
  };

/** Trunks, columns and walls: upright from the lower edge, fading upwards. */
export const pillars =
  (...rows: (readonly [x: number, width: number, top: number, opacity: number])[]): Layer =>
  (pen, { shape }) => {
    for (const [x, width, top, opacity] of rows) {
      const rise = pen.createLinearGradient(0, 1, 0, top);
      fill(pen, fade(rise, shape, [0, opacity], [0.7, opacity * 0.75], [1, 0]), x - width / 2, top, width, 1 - top);
    }
  };

/** Cloth and ceilings: hanging from the upper edge, fading downwards. */
export const drapes =
  (colour: Colour, ...rows: (readonly [x: number, width: number, length: number, opacity: number])[]): Layer =>
  (pen, look) => {
    for (const [x, width, length, opacity] of rows) {
      const fall = pen.createLinearGradient(0, 0, 0, length);
      fill(pen, fade(fall, colourOf(look, colour), [0, opacity], [1, 0]), x - width / 2, 0, width, length);
    }
  };

/** Bushes, mist, lanterns, flames, the moon: soft all around. */
export const blobs =
  (colour: Colour, ...rows: (readonly [x: number, y: number, rx: number, ry: number, opacity: number])[]): Layer =>
  (pen, look) => {
    for (const [x, y, rx, ry, opacity] of rows) {
      pen.save();
      pen.translate(x, y);
      pen.scale(rx, ry);
      const spot = pen.createRadialGradient(0, 0, 0, 0, 0, 1);
      fill(pen, fade(spot, colourOf(look, colour), [0, opacity], [0.6, opacity * 0.7], [1, 0]), -1, -1, 2, 2);
      pen.restore();
    }
  };

/** A band of haze across the picture, which divides the ground and gives depth. */
export const haze =
  (colour: Colour, y: number, thick: number, opacity: number): Layer =>
  (pen, look) => {
    const band = pen.createLinearGradient(0, y - thick, 0, y + thick);
    fill(pen, fade(band, colourOf(look, colour), [0, 0], [0.5, opacity], [1, 0]), 0, y - thick, 1, 2 * thick);
  };

/** Hard outlines, written as SVG paths. */
export const cut =
  (colour: Colour, opacity: number, ...paths: string[]): Layer =>
  (pen, look) => {
    pen.globalAlpha = opacity;
    pen.fillStyle = colourOf(look, colour);
    // oxlint-disable-next-line unicorn/no-array-fill-with-reference-type -- no array, but a pen
    pen.fill(new Path2D(paths.join('')));
    pen.globalAlpha = 1;
  };

/** Ropes, spears and branches, written as SVG paths. */
export const strokes =
  (width: number, opacity: number, ...paths: string[]): Layer =>
  (pen, look) => {
    pen.globalAlpha = opacity;
    pen.strokeStyle = look.shape;
    pen.lineWidth = width;
    pen.stroke(new Path2D(paths.join('')));
    pen.globalAlpha = 1;
  };

export const box = (x: number, y: number, width: number, height: number): string =>
  `M${x} ${y}h${width}v${height}h${-width}z`;

/** Paints the layers on the left and, mirrored, on the right. */
export const sides =
  (...layers: Layer[]): Layer =>
  (pen, look) => {
    for (const layer of layers) layer(pen, look);
    pen.save();
    pen.translate(1, 0);
    pen.scale(-1, 1);
    for (const layer of layers) layer(pen, look);
    pen.restore();
  };
