import { bringCode } from '../../foundation/code';
import { element } from '../../foundation/page/element';
import type { Card } from './kartya';

/** A face whose file can't be had: files are kept when they are first used, and the game may begin without a network. */
export async function paintedFace(lap: Card): Promise<HTMLCanvasElement> {
  const { paintCard, PICTURE } = await bringCode(() => import('./paint'));
  const { width, height } = PICTURE;
  const canvas = element('canvas', { attributes: { width, height } });
  // Drawn in main memory: it outlasts a loss of the graphics.
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  if (pen) paintCard(pen, width, height, lap);
  return canvas;
}
