import type { Texture } from 'three';
import { finish, makeCanvas, tintedCanvas, type Pen } from './pen';

const DEFAULT_OUTLINE = 'rgba(0,0,0,.8)';
const DEFAULT_FAMILY = 'system-ui, "Segoe UI", Roboto, sans-serif';

/** A white disc with a dark rim, which takes the colour of its point. */
export function dotTexture(): Texture {
  const pen = makeCanvas(64, 64);
  pen.beginPath();
  pen.arc(32, 32, 26, 0, 2 * Math.PI);
  pen.fillStyle = '#fff';
  pen.fill();
  pen.lineWidth = 8;
  pen.strokeStyle = 'rgba(0,0,0,.55)';
  pen.stroke();
  return finish(pen);
}

const TEXT_HEIGHT = 40;
const TEXT_MARGIN = 12;

const fontOf = (family: string) => `600 26px ${family}`;

let ruler: Pen | undefined;

function textWidth(text: string, family: string): number {
  ruler ??= makeCanvas(1, 1);
  ruler.font = fontOf(family);
  return Math.ceil(ruler.measureText(text).width) + 2 * TEXT_MARGIN;
}

/** The size of a text's picture in page pixels. The texture has twice as many each way. */
export function textSize(text: string, family = DEFAULT_FAMILY): { w: number; h: number } {
  return { w: textWidth(text, family) / 2, h: TEXT_HEIGHT / 2 };
}

export function textTexture(text: string, color: string, outline = DEFAULT_OUTLINE, family = DEFAULT_FAMILY): Texture {
  const width = textWidth(text, family);
  const pen = tintedCanvas(width, TEXT_HEIGHT, outline);
  pen.font = fontOf(family);
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  pen.lineJoin = 'round';
  pen.lineWidth = 8;
  pen.strokeStyle = outline;
  pen.strokeText(text, width / 2, TEXT_HEIGHT / 2);
  pen.fillStyle = color;
  pen.fillText(text, width / 2, TEXT_HEIGHT / 2);
  return finish(pen);
}
