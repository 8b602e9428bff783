import type { Color } from 'three';
import type { Daypart } from '../../foundation/config/types';
import { glow } from '../../stages/scenery/brush';
import { atHour } from '../../stages/scenery/paint';
import { CATEGORIES } from '../../stages/scenery/sceneries';
import { SCENES } from '../../stages/scenery/scenes';
import { makeCanvas, type Pen } from '../../view/scene/pen';

const PIXELS = 512;
/** The height of the horizon, as a share of the picture's. */
const HORIZON = 0.5;

/** Fades out parts of the picture: `stops` has the opacity at each share of the way across. */
function fadeOut(pen: Pen, way: readonly [x: number, y: number], stops: Record<number, number>): void {
  const mask = pen.createLinearGradient(0, 0, ...way);
  for (const [at, alpha] of Object.entries(stops)) mask.addColorStop(Number(at), `rgb(0 0 0 / ${alpha})`);
  pen.globalCompositeOperation = 'destination-in';
  pen.fillStyle = mask;
  pen.fillRect(0, 0, 1, 1);
}

/** The view at the end of a street: towers and roofs that rise from the haze, and fade out on the other sides. */
export function paintSkyline(variant: number, daypart: Daypart, haze: Color): Pen {
  const def = CATEGORIES.chase[variant] ?? CATEGORIES.chase[0];
  const pen = makeCanvas(PIXELS, PIXELS);
  pen.scale(PIXELS, PIXELS);
  if (!def) return pen;
  const look = { ...atHour(def, daypart), horizon: HORIZON };
  for (const layer of [glow(), ...SCENES[def.scene]]) layer(pen, look);
  const foot = pen.createLinearGradient(0, HORIZON - 0.1, 0, HORIZON);
  foot.addColorStop(0, `#${haze.getHexString()}00`);
  foot.addColorStop(1, `#${haze.getHexString()}`);
  pen.fillStyle = foot;
  pen.fillRect(0, 0, 1, 1);
  fadeOut(pen, [0, 1], { 0: 0, 0.16: 1, 0.5: 1, 0.51: 0 });
  fadeOut(pen, [1, 0], { 0: 0, 0.16: 1, 0.84: 1, 1: 0 });
  return pen;
}
