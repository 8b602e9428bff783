import type { Daypart } from '../../foundation/config/types';
import { canvasOf, type Picture, szinez } from './pictures';

type Pen = CanvasRenderingContext2D;

/** An area of one colour. Its outline is an SVG path, which gets an ink line unless the area is `bare`. */
export type Piece = readonly [colour: string, outline: string, bare?: 'bare'];

const INK = '#2d2013';
/** Pixels of the canvas for each unit of a drawing. */
const FINE = 3;
const LAND_FINE = 2;

function surface(width: number, height: number, fine: number): Pen {
  const pen = canvasOf(width * fine, height * fine).getContext('2d');
  if (!pen) throw new Error('This page cannot draw.');
  pen.scale(fine, fine);
  pen.lineJoin = 'round';
  return pen;
}

/** Fills an outline, which is an SVG path, with one colour. */
export function fillPath(pen: Pen, colour: string, outline: string): void {
  pen.fillStyle = colour;
  // oxlint-disable-next-line unicorn/no-array-fill-with-reference-type -- no array, but a pen
  pen.fill(new Path2D(outline));
}

/** Draws a thing whose picture is missing. The light comes from the left; a `flat` thing has no shading. */
export function inked(
  width: number,
  height: number,
  pieces: readonly Piece[],
  { line = 1.4, flat = false } = {},
): HTMLCanvasElement {
  const pen = surface(width, height, FINE);
  pen.strokeStyle = INK;
  pen.lineWidth = line;
  for (const [colour, outline, bare] of pieces) {
    fillPath(pen, colour, outline);
    if (!bare) pen.stroke(new Path2D(outline));
  }
  if (flat) return pen.canvas;
  const light = pen.createLinearGradient(0, 0, width, 0);
  light.addColorStop(0.15, 'rgb(255 236 190 / 20%)');
  light.addColorStop(0.45, 'rgb(255 236 190 / 0)');
  light.addColorStop(0.55, 'rgb(35 24 50 / 0)');
  light.addColorStop(0.9, 'rgb(35 24 50 / 34%)');
  pen.globalCompositeOperation = 'source-atop';
  pen.fillStyle = light;
  pen.fillRect(0, 0, width, height);
  return pen.canvas;
}

/** Trees, bushes and rocks for several landscapes. Each stands on the lower edge of its drawing. */
export const PLANTS = {
  fenyofa: () =>
    inked(100, 150, [
      ['#6a442a', 'M45 132h10l2 17H43z'],
      ['#3f6a41', 'M50 66L97 132l-13 -1l-7 7l-14 -6l-13 6l-13 -6l-14 6l-7 -7l-13 1z'],
      ['#4a7746', 'M50 32L86 96l-11 -2l-8 7l-17 -6l-17 6l-8 -7l-11 2z'],
      ['#56844b', 'M50 2L74 58l-9 -2l-7 6l-8 -5l-8 5l-7 -6l-9 2z'],
    ]),
  lombosfa: () =>
    inked(110, 130, [
      ['#6a442a', 'M48 129L51 84L34 66l5 -5L54 72L60 58l6 3L62 74L78 62l5 5L62 86L66 129z'],
      [
        '#6f8a3f',
        'M16 74a17 17 0 0 1 0 -32a21 21 0 0 1 28 -30a23 21 0 0 1 40 6a20 20 0 0 1 14 34a15 15 0 0 1 -18 24a19 14 0 0 1 -34 3a18 14 0 0 1 -30 -5z',
      ],
      [
        '#86a04a',
        'M26 48a13 12 0 0 1 8 -20a15 13 0 0 1 26 -6a13 12 0 0 1 10 20a16 12 0 0 1 -24 6a12 10 0 0 1 -20 0z',
        'bare',
      ],
    ]),
  bokor: () =>
    inked(90, 60, [
      ['#6a8540', 'M6 59a14 14 0 0 1 3 -25a16 16 0 0 1 20 -18a20 17 0 0 1 34 -1a17 17 0 0 1 20 18a14 14 0 0 1 2 26z'],
      [
        '#83a04c',
        'M20 44a10 10 0 0 1 8 -16a13 11 0 0 1 22 -3a11 10 0 0 1 4 15a14 9 0 0 1 -18 4a10 8 0 0 1 -16 0z',
        'bare',
      ],
    ]),
  szikla: () =>
    inked(90, 72, [
      ['#8a8780', 'M3 71L12 34L36 6L62 3L82 28L88 71z'],
      ['#a8a498', 'M12 34L36 6L48 30L28 50z'],
      ['#99958b', 'M36 6L62 3L66 27L48 30z'],
    ]),
};

/** Draws a thing that stands on the ground at `x`, `y`, scaled to the height `high`. */
export function plant(pen: Pen, thing: Picture, x: number, y: number, high: number): void {
  const wide = (high * thing.width) / thing.height;
  pen.drawImage(thing, x - wide / 2, y - high, wide, high);
}

/** The sky's colours, at the top and at the horizon. */
const SKY: Record<Daypart, readonly [string, string]> = {
  day: ['#5b9fac', '#f3e8c8'],
  dusk: ['#4d4468', '#f0a878'],
  night: ['#101c38', '#4c7382'],
};
const CLOUD = 'a11 11 0 0 1 4 -20a18 16 0 0 1 30 -8a20 17 0 0 1 34 4a13 13 0 0 1 10 24z';

/** Draws a landscape whose picture is missing: `paint` adds everything below the sky, as it looks by day. */
export function drawnLand(
  [width, height]: readonly [number, number],
  horizon: number,
  daypart: Daypart,
  paint: (pen: Pen) => void,
): HTMLCanvasElement {
  const pen = surface(width, height, LAND_FINE);
  const [top, low] = SKY[daypart];
  // Mirrored below the horizon, as water reflects the sky.
  const sky = pen.createLinearGradient(0, 0, 0, height);
  sky.addColorStop(0, top);
  sky.addColorStop(horizon / height, low);
  sky.addColorStop(1, top);
  pen.fillStyle = sky;
  pen.fillRect(0, 0, width, height);
  const cloud = daypart === 'night' ? 'rgb(140 175 190 / 40%)' : 'rgb(250 240 216 / 75%)';
  for (const [x, y, size] of [
    [0.22, 0.42, 0.0022],
    [0.58, 0.22, 0.0018],
  ] as const) {
    pen.save();
    pen.translate(x * width, y * horizon);
    pen.scale(size * height, 0.7 * size * height);
    fillPath(pen, cloud, `M0 0${CLOUD}`);
    pen.restore();
  }
  const ground = surface(width, height, LAND_FINE);
  ground.save();
  paint(ground);
  ground.restore();
  if (daypart === 'dusk') {
    ground.globalCompositeOperation = 'source-atop';
    ground.fillStyle = 'rgb(214 104 40 / 34%)';
    ground.fillRect(0, 0, width, height);
  }
  pen.drawImage(szinez(ground.canvas, daypart), 0, 0, width, height);
  return pen.canvas;
}

/** Open ground from the horizon to the lower edge; far away it lies in haze. */
export function drawGround(pen: Pen, horizon: number, far: string, near: string): void {
  const { width, height } = pen.canvas;
  const depth = 0.3 * (height / LAND_FINE - horizon);
  const ground = pen.createLinearGradient(0, horizon, 0, horizon + depth);
  ground.addColorStop(0, far);
  ground.addColorStop(1, near);
  pen.fillStyle = ground;
  pen.fillRect(0, horizon, width, height);
}
