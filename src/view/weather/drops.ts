import type { Texture } from 'three';
import { finish, tintedCanvas } from '../scene/pen';

const DROPS = [
  { length: 0.6, width: 2.4 },
  { length: 0.8, width: 3.4 },
  { length: 0.95, width: 1.8 },
  { length: 0.45, width: 4.6 },
  { length: 0.7, width: 2.8 },
] as const;

/** A white drop with its tail. The material adds the colour. */
export function rainTexture(kind: number): Texture {
  const { length, width } = DROPS[kind % DROPS.length] as (typeof DROPS)[number];
  const size = 64;
  const top = size * (1 - length);
  const head = size - width;
  const pen = tintedCanvas(size, size, '#fff');
  const tail = pen.createLinearGradient(0, top, 0, size);
  tail.addColorStop(0, 'rgba(255,255,255,0)');
  tail.addColorStop(0.35, 'rgba(255,255,255,.55)');
  tail.addColorStop(1, 'rgba(255,255,255,.95)');
  pen.strokeStyle = tail;
  pen.lineWidth = width;
  pen.lineCap = 'round';
  pen.beginPath();
  pen.moveTo(size / 2, top);
  pen.lineTo(size / 2, head);
  pen.stroke();
  pen.fillStyle = 'rgba(255,255,255,.95)';
  pen.beginPath();
  pen.arc(size / 2, head, 0.9 * width, 0, 2 * Math.PI);
  pen.fill();
  return finish(pen);
}

/** A star of six arms (kind 1), a big soft flake (0) or a small one. */
export function snowTexture(kind: number): Texture {
  const pen = tintedCanvas(32, 32, '#fff');
  pen.translate(16, 16);
  if (kind === 1) drawStar(pen);
  else {
    const radius = 16 * (kind === 0 ? 0.75 : 0.4);
    const soft = pen.createRadialGradient(0, 0, 0, 0, 0, radius);
    soft.addColorStop(0, '#fff');
    soft.addColorStop(0.55, 'rgba(255,255,255,.85)');
    soft.addColorStop(1, 'rgba(255,255,255,0)');
    pen.fillStyle = soft;
    pen.beginPath();
    pen.arc(0, 0, radius, 0, 2 * Math.PI);
    pen.fill();
  }
  return finish(pen);
}

function drawStar(pen: CanvasRenderingContext2D): void {
  pen.strokeStyle = 'rgba(255,255,255,.95)';
  pen.lineWidth = 2;
  pen.lineCap = 'round';
  for (let arm = 0; arm < 6; arm++) {
    const turn = (arm * Math.PI) / 3;
    const at = (radius: number, angle = turn) =>
      [16 * radius * Math.cos(angle), 16 * radius * Math.sin(angle)] as const;
    pen.beginPath();
    pen.moveTo(0, 0);
    pen.lineTo(...at(0.85));
    pen.moveTo(...at(0.5));
    pen.lineTo(...at(0.7, turn + 0.5));
    pen.stroke();
  }
}
