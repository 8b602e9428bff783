import { MathUtils } from 'three';
import type { Hit } from './hajtany';
import { type Rgb, rgb } from './shades';

type Pen = CanvasRenderingContext2D;

const WOOD: Rgb = [126, 84, 48];
const IRON: Rgb = [62, 60, 64];
const INK = '#21140c';
/** Seconds for which the lever glows or trembles after a stroke. */
const ANSWER = 0.28;

/** The lever that the player holds, and a little of the hand-car's floor. */
export class Lever {
  private villan: { t: number; talalat: Hit } | undefined;

  /** `light` is the brightness at this hour, as a share of that by day. */
  constructor(private readonly light: number) {}

  mozdul(talalat: Hit): void {
    this.villan = { t: 0, talalat };
  }

  /** `x` is 0 at the top of the swing and 1 at the bottom; `due` is how brightly the handle glows for a due stroke. */
  draw(pen: Pen, W: number, H: number, dt: number, x: number, due: number): void {
    const { villan } = this;
    if (villan) villan.t += dt / ANSWER;
    if (villan && villan.t >= 1) this.villan = undefined;
    const answer = this.villan ? 1 - this.villan.t : 0;
    const kicks = villan?.talalat === 'ures';
    const at = kicks ? MathUtils.clamp(x + 0.05 * answer * Math.sin(3 * Math.PI * (1 - answer)), 0, 1) : x;
    pen.lineJoin = 'round';
    pen.lineWidth = 2.5;
    pen.strokeStyle = INK;
    this.drawCar(pen, W, H);
    this.drawBeam(pen, W, H, at);
    this.drawHandle(pen, W, H, at, Math.max(kicks ? 0 : answer, due));
  }

  private drawCar(pen: Pen, W: number, H: number): void {
    const floor = 0.93 * H;
    this.shape(pen, WOOD, 0.75, [-30, floor], [W + 30, floor], [W + 30, H + 30], [-30, H + 30]);
    this.shape(pen, WOOD, 0.55, [-30, floor - 4], [W + 30, floor - 4], [W + 30, floor + 3], [-30, floor + 3]);
    for (const plank of [0.2, 0.4, 0.6, 0.8]) {
      pen.beginPath();
      pen.moveTo(W * plank, floor + 3);
      pen.lineTo(W * (0.5 + (plank - 0.5) * 1.25), H + 30);
      pen.stroke();
    }
    const [low, high] = [0.035 * W, 0.022 * W];
    const [mid, pivot] = [W / 2, 0.66 * H];
    this.shape(pen, WOOD, 0.6, [mid - high, pivot], [mid + high, pivot], [mid + low, floor], [mid - low, floor]);
  }

  private drawBeam(pen: Pen, W: number, H: number, x: number): void {
    const [mid, pivot, grip] = [W / 2, 0.66 * H, H * (0.6 + 0.3 * x)];
    const [far, near] = [0.02 * W, 0.045 * W];
    this.shape(pen, WOOD, 0.9, [mid - far, pivot], [mid + far, pivot], [mid + near, grip], [mid - near, grip]);
    pen.fillStyle = rgb(IRON, this.light);
    pen.beginPath();
    pen.arc(mid, pivot, 0.03 * W, 0, 2 * Math.PI);
    pen.fill();
    pen.stroke();
  }

  /** The handle is larger at the bottom of its swing, where it is nearer to the player. */
  private drawHandle(pen: Pen, W: number, H: number, x: number, glow: number): void {
    const [long, thick] = [W * (0.6 + 0.14 * x), H * (0.026 + 0.012 * x)];
    const [left, y] = [(W - long) / 2, H * (0.6 + 0.3 * x)];
    if (glow > 0) {
      pen.fillStyle = '#ffd26e';
      for (const wide of [16, 10, 5]) {
        pen.globalAlpha = 0.4 * glow;
        pen.beginPath();
        pen.roundRect(left - wide, y - thick / 2 - wide, long + 2 * wide, thick + 2 * wide, wide + thick / 2);
        pen.fill();
      }
      pen.globalAlpha = 1;
    }
    this.bar(pen, WOOD, 1.05, left, y, long, thick);
    const grip = 0.16 * long;
    for (const from of [left, left + long - grip]) this.bar(pen, IRON, 1, from, y, grip, 1.24 * thick);
  }

  private bar(pen: Pen, colour: Rgb, shade: number, x: number, y: number, long: number, thick: number): void {
    pen.fillStyle = rgb(colour, shade * this.light);
    pen.beginPath();
    pen.roundRect(x, y - thick / 2, long, thick, thick / 3);
    pen.fill();
    pen.stroke();
  }

  private shape(pen: Pen, colour: Rgb, shade: number, ...corners: readonly [number, number][]): void {
    pen.fillStyle = rgb(colour, shade * this.light);
    pen.beginPath();
    for (const [x, y] of corners) pen.lineTo(x, y);
    pen.closePath();
    pen.fill();
    pen.stroke();
  }
}
