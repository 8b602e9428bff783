import { Color } from 'three';
import type { Daypart } from '../../foundation/config/types';
import { randomIn, rng } from '../../foundation/rng';
import { makeCanvas, type Pen } from '../../view/scene/pen';
import type { SideKind, StreetPlan } from './streets';

/** Metres after which a street repeats, with all that stands on it. */
export const PERIOD = 24;
/** Metres. */
export const FACADE_HEIGHT = 12;
export const RAILING_HEIGHT = 1.1;
export const ROAD_TILE = 3;
const PIXELS_PER_METRE = 64;
const GROUND_FLOOR = 2.9;

/** By the hour, the tint of all colours and the share of windows that are lit. */
export const LIGHT: Record<Daypart, { tint: string; lit: number }> = {
  day: { tint: '#ffffff', lit: 0 },
  dusk: { tint: '#cf9d8d', lit: 0.3 },
  night: { tint: '#56638a', lit: 0.42 },
};

const INK = '#2d2013';
const TIMBER = '#5a3c24';
const STONE = '#8f8675';
const ROOFS = ['#9a4f35', '#8a5a3c', '#7a4a3c', '#6f6a5c'];
const SHUTTERS = ['#5c6f3f', '#4f7a86', '#8e2f25', '#6a4a2c'];
const AWNINGS = ['#8e2f25', '#4f7f7a', '#b5842f', '#6a4a78'];
const CANDLE = '#ffd88a';

const scratch = new Color();

/** Gives a colour in the light of an hour. `k` makes it darker, or lighter above 1. */
export type Tone = (colour: string, k?: number) => string;

export function toneAt(daypart: Daypart): Tone {
  const tint = new Color(LIGHT[daypart].tint);
  return (colour, k = 1) => scratch.set(colour).multiply(tint).multiplyScalar(k).getStyle();
}

/** Shared by the functions that paint one side of a street. The pen counts metres; `y` is negative above the ground. */
interface Brush {
  pen: Pen;
  tone: Tone;
  random: () => number;
  lit: number;
}

const pick = <T>(list: readonly T[], random: () => number): T => list[Math.floor(random() * list.length)] as T;

function box({ pen }: Brush, colour: string, x: number, top: number, width: number, height: number): void {
  pen.fillStyle = colour;
  pen.fillRect(x, -top, width, height);
}

function outlined({ pen, tone }: Brush, colour: string, path: string, width = 0.07): void {
  const shape = new Path2D(path);
  pen.fillStyle = colour;
  // oxlint-disable-next-line unicorn/no-array-fill-with-reference-type -- no array, but a pen
  pen.fill(shape);
  pen.strokeStyle = tone(INK);
  pen.lineWidth = width;
  pen.stroke(shape);
}

const rect = (x: number, top: number, width: number, height: number) => `M${x} ${-top}h${width}v${height}h${-width}z`;

function glow({ pen }: Brush, x: number, top: number, width: number, height: number): void {
  const [cx, cy, r] = [x + width / 2, height / 2 - top, 1.5 * Math.max(width, height)];
  const light = pen.createRadialGradient(cx, cy, 0, cx, cy, r);
  light.addColorStop(0, 'rgb(255 190 100 / 38%)');
  light.addColorStop(1, 'rgb(255 190 100 / 0%)');
  pen.fillStyle = light;
  pen.save();
  // Light falls on walls, not into the open sky.
  pen.globalCompositeOperation = 'source-atop';
  pen.fillRect(cx - r, cy - r, 2 * r, 2 * r);
  pen.restore();
}

function pane(brush: Brush, x: number, top: number, width: number, height: number, chance = brush.lit): void {
  const { pen, tone, random } = brush;
  const isLit = random() < chance;
  if (isLit) glow(brush, x, top, width, height);
  outlined(brush, isLit ? CANDLE : tone('#4d5a5c'), rect(x, top, width, height));
  if (!isLit) box(brush, tone('#a9bdba', 0.8), x + 0.1, top - 0.1, width - 0.2, height * 0.22);
  pen.strokeStyle = tone(TIMBER);
  pen.lineWidth = 0.06;
  pen.stroke(new Path2D(`M${x + width / 2} ${-top}v${height}M${x} ${0.42 * height - top}h${width}`));
}

function windowAt(brush: Brush, middle: number, top: number, shutters: string): void {
  const [width, height] = [0.85, 1.25];
  const x = middle - width / 2;
  for (const side of [x - 0.42, x + width + 0.04]) outlined(brush, shutters, rect(side, top, 0.38, height), 0.05);
  pane(brush, x, top, width, height);
  box(brush, brush.tone(TIMBER, 0.8), x - 0.1, top - height, width + 0.2, 0.1);
}

function door({ pen, tone, ...rest }: Brush, x: number): void {
  outlined({ pen, tone, ...rest }, tone('#b0a58e'), `M${x - 0.15} 0v-1.7a.75 .75 0 0 1 1.5 0v1.7z`);
  outlined({ pen, tone, ...rest }, tone('#6a4326'), `M${x} 0v-1.65a.6 .6 0 0 1 1.2 0v1.65z`);
  pen.stroke(new Path2D(`M${x + 0.4} 0v-2.2M${x + 0.8} 0v-2.2`));
}

function shopFront(brush: Brush, x: number, width: number): void {
  const { pen, tone, random, lit } = brush;
  const open = Math.min(width - 1.6, 3);
  const left = x + (width - open) / 2;
  pane(brush, left, 2.2, open, 1.4, 2 * lit);
  box(brush, tone('#6a4326'), left - 0.15, 0.85, open + 0.3, 0.85);
  for (let i = 0; i < 6; i++) {
    pen.fillStyle = tone(pick(['#b5482f', '#c9a03c', '#7a8a3f', '#d9c294'], random));
    pen.beginPath();
    pen.arc(left + 0.2 + ((open - 0.4) * i) / 5, -0.92, 0.17, 0, 2 * Math.PI);
    pen.fill();
  }
  const cloth = pick(AWNINGS, random);
  const stripes = Math.round((width - 0.5) / 0.5);
  const stripe = (width - 0.5) / stripes;
  for (let i = 0; i < stripes; i++) {
    const colour = tone(i % 2 ? '#e6d5ae' : cloth);
    const at = x + 0.25 + i * stripe;
    outlined(brush, colour, `M${at} -3.15h${stripe}v.8a${stripe / 2} .2 0 0 1 ${-stripe} 0z`, 0.04);
  }
}

function stones({ pen, tone, random }: Brush, x: number, width: number, height: number): void {
  for (let row = 0; row * 0.42 < height; row++) {
    for (let at = x - (row % 2) * 0.35; at < x + width; at += 0.75) {
      const left = Math.max(x, at);
      const right = Math.min(x + width, at + 0.7);
      if (right - left < 0.1) continue;
      pen.fillStyle = tone(STONE, 0.82 + 0.32 * random());
      pen.fillRect(left, -(row + 1) * 0.42 + 0.03, right - left, 0.37);
    }
  }
}

/** Beams over the plaster of the upper floors. */
function timbers(brush: Brush, x: number, width: number, from: number, to: number): void {
  const { pen, tone } = brush;
  const bays = Math.max(2, Math.round(width / 1.5));
  const bay = width / bays;
  const upright = Array.from({ length: bays + 1 }, (_, i) => `M${x + i * bay} ${-from}V${-to}`).join('');
  const levels = Math.max(1, Math.round((to - from) / 2.5));
  const across = Array.from(
    { length: levels + 1 },
    (_, i) => `M${x} ${-from - ((to - from) * i) / levels}h${width}`,
  ).join('');
  const braces = `M${x} ${-from - 0.1}l${bay} ${-1.1}M${x + width} ${-from - 0.1}l${-bay} ${-1.1}`;
  for (const [colour, thick] of [
    [tone(INK), 0.26],
    [tone(TIMBER), 0.17],
  ] as const) {
    pen.strokeStyle = colour;
    pen.lineWidth = thick;
    pen.stroke(new Path2D(upright + across + braces));
  }
}

function roof(brush: Brush, x: number, width: number, eaves: number): void {
  const { pen, tone, random } = brush;
  const colour = pick(ROOFS, random);
  const rise = Math.min(FACADE_HEIGHT - eaves - 0.5, 1.5 + 0.7 * random());
  const gable = width < 5.4 && random() < 0.55;
  if (random() < 0.7) {
    outlined(brush, tone('#8a6a55'), rect(x + width * (0.2 + 0.45 * random()), eaves + rise + 0.35, 0.6, rise + 0.3));
  }
  const inset = gable ? width / 2 : 0.5;
  const shape = `M${x - 0.12} ${-eaves + 0.12}L${x + inset} ${-eaves - rise}H${x + width - inset}L${x + width + 0.12} ${-eaves + 0.12}z`;
  outlined(brush, tone(colour), shape, 0.09);
  pen.save();
  pen.clip(new Path2D(shape));
  pen.strokeStyle = tone(colour, 0.62);
  pen.lineWidth = 0.05;
  for (let y = 0.25; y < rise; y += 0.28) {
    const tiles = 'a.2 .12 0 0 0 .4 0'.repeat(Math.ceil(width / 0.4) + 1);
    pen.stroke(new Path2D(`M${x - (y % 0.56 > 0.28 ? 0.2 : 0)} ${-eaves - rise + y}${tiles}`));
  }
  pen.restore();
}

/** Clipped to its own width, so that the street can repeat beside any house. */
function house(brush: Brush, plan: StreetPlan, kind: SideKind, x: number, width: number): void {
  const { pen, tone, random } = brush;
  pen.save();
  pen.clip(new Path2D(rect(x, FACADE_HEIGHT, width, FACADE_HEIGHT)));
  const eaves = randomIn(plan.eaves, random);
  const plaster = pick(plan.plaster, random);
  roof(brush, x, width, eaves);
  const wall = pen.createLinearGradient(0, -eaves, 0, 0);
  wall.addColorStop(0, tone(plaster, 0.74));
  wall.addColorStop(0.16, tone(plaster));
  wall.addColorStop(1, tone(plaster, 0.82));
  pen.fillStyle = wall;
  pen.fillRect(x, -eaves, width, eaves);
  stones(brush, x, width, kind === 'walls' ? 1 + 2 * random() : GROUND_FLOOR);
  if (kind !== 'walls' && random() < 0.6) timbers(brush, x + 0.08, width - 0.16, GROUND_FLOOR, eaves - 0.1);

  const shutters = tone(pick(SHUTTERS, random));
  const across = Math.max(1, Math.floor((width - 0.4) / (kind === 'walls' ? 3 : 2)));
  for (let top = GROUND_FLOOR + 1.85; top < eaves - 0.25; top += 2.5) {
    for (let i = 0; i < across; i++) windowAt(brush, x + (width * (i + 0.5)) / across, top, shutters);
  }
  if (kind === 'shops') shopFront(brush, x, width);
  else {
    const at = x + width * (0.15 + 0.3 * random());
    door(brush, at);
    if (width > 4.2 && kind === 'houses') windowAt(brush, Math.min(at + 2.7, x + width - 0.95), 2.2, shutters);
  }
  pen.strokeStyle = tone(INK);
  pen.lineWidth = 0.08;
  pen.stroke(new Path2D(`M${x} 0V${-eaves}M${x + width} 0V${-eaves}`));
  pen.restore();
}

/** The widths of the houses of one side: they fill its length exactly. */
function widths(random: () => number): number[] {
  const list: number[] = [];
  for (let left = PERIOD; left > 0; left -= list.at(-1) ?? left) {
    const width = 4 + 2.6 * random();
    list.push(left - width < 3.6 ? left : width);
  }
  return list;
}

function makeStrip(height: number): Pen {
  const pen = makeCanvas(PERIOD * PIXELS_PER_METRE, Math.round(height * PIXELS_PER_METRE));
  pen.scale(PIXELS_PER_METRE, PIXELS_PER_METRE);
  pen.translate(0, height);
  return pen;
}

/** One side of a street, with open sky over its roofs. */
export function paintHouses(plan: StreetPlan, kind: SideKind, daypart: Daypart, seed: number): Pen {
  const pen = makeStrip(FACADE_HEIGHT);
  const random = rng(seed);
  const brush: Brush = { pen, tone: toneAt(daypart), random, lit: LIGHT[daypart].lit };
  let x = 0;
  for (const width of widths(random)) {
    house(brush, plan, kind, x, width);
    x += width;
  }
  return pen;
}

/** A stone balustrade; the water shows between its balusters. */
export function paintRailing(daypart: Daypart): Pen {
  const pen = makeStrip(RAILING_HEIGHT);
  const tone = toneAt(daypart);
  const brush: Brush = { pen, tone, random: rng(1), lit: 0 };
  for (let x = 0.2; x < PERIOD; x += 0.4) {
    outlined(brush, tone('#b3aa98'), `M${x - 0.06} -.2q-.1 -.25 0 -.4v-.3h.12v.3q.1 .15 0 .4z`, 0.03);
  }
  for (let x = 0; x <= PERIOD; x += 4) outlined(brush, tone('#a39a88'), rect(x - 0.25, 1.05, 0.5, 1.05), 0.05);
  outlined(brush, tone('#c4bba8'), rect(-1, 1.07, PERIOD + 2, 0.2), 0.05);
  outlined(brush, tone('#9a917f'), rect(-1, 0.2, PERIOD + 2, 0.22), 0.05);
  return pen;
}

/** Cobbles, 3 metres square. */
export function paintRoad(colour: string, daypart: Daypart): Pen {
  const pixels = 512;
  const pen = makeCanvas(pixels, pixels);
  const tone = toneAt(daypart);
  const random = rng(7);
  const [rows, across] = [10, 8];
  const [w, h] = [pixels / across, pixels / rows];
  pen.fillStyle = tone(colour, 0.4);
  pen.fillRect(0, 0, pixels, pixels);
  for (let row = 0; row < rows; row++) {
    for (let i = 0; i < across; i++) {
      const x = (i + (row % 2) / 2) * w;
      const [shade, dx] = [0.72 + 0.42 * random(), 5 * random()];
      // The last stone of a row continues at the beginning of the row.
      for (const at of [x, x - pixels]) {
        pen.fillStyle = tone(colour, shade);
        pen.beginPath();
        pen.roundRect(at + 3 + dx / 2, row * h + 3, w - 6 - dx, h - 6, 11);
        pen.fill();
        pen.fillStyle = 'rgb(255 255 255 / 10%)';
        pen.fillRect(at + 12, row * h + 6, w - 26, 4);
      }
    }
  }
  return pen;
}
