import type { Texture } from 'three';
import { glow, lightTexture, white } from './light';

type Pen = CanvasRenderingContext2D;

const PIXELS = 128;

const dot = (pen: Pen, r: number, alpha: number): void => glow(pen, 0, r, { 0: alpha, 0.4: 0.55 * alpha, 1: 0 });

/** Paints along a line from the middle outwards; `turn` is its angle in whole turns. */
function along(pen: Pen, turn: number, paint: () => void): void {
  pen.save();
  pen.rotate(turn * 2 * Math.PI);
  paint();
  pen.restore();
}

/** A pointed ray of light from the middle outwards. */
const ray = (pen: Pen, turn: number, length: number, half: number, alpha: number): void =>
  along(pen, turn, () => {
    const light = pen.createLinearGradient(0, 0, length, 0);
    light.addColorStop(0, white(alpha));
    light.addColorStop(1, white(0));
    pen.fillStyle = light;
    pen.beginPath();
    pen.moveTo(0, -half);
    pen.lineTo(length, 0);
    pen.lineTo(0, half);
    pen.fill();
  });

function star(pen: Pen): void {
  dot(pen, 0.2, 1);
  for (let i = 0; i < 12; i += 2) {
    ray(pen, i / 12, 0.47, 0.03, 0.9);
    ray(pen, (i + 1) / 12, 0.26, 0.018, 0.9);
  }
}

function streak(pen: Pen): void {
  ray(pen, 0, 0.48, 0.05, 0.95);
  ray(pen, 0.5, 0.42, 0.04, 0.8);
  dot(pen, 0.11, 1);
}

function shards(pen: Pen): void {
  dot(pen, 0.1, 0.9);
  for (const [i, length] of [0.22, 0.33, 0.44, 0.275, 0.385, 0.22, 0.33].entries()) {
    const turn = (53 * i) / 360;
    ray(pen, turn, length, 0.014, 0.85);
    along(pen, turn, () => {
      pen.translate(length, 0);
      dot(pen, 0.035, 0.7);
    });
  }
}

function ring(pen: Pen): void {
  glow(pen, 0.28, 0.48, { 0: 0, 0.45: 0.85, 1: 0 });
  dot(pen, 0.14, 0.5);
}

/** In the order of their sounds in `sound/recipes.ts`. `scale` evens out how much of its picture a shape fills. */
const SHAPES = [
  { paint: star, scale: 1 },
  { paint: streak, scale: 1.25 },
  { paint: shards, scale: 1.1 },
  { paint: ring, scale: 0.7 },
];

export interface SparkShape {
  map: Texture;
  scale: number;
}

let painted: SparkShape[] | undefined;

/** Painted once for all stages. */
export const sparkTextures = (): SparkShape[] =>
  (painted ??= SHAPES.map(({ paint, scale }) => ({ map: lightTexture(PIXELS, paint), scale })));
