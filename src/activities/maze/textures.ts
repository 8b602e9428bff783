import { type CanvasTexture, RepeatWrapping } from 'three';
import type { MazeKind } from '../../foundation/config/config.activities';
import { rng } from '../../foundation/rng';
import { finish, makeCanvas, type Pen } from '../../view/scene/pen';
import { drawCarving } from './carvings';
import { arnyal, LOOKS } from './looks';

type Random = () => number;

const SEEDS: Record<MazeKind, { wall: number; floor: number }> = {
  sirbolt: { wall: 11, floor: 37 },
  kripta: { wall: 17, floor: 39 },
  kazamata: { wall: 23, floor: 41 },
};

/** Draws a square texture. Its random numbers come from a seed, so another order of drawing changes the texture. */
function texture(side: number, draw: (pen: Pen, side: number) => void): CanvasTexture {
  const pen = makeCanvas(side, side);
  draw(pen, side);
  const map = finish(pen);
  map.wrapS = RepeatWrapping;
  map.anisotropy = 4;
  return map;
}

function szemcse(pen: Pen, side: number, count: number, opacity: number, random: Random): void {
  for (let left = count; left > 0; left--) {
    pen.fillStyle = random() < 0.5 ? `rgb(0 0 0 / ${opacity})` : `rgb(255 255 255 / ${0.6 * opacity})`;
    pen.fillRect(random() * side, random() * side, 1 + 2 * random(), 1 + 2 * random());
  }
}

function stones(pen: Pen, side: number, colour: string, random: Random): void {
  const high = side / 6;
  for (let row = 0; row < 6; row++) {
    const y = row * high;
    let x = -random() * 80;
    while (x < side) {
      const wide = 90 + random() * 80;
      pen.fillStyle = arnyal(colour, (random() - 0.5) * 0.22);
      pen.fillRect(x + 4, y + 4, wide - 8, high - 8);
      pen.fillStyle = 'rgb(255 255 255 / 0.06)';
      pen.fillRect(x + 4, y + 4, wide - 8, 3);
      pen.fillStyle = 'rgb(0 0 0 / 0.18)';
      pen.fillRect(x + 4, y + high - 7, wide - 8, 3);
      x += wide;
    }
  }
}

function bricks(pen: Pen, side: number, colour: string, random: Random): void {
  const high = side / 14;
  for (let row = 0; row < 14; row++) {
    const y = row * high;
    for (let x = row % 2 === 0 ? 0 : -37; x < side; x += 74) {
      pen.fillStyle = arnyal(colour, (random() - 0.5) * 0.3);
      pen.fillRect(x + 3, y + 3, 68, high - 6);
      pen.fillStyle = 'rgb(0 0 0 / 0.16)';
      pen.fillRect(x + 3, y + high - 6, 68, 3);
    }
  }
}

function moss(pen: Pen, side: number, random: Random): void {
  for (let left = 260; left > 0; left--) {
    pen.fillStyle = `rgb(70 110 50 / ${0.08 + random() * 0.18})`;
    const y = side * (0.45 + random() * 0.55);
    const x = random() * side;
    pen.beginPath();
    pen.ellipse(x, y, 6 + random() * 18, 3 + random() * 7, 0, 0, 2 * Math.PI);
    pen.fill();
  }
}

/** Damp rises from the floor, soot hangs under the ceiling. */
function dampAndSoot(pen: Pen, side: number): void {
  const damp = pen.createLinearGradient(0, 0.55 * side, 0, side);
  damp.addColorStop(0, 'rgb(10 14 8 / 0)');
  damp.addColorStop(1, 'rgb(10 14 8 / 0.55)');
  const soot = pen.createLinearGradient(0, 0, 0, 0.3 * side);
  soot.addColorStop(0, 'rgb(0 0 0 / 0.45)');
  soot.addColorStop(1, 'rgb(0 0 0 / 0)');
  for (const shade of [damp, soot]) {
    pen.fillStyle = shade;
    pen.fillRect(0, 0, side, side);
  }
}

export const falTextura = (kind: MazeKind, decorated: boolean): CanvasTexture =>
  texture(512, (pen, side) => {
    const random = rng(SEEDS[kind].wall);
    const { wall, mortar } = LOOKS[kind];
    pen.fillStyle = mortar;
    pen.fillRect(0, 0, side, side);
    (kind === 'kazamata' ? bricks : stones)(pen, side, wall, random);
    szemcse(pen, side, 9000, 0.1, random);
    if (kind === 'kripta') moss(pen, side, random);
    dampAndSoot(pen, side);
    if (!decorated) return;
    pen.scale(side / 256, side / 256);
    drawCarving(pen, kind);
  });

export const padloTextura = (kind: MazeKind): CanvasTexture =>
  texture(256, (pen, side) => {
    const random = rng(SEEDS[kind].floor);
    const { mortar, floor } = LOOKS[kind];
    pen.fillStyle = arnyal(mortar, -0.2);
    pen.fillRect(0, 0, side, side);
    const slab = side / 4;
    for (let column = 0; column < 4; column++) {
      for (let row = 0; row < 4; row++) {
        pen.fillStyle = arnyal(floor, (random() - 0.5) * 0.3);
        pen.fillRect(column * slab + 3 + random() * 3, row * slab + 3 + random() * 3, slab - 7, slab - 7);
      }
    }
    szemcse(pen, side, 2200, 0.14, random);
  });

export const mennyTextura = (kind: MazeKind): CanvasTexture =>
  texture(128, (pen, side) => {
    pen.fillStyle = LOOKS[kind].ceiling;
    pen.fillRect(0, 0, side, side);
    szemcse(pen, side, 900, 0.18, rng(53));
  });

function plank(pen: Pen, side: number, x: number, random: Random): void {
  const wide = side / 5;
  pen.fillStyle = arnyal('#5a3a1e', (random() - 0.5) * 0.25);
  pen.fillRect(x, 0, wide - 3, side);
  pen.strokeStyle = 'rgb(0 0 0 / 0.25)';
  pen.lineWidth = 1;
  for (let line = 0; line < 6; line++) {
    const from = x + 6 + random() * (wide - 12);
    pen.beginPath();
    pen.moveTo(from, random() * side);
    pen.lineTo(from + (random() - 0.5) * 6, random() * side);
    pen.stroke();
  }
}

function disc(pen: Pen, x: number, y: number, radius: number, colour: string): void {
  pen.fillStyle = colour;
  pen.beginPath();
  pen.arc(x, y, radius, 0, 2 * Math.PI);
  pen.fill();
}

export const ajtoTextura = (): CanvasTexture =>
  texture(256, (pen, side) => {
    const random = rng(61);
    for (let i = 0; i < 5; i++) plank(pen, side, (i * side) / 5, random);
    for (const y of [40, 0.55 * side - 9, side - 60]) {
      pen.fillStyle = '#2b2b2e';
      pen.fillRect(0, y, side, 18);
      for (let x = 14; x < side; x += 38) disc(pen, x, y + 9, 4, '#4a4a4f');
    }
    const x = side / 2;
    disc(pen, x, 0.55 * side, 13, '#7a6a3a');
    disc(pen, x, 0.54 * side, 4, '#111');
    pen.fillRect(x - 2, 0.54 * side, 4, 9);
    szemcse(pen, side, 1200, 0.1, random);
  });

/** Golden light on wet stone, of another shape for each seed. It ends before the picture's edge. */
export const derengesTextura = (seed: number): CanvasTexture =>
  texture(256, (pen, side) => {
    const random = rng(seed);
    pen.globalCompositeOperation = 'lighter';
    for (let i = 0; i < 7; i++) {
      const angle = random() * 2 * Math.PI;
      const away = i === 0 ? 0 : (0.06 + random() * 0.13) * side;
      const x = side / 2 + Math.cos(angle) * away;
      const y = side / 2 + Math.sin(angle) * away * 0.8;
      const light = pen.createRadialGradient(x, y, 0, x, y, (0.16 + random() * 0.14) * side);
      const strength = i === 0 ? 0.62 : 0.2 + random() * 0.14;
      light.addColorStop(0, `rgb(255 214 130 / ${strength})`);
      light.addColorStop(0.45, `rgb(255 170 60 / ${0.35 * strength})`);
      light.addColorStop(1, 'rgb(255 170 60 / 0)');
      pen.fillStyle = light;
      pen.fillRect(0, 0, side, side);
    }
  });

export const langTextura = (): CanvasTexture =>
  texture(128, (pen, side) => {
    const at = (x: number, y: number) => [x * side, y * side] as const;
    pen.beginPath();
    pen.moveTo(...at(0.5, 0.06));
    pen.bezierCurveTo(...at(0.82, 0.42), ...at(0.86, 0.92), ...at(0.5, 0.95));
    pen.bezierCurveTo(...at(0.14, 0.92), ...at(0.18, 0.42), ...at(0.5, 0.06));
    const fire = pen.createRadialGradient(...at(0.5, 0.68), 2, ...at(0.5, 0.6), 0.45 * side);
    fire.addColorStop(0, 'rgb(255 250 220)');
    fire.addColorStop(0.3, 'rgb(255 200 90 / 0.95)');
    fire.addColorStop(0.65, 'rgb(255 110 30 / 0.55)');
    fire.addColorStop(1, 'rgb(120 30 0 / 0)');
    pen.fillStyle = fire;
    pen.fill();
  });
