import type { Daypart } from '../../foundation/config/types';
import { makeCanvas, type Pen } from '../../view/scene/pen';
import { fade, fill, glow, type Palette } from './brush';
import { FIRST_LIGHT } from './pictures';
import type { SceneryDef } from './sceneries';
import { SCENES } from './scenes';

const SIZE = 512;
const FLOOR_SIZE = 256;

/** The colours of an outdoor scenery at a part of the day other than its own. */
const HOURS: Record<Daypart, Partial<Palette>> = {
  day: { top: '#5f9aa8', bottom: '#7f8a55', glow: '#fbe9c0', shape: '#37402c' },
  dusk: { top: '#5a4a66', bottom: '#4f3a30', glow: '#ffb07a', shape: '#21171c' },
  night: { top: '#0d1830', bottom: '#18202c', glow: '#a8c6ff', shape: '#060a12' },
};

/** The colours of the sky over a street. Its own are those of night. `bottom` colours the haze at the far end. */
const STREET_HOURS: Record<Daypart, Partial<Palette>> = {
  day: { top: '#b0deea', bottom: '#cfd3b8', glow: '#fff3cf', shape: '#8fa097' },
  dusk: { top: '#7e5f78', bottom: '#c98a63', glow: '#ffc98a', shape: '#5c3f4a' },
  night: {},
};

export function atHour(def: SceneryDef, daypart: Daypart): SceneryDef {
  if (def.street) return { ...def, ...STREET_HOURS[daypart] };
  const own = FIRST_LIGHT[def.scene];
  return own && own !== daypart ? { ...def, ...HOURS[daypart] } : def;
}

function makeSurface(size: number): Pen {
  const pen = makeCanvas(size, size);
  pen.scale(size, size);
  return pen;
}

function sky(pen: Pen, { top, bottom, horizon, street }: SceneryDef): void {
  const heaven = pen.createLinearGradient(0, 0, 0, 1);
  heaven.addColorStop(street ? 0 : 0.55, top);
  heaven.addColorStop(street ? horizon : 1, bottom);
  fill(pen, heaven);
}

/** Darkens the corners, so that the eye stays in the middle. */
function vignette(pen: Pen): void {
  const shadow = pen.createRadialGradient(0.5, 0.55, 0.18, 0.5, 0.55, 0.78);
  fill(pen, fade(shadow, '#000000', [0, 0], [0.65, 0.28], [1, 0.72]));
}

/** Draws a backdrop: what stands behind a figure until the painted picture is there. */
export function paint(def: SceneryDef): Pen {
  const pen = makeSurface(SIZE);
  sky(pen, def);
  if (!def.street) for (const layer of [glow(), ...SCENES[def.scene]]) layer(pen, def);
  vignette(pen);
  return pen;
}

/** The soft ground under a figure, with the figure's shadow. */
export function paintFloor(colour: string): Pen {
  const pen = makeSurface(FLOOR_SIZE);
  fill(pen, fade(pen.createRadialGradient(0.5, 0.5, 0, 0.5, 0.5, 0.5), colour, [0, 0.45], [0.35, 0.28], [1, 0]));
  fill(pen, fade(pen.createRadialGradient(0.5, 0.5, 0, 0.5, 0.5, 0.26), '#000000', [0, 0.55], [1, 0]));
  return pen;
}
