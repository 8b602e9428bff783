import type { Picture } from '../../stages/flat/pictures';

/** How far the band goes on beyond each side of the stage, as a share of its height: swaying wheat shows no gap there. */
export const BEYOND = 0.15;
/** How much of the strip's width its copies are apart: its left end fades into the copy before. */
const APART = 0.92;
const STALK = 6;

const canvasOf = (width: number, height: number): HTMLCanvasElement =>
  Object.assign(document.createElement('canvas'), { width, height });

/** Stands in for wheat whose picture is missing. */
export function plainWheat(): HTMLCanvasElement {
  const canvas = canvasOf(600, 300);
  const pen = canvas.getContext('2d');
  if (!pen) return canvas;
  for (let x = 0; x < canvas.width; x += STALK) {
    const top = 20 + 16 * Math.sin(x * 7.13);
    pen.fillStyle = x % (2 * STALK) ? '#c79a3e' : '#b0832f';
    pen.fillRect(x, top, STALK, canvas.height - top);
  }
  return canvas;
}

/** The strip, repeated over a stage that is `wide` times as wide as the wheat is high. */
export function wheatBand(strip: Picture, wide: number): HTMLCanvasElement {
  const { width, height } = strip;
  const band = canvasOf(Math.ceil((wide + 2 * BEYOND) * height), height);
  const pen = band.getContext('2d');
  for (let x = -0.3 * width; x < band.width; x += APART * width) pen?.drawImage(strip, x, 0);
  return band;
}
