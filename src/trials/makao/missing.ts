import { bringCode } from '../../foundation/code';
import { element } from '../../foundation/page/element';
import type { Card } from './kartya';

/** A face whose file can't be had: files are kept when they are first used, and the game may begin without a network. */
export async function paintedFace(lap: Card): Promise<HTMLCanvasElement> {
  const { paintCard, PICTURE } = await bringCode(() => import('./paint'));
  const { width, height } = PICTURE;
  const canvas = element('canvas', { attributes: { width, height } });
  const pen = canvas.getContext('2d');
  if (pen) paintCard(pen, width, height, lap);
  return canvas;
}
