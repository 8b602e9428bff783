import type { Texture } from 'three';
import { magos } from '../../foundation/rng';
import type { Pen } from '../../view/scene/pen';
import { fibre, makeTexture } from '../tavern/props';
import { paintSuit } from './kartya';

/** Metres. */
export const TABLE = { width: 1.8, depth: 1.4 };
export const CARD = { width: 0.072, length: 0.1, thickness: 0.0012 };
/** How much larger the cards in the middle are than the opponent's: they must be legible on the smallest phone. */
export const NEAR = 1.5;
/** Where the cards are drawn from, and where they are played: x and z. */
export const PAKLI = [0.085, -0.06] as const;
export const DOBO = [-0.085, -0.06] as const;

const W = 1024;
const H = 796;
const GOLD = 'rgb(214 170 72 / 62%)';
const SUITS = ['S', 'H', 'D', 'C', 'S', 'H', 'D'] as const;

const toX = (x: number) => ((x + TABLE.width / 2) / TABLE.width) * W;
const toY = (z: number) => ((z + TABLE.depth / 2) / TABLE.depth) * H;

function cloth(pen: Pen): void {
  const light = pen.createRadialGradient(W / 2, 0.55 * H, 0.08 * W, W / 2, H / 2, 0.66 * W);
  light.addColorStop(0, '#2b7049');
  light.addColorStop(0.6, '#1f5a3a');
  light.addColorStop(1, '#123726');
  pen.fillStyle = light;
  pen.fillRect(0, 0, W, H);
  const rnd = magos(9173);
  pen.lineWidth = 0.8;
  for (let i = 0; i < 9000; i++) {
    const [x, y, angle, length] = [rnd() * W, rnd() * H, rnd() * Math.PI, 2 + 5 * rnd()] as const;
    pen.strokeStyle = rnd() < 0.5 ? 'rgb(0 0 0 / 7%)' : 'rgb(170 230 190 / 5%)';
    pen.beginPath();
    pen.moveTo(x, y);
    pen.lineTo(x + Math.cos(angle) * length, y + Math.sin(angle) * length);
    pen.stroke();
  }
}

/** A golden arc in front of the opponent, with the suits along it. */
function goldArc(pen: Pen): void {
  const r = 0.32 * W;
  const [x, y] = [toX(0), toY(-0.53)];
  pen.strokeStyle = GOLD;
  for (const [more, from, to, width] of [
    [0, 0.18, 0.82, 3],
    [14, 0.2, 0.8, 1.5],
  ] as const) {
    pen.lineWidth = width;
    pen.beginPath();
    pen.ellipse(x, y, 1.15 * r + more, 1.12 * r + more, 0, from * Math.PI, to * Math.PI);
    pen.stroke();
  }
  for (const [i, suit] of SUITS.entries()) {
    const angle = Math.PI * (0.3 + (0.4 * i) / 6);
    pen.save();
    pen.translate(x + Math.cos(angle) * (1.15 * r + 34), y + Math.sin(angle) * (1.12 * r + 34));
    pen.rotate(angle - Math.PI / 2);
    paintSuit(pen, suit, 24, { szin: GOLD, perem0: true });
    pen.restore();
  }
}

function frame(pen: Pen, [x, z]: readonly [number, number], room: number): void {
  const w = ((NEAR * CARD.width + room) / TABLE.width) * W;
  const h = ((NEAR * CARD.length + room) / TABLE.depth) * H;
  pen.beginPath();
  pen.roundRect(toX(x) - w / 2, toY(z) - h / 2, w, h, 10);
  pen.strokeStyle = 'rgb(214 170 72 / 32%)';
  pen.lineWidth = 2;
  pen.stroke();
}

let felt: Texture | undefined;
let wood: Texture | undefined;

/** The cloth of the card table. Painted once for all stages. */
export const poszto = (): Texture =>
  (felt ??= makeTexture(W, H, (pen) => {
    cloth(pen);
    goldArc(pen);
    frame(pen, PAKLI, 0.03);
    frame(pen, DOBO, 0.04);
  }));

/** The wood around the cloth. */
export const fa = (): Texture =>
  (wood ??= makeTexture(512, 64, (pen) => {
    const rnd = magos(5501);
    pen.fillStyle = '#4a2c16';
    pen.fillRect(0, 0, 512, 64);
    for (let i = 0; i < 40; i++) {
      const y = 64 * rnd();
      pen.strokeStyle = `hsl(25 45% ${16 + 10 * rnd()}% / 60%)`;
      pen.lineWidth = 0.6 + 1.2 * rnd();
      fibre(pen, y, [4, 4, 4], rnd);
    }
  }));
