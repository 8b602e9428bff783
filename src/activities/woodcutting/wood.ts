import { MathUtils } from 'three';
import type { Daypart } from '../../foundation/config/types';
import { canvasOf, type Picture } from '../../stages/flat/pictures';

/** Wood that was just cut, in the light of the hour: at the bark, deep in the notch, and its shaded upper side. */
export const FRESH: Record<Daypart, { FA: string; FA_MELY: string; FA_ARNY: string }> = {
  day: { FA: '#a87c4c', FA_MELY: '#5a3a1c', FA_ARNY: '#3a2412' },
  dusk: { FA: '#7c5a44', FA_MELY: '#40291c', FA_ARNY: '#2c1c14' },
  night: { FA: '#54463a', FA_MELY: '#2a2018', FA_ARNY: '#1c1612' },
};

/** Pixels with a lower alpha are no part of the trunk. */
const SOLID = 140;
/** How much of the trunk a full notch takes. */
const FULL = 0.62;
/** Radians by which the tree leans when the crack is wide open. */
const OPEN = 0.3;

/** Where the trunk begins and ends in a row of its picture, in the picture's pixels. */
export interface Edges {
  left: number;
  right: number;
}

export function edgesAt(trunk: Picture, row: number): Edges {
  const { width } = trunk;
  // Read from a canvas of its own: one that is read back becomes slow to draw.
  const pen = canvasOf(width, 1).getContext('2d', { willReadFrequently: true });
  if (!pen) return { left: 0, right: width };
  pen.drawImage(trunk, 0, -Math.round(row));
  const { data } = pen.getImageData(0, 0, width, 1);
  const solid = Array.from({ length: width }, (_, x) => (data[4 * x + 3] ?? 0) > SOLID);
  return { left: Math.max(0, solid.indexOf(true)), right: solid.lastIndexOf(true) + 1 };
}

/** The depth of a notch in pixels; `melyseg` is its share of a full one. */
export const notchDepth = ({ left, right }: Edges, melyseg: number): number => melyseg * FULL * (right - left);

/** A copy of the trunk with a notch of this depth in its right edge at this row. */
export function notched(trunk: Picture, row: number, right: number, depth: number, daypart: Daypart): Picture {
  const picture = canvasOf(trunk.width, trunk.height);
  const pen = picture.getContext('2d');
  pen?.drawImage(trunk, 0, 0);
  if (pen && depth > 0) drawNotch(pen, right, row, depth, daypart);
  return picture;
}

function drawNotch(pen: CanvasRenderingContext2D, right: number, row: number, depth: number, daypart: Daypart): void {
  const { FA, FA_MELY, FA_ARNY } = FRESH[daypart];
  const lower = pen.createLinearGradient(right, 0, right - depth, 0);
  lower.addColorStop(0, FA);
  lower.addColorStop(1, FA_MELY);
  // Paints only on the trunk.
  pen.globalCompositeOperation = 'source-atop';
  pen.strokeStyle = 'rgb(30 18 8 / 90%)';
  pen.lineWidth = 4;
  pen.lineJoin = 'round';
  for (const [side, rise] of [
    [FA_ARNY, -0.6],
    [lower, 0.32],
  ] as const) {
    pen.beginPath();
    // The open side of the notch lies beyond the bark, so that no line closes it.
    pen.moveTo(right - depth, row);
    pen.lineTo(right + depth, row + 2 * rise * depth);
    pen.lineTo(right + depth, row);
    pen.closePath();
    pen.fillStyle = side;
    pen.fill();
    pen.stroke();
  }
}

/** Draws the fresh wood where the tree broke. The farther the tree leans, the more of this wood is visible. */
export function sawnFace(
  pen: CanvasRenderingContext2D,
  left: number,
  right: number,
  y: number,
  fallen: number,
  daypart: Daypart,
): void {
  const { FA, FA_MELY } = FRESH[daypart];
  const half = (right - left) / 2;
  const flat = 0.24 * MathUtils.clamp(fallen / OPEN, 0, 1);
  pen.fillStyle = FA;
  pen.strokeStyle = FA_MELY;
  for (const ring of [1, 0.68, 0.36]) {
    pen.lineWidth = ring === 1 ? 1.8 : 0.9;
    pen.beginPath();
    pen.ellipse(left + half, y, ring * half, flat * ring * half, 0, 0, 2 * Math.PI);
    if (ring === 1) pen.fill();
    pen.stroke();
  }
}
