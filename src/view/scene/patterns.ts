import type { Texture } from 'three';
import { clamp } from '../../map/earth/geo';
import { finishPattern, makeCanvas, seeded, type Pen } from './pen';

const SIZE = 256;
const MIDDLE = 0x80;
/** The factor that turns a pattern's middle grey back into full brightness. */
export const PATTERN_GAIN = 255 / MIDDLE;

type Shade = (strength: number) => string;

/** A grey base on which `paint` leaves lighter and darker marks. */
function patternCanvas(strength: number, paint: (pen: Pen, light: Shade, dark: Shade) => void): Texture {
  const amp = clamp(strength, 0, 1);
  const pen = makeCanvas(SIZE, SIZE);
  pen.fillStyle = '#808080';
  pen.fillRect(0, 0, SIZE, SIZE);
  pen.lineCap = 'round';
  paint(
    pen,
    (share) => `rgba(255,255,255,${(share * amp).toFixed(3)})`,
    (share) => `rgba(0,0,0,${(share * amp).toFixed(3)})`,
  );
  return finishPattern(pen);
}

export function waveTexture(strength: number): Texture {
  const random = seeded(7);
  const rows = 9;
  return patternCanvas(strength, (pen, light, dark) => {
    for (let row = 0; row < rows; row++) {
      const y = (row * SIZE) / rows + 8 * random();
      const height = 9 + 7 * random();
      const crested = row % 2 === 0;
      pen.strokeStyle = crested ? light(0.5) : dark(0.36);
      pen.lineWidth = 3 + 2.5 * random();
      strokeWave(pen, 4, y, height, 0.8 * row);
      if (!crested) continue;
      pen.lineWidth = 2;
      for (let crest = 0; crest < 3; crest++) {
        const x = SIZE * random();
        pen.beginPath();
        pen.moveTo(x, y - 0.6 * height);
        pen.lineTo(x + 16 + 18 * random(), y - 0.6 * height);
        pen.stroke();
      }
    }
  });
}

export function grassTexture(strength: number): Texture {
  const random = seeded(21);
  return patternCanvas(strength, (pen, light, dark) => {
    for (let tuft = 0; tuft < 46; tuft++) {
      const x = SIZE * random();
      const y = SIZE * random();
      const height = 14 + 14 * random();
      pen.strokeStyle = random() > 0.4 ? dark(0.42) : light(0.38);
      pen.lineWidth = 2.4 + 1.4 * random();
      const blades = 3 + Math.floor(3 * random());
      for (let blade = 0; blade < blades; blade++) {
        const lean = (blade - (blades - 1) / 2) * (2.5 + 2 * random());
        pen.beginPath();
        pen.moveTo(x, y);
        pen.quadraticCurveTo(x + 0.4 * lean, y - 0.6 * height, x + lean, y - height);
        pen.stroke();
      }
    }
  });
}

export function soilTexture(strength: number): Texture {
  const random = seeded(53);
  return patternCanvas(strength, (pen, light, dark) => {
    for (let clod = 0; clod < 130; clod++) {
      const x = SIZE * random();
      const y = SIZE * random();
      const radius = 2.5 + 7 * random();
      pen.fillStyle = random() > 0.5 ? dark(0.3) : light(0.24);
      pen.beginPath();
      pen.ellipse(x, y, radius, radius * (0.5 + 0.5 * random()), Math.PI * random(), 0, 2 * Math.PI);
      pen.fill();
    }
  });
}

export function furrowTexture(strength: number): Texture {
  const random = seeded(97);
  const rows = 7;
  return patternCanvas(strength, (pen, light, dark) => {
    pen.lineCap = 'butt';
    for (let row = 0; row < rows; row++) {
      const y = (row * SIZE) / rows;
      pen.strokeStyle = dark(0.4);
      pen.lineWidth = 5 + 3 * random();
      strokeWave(pen, 8, y, 4, 0.6 * row);
      pen.strokeStyle = light(0.34);
      pen.lineWidth = 4;
      strokeWave(pen, 8, y + 11, 1.8, 0.6 * row);
    }
  });
}

/** Draws one full wave across the pattern, so that its ends meet where the pattern repeats. */
function strokeWave(pen: Pen, step: number, y: number, height: number, phase: number): void {
  pen.beginPath();
  for (let x = 0; x <= SIZE; x += step) pen.lineTo(x, y + Math.sin((2 * Math.PI * x) / SIZE + phase) * height);
  pen.stroke();
}

/**
 * The layers of noise, from broad stains to fine grain: the number of cells across the paper, and the share of the
 * contrast.
 */
const GRAIN: readonly [cells: number, weight: number][] = [
  [4, 0.3],
  [16, 0.25],
  [64, 0.3],
  [128, 0.35],
];

/** Paper with stains, grain and a few fibres. */
export function paperTexture(strength: number): Texture {
  const random = seeded(137);
  const grain = new Float64Array(SIZE * SIZE);
  for (const [cells, weight] of GRAIN) addNoise(grain, cells, weight, random);
  return patternCanvas(strength, (pen, light, dark) => {
    const image = pen.getImageData(0, 0, SIZE, SIZE);
    const { data } = image;
    const contrast = 96 * clamp(strength, 0, 1);
    for (let pixel = 0; pixel < grain.length; pixel++) {
      const grey = MIDDLE + contrast * (grain[pixel] as number);
      data[4 * pixel] = grey;
      data[4 * pixel + 1] = grey;
      data[4 * pixel + 2] = grey;
    }
    pen.putImageData(image, 0, 0);
    for (let fibre = 0; fibre < 60; fibre++) {
      // Kept off the edges, where a fibre would be cut.
      const x = 20 + (SIZE - 40) * random();
      const y = 20 + (SIZE - 40) * random();
      const turn = 2 * Math.PI * random();
      const length = 6 + 12 * random();
      pen.strokeStyle = random() > 0.5 ? dark(0.16) : light(0.16);
      pen.lineWidth = 1;
      pen.beginPath();
      pen.moveTo(x, y);
      pen.quadraticCurveTo(
        x + length * Math.cos(turn),
        y + length * Math.sin(turn),
        x + length * Math.cos(turn + 0.7),
        y + length * Math.sin(turn + 0.7),
      );
      pen.stroke();
    }
  });
}

/**
 * Adds smooth noise around 0, from random knots in a repeating grid. Works cell by cell for speed, since the map waits
 * for the pattern.
 */
function addNoise(sum: Float64Array, cells: number, weight: number, random: () => number): void {
  const knots = Float64Array.from({ length: cells ** 2 }, () => weight * (random() - 0.5));
  const span = SIZE / cells;
  const eased = Float64Array.from({ length: span }, (_, i) => ease(i / span));
  for (let y = 0; y < SIZE; y++) {
    const upper = Math.floor(y / span) * cells;
    const lower = (upper + cells) % knots.length;
    const down = eased[y % span] as number;
    const edge = (column: number) => mix(knots[upper + column] as number, knots[lower + column] as number, down);
    let right = edge(0);
    for (let column = 0; column < cells; column++) {
      const left = right;
      right = edge((column + 1) % cells);
      const from = y * SIZE + column * span;
      for (let i = 0; i < span; i++) sum[from + i] = (sum[from + i] as number) + mix(left, right, eased[i] as number);
    }
  }
}

const mix = (from: number, to: number, share: number) => from + (to - from) * share;
const ease = (t: number) => t * t * (3 - 2 * t);
