import type { Texture } from 'three';
import { magos } from '../../foundation/rng';
import type { Pen } from '../../view/scene/pen';
import { fibre, makeTexture } from '../tavern/props';

const SIDE = 512;
const PLANKS = 6;
const RINGS = [
  [120, 150, 34],
  [380, 360, 30],
  [300, 110, 26],
] as const;

function plank(pen: Pen, rnd: () => number, top: number): void {
  const height = SIDE / PLANKS;
  const light = 26 + 9 * rnd();
  pen.fillStyle = `hsl(28 42% ${light}%)`;
  pen.fillRect(0, top, SIDE, height);
  for (let i = 0; i < 26; i++) {
    const y = top + rnd() * height;
    pen.strokeStyle = `hsl(26 45% ${light - 8 + 6 * rnd()}% / 55%)`;
    pen.lineWidth = 0.6 + 1.4 * rnd();
    fibre(pen, y, [8, 8, 6], rnd);
  }
  if (rnd() < 0.6) knot(pen, SIDE * rnd(), top + height * (0.3 + 0.4 * rnd()));
  pen.fillStyle = 'rgb(15 8 3 / 85%)';
  pen.fillRect(0, top, SIDE, 2.5);
}

function knot(pen: Pen, x: number, y: number): void {
  pen.strokeStyle = 'rgb(40 20 8 / 45%)';
  for (const r of [3, 6, 9, 12]) {
    pen.beginPath();
    pen.ellipse(x, y, 2 * r, r, 0, 0, 2 * Math.PI);
    pen.stroke();
  }
}

let painted: Texture | undefined;

/** Planks with the rings that mugs have left. Painted once for all stages. */
export const faTextura = (): Texture =>
  (painted ??= makeTexture(SIDE, SIDE, (pen) => {
    const rnd = magos(4242);
    for (let i = 0; i < PLANKS; i++) plank(pen, rnd, (i * SIDE) / PLANKS);
    pen.strokeStyle = 'rgb(30 15 5 / 35%)';
    pen.lineWidth = 4;
    for (const [x, y, r] of RINGS) {
      pen.beginPath();
      pen.arc(x, y, r, 0, 2 * Math.PI);
      pen.stroke();
    }
  }));
