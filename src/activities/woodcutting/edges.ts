import type { Picture } from '../../stages/flat/pictures';

/** Fainter paint is no part of the trunk. */
const SOLID = 140;

/** Where the painted trunk begins and ends in a row of its picture; nothing where it can't be read. */
export function edgesAt(picture: Picture, row: number): [left: number, right: number] | undefined {
  const canvas = document.createElement('canvas');
  const { width } = Object.assign(canvas, { width: picture.width, height: 1 });
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  if (!pen) return undefined;
  pen.drawImage(picture, 0, -Math.min(picture.height - 1, Math.max(0, Math.round(row))));
  const { data } = pen.getImageData(0, 0, width, 1);
  const solid = Array.from({ length: width }, (_, x) => (data[4 * x + 3] ?? 0) > SOLID);
  const left = solid.indexOf(true);
  return left < 0 ? undefined : [left, solid.lastIndexOf(true) + 1];
}
