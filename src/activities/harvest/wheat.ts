import { canvasOf, type Picture } from '../../stages/flat/pictures';

/** How far the band reaches beyond each side of the stage, as a share of its height: no gap shows when it sways. */
export const BEYOND = 0.15;
/** The distance between copies of the strip, as a share of its width: their left ends fade into the copies before. */
const APART = 0.92;
/** The outline of the last stalks, from the foot up: how far it leans out, and how high, as shares of the height. */
const OUTLINE = [
  [0.012, 0],
  [0.02, 0.2],
  [0.012, 0.42],
  [0.045, 0.47],
  [0.07, 0.56],
  [0.06, 0.66],
  [0.03, 0.72],
  [0.055, 0.78],
  [0.06, 0.86],
  [0.03, 0.95],
  [0.01, 1],
] as const;
const WIDEST = 0.08;

/** The strip, repeated over a stage that is `wide` times as wide as the wheat is high. */
export function wheatBand(strip: Picture, wide: number): HTMLCanvasElement {
  const { width, height } = strip;
  const band = canvasOf(Math.ceil((wide + 2 * BEYOND) * height), height);
  const pen = band.getContext('2d');
  for (let x = -0.3 * width; x < band.width; x += APART * width) pen?.drawImage(strip, x, 0);
  return band;
}

/** The part of the band just left of `at`, in its pixels, cut along an outline of stalks and ears. */
export function lastStalks(band: Picture, at: number): HTMLCanvasElement {
  const { height } = band;
  const width = Math.round(WIDEST * height);
  const canvas = canvasOf(width, height);
  const pen = canvas.getContext('2d');
  if (!pen) return canvas;
  const outline = new Path2D();
  for (const [out, up] of OUTLINE) outline.lineTo(width - out * height, (1 - up) * height);
  const inside = new Path2D(outline);
  inside.lineTo(width, 0);
  inside.lineTo(width, height);
  pen.clip(inside);
  pen.drawImage(band, at - width, 0, width, height, 0, 0, width, height);
  pen.globalCompositeOperation = 'source-atop';
  pen.strokeStyle = '#3a2614';
  pen.lineWidth = 0.014 * height;
  pen.stroke(outline);
  return canvas;
}
