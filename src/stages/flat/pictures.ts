import type { Daypart } from '../../foundation/config/types';

export type Picture = HTMLImageElement | HTMLCanvasElement;

/** The tint of dusk and of night, for pictures that were painted by day. */
const FENY: Partial<Record<Daypart, { colour: string; strength: number }>> = {
  dusk: { colour: '#3c2a52', strength: 0.3 },
  night: { colour: '#0c1834', strength: 0.52 },
};

/** An empty picture of this size. */
export const canvasOf = (width: number, height: number): HTMLCanvasElement =>
  Object.assign(document.createElement('canvas'), { width, height });

/** Loads a picture until it is ready to be drawn; undefined if that fails. */
export async function kepBe(address: string): Promise<HTMLImageElement | undefined> {
  const image = new Image();
  image.src = address;
  try {
    await image.decode();
    return image;
  } catch {
    return undefined;
  }
}

/** Tints a picture for the part of the day, once instead of in each frame. */
export function szinez(picture: Picture, daypart: Daypart): Picture {
  const light = FENY[daypart];
  const { width, height } = picture;
  const pen = light && canvasOf(width, height).getContext('2d');
  if (!pen) return picture;
  pen.drawImage(picture, 0, 0);
  pen.globalCompositeOperation = 'source-atop';
  pen.globalAlpha = light.strength;
  pen.fillStyle = light.colour;
  pen.fillRect(0, 0, width, height);
  return pen.canvas;
}
