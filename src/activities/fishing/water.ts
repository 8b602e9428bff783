/*
 * Keeps the rings and drops on the water and paints them in one colour. Callers add them with
 * `ring`, `splash` and `drip`; `drawRings` and `drawDrops` then move them on by `dt` seconds and
 * paint them, so calling either twice in a frame would make its shapes run too fast. The lists are
 * capped, and the oldest entry makes room for a new one.
 */
import { randomBetween } from '../../foundation/rng';
import { age, fly, type Flying, type Passing } from '../../stages/flat/flying';

export interface Point {
  x: number;
  y: number;
}

interface Ring extends Point, Passing {
  radius: number;
}

const MOST_RINGS = 24;
const MOST_DROPS = 80;
/** Downward acceleration of the drops, in pixels per second squared. */
const WEIGHT = 700;
/** The height of a drawn ring, as a share of its width. */
const FLAT = 0.26;

/**
 * Changes the speed alone; `fly` gets it as a callback. `void` keeps the sum from being returned.
 */
const accelerate = (drop: Flying, dt: number) => void (drop.vy += WEIGHT * dt);

/** The rings and drops that a float and a fish make. Pixels; y grows downwards. */
export class Water {
  private readonly rings: Ring[] = [];
  private readonly drops: Flying[] = [];

  constructor(private readonly shine: string) {}

  /**
   * Bigger rings live longer: size 0.5 gives 1.45 seconds and a radius of 23. A delay is stored as
   * a negative age, and such a waiting ring already counts towards the cap.
   */
  ring({ x, y }: Point, size: number, delay = 0): void {
    this.rings.push({ x, y, age: -delay, life: 1.2 + 0.5 * size, radius: 6 + 34 * size });
    if (this.rings.length > MOST_RINGS) this.rings.shift();
  }

  splash({ x, y }: Point, n: number): void {
    for (let i = 0; i < n; i++) {
      const [angle, speed] = [randomBetween(-0.8, 0.8), randomBetween(120, 300)];
      // Angle 0 is straight up, hence the minus before the cosine. At 0.8 to either side, some 46
      // degrees, a drop still starts upwards.
      const [vx, vy] = [speed * Math.sin(angle), -speed * Math.cos(angle)];
      this.drop({ x, y, vx, vy, age: 0, life: randomBetween(0.6, 1) });
    }
  }

  drip(x: number, y: number): void {
    this.drop({ x, y, vx: 0, vy: 30, age: 0, life: 0.7 });
  }

  private drop(drop: Flying): void {
    this.drops.push(drop);
    if (this.drops.length > MOST_DROPS) this.drops.shift();
  }

  drawRings(pen: CanvasRenderingContext2D, dt: number): void {
    pen.strokeStyle = this.shine;
    pen.lineWidth = 1.4;
    age(this.rings, dt);
    for (const { x, y, age: old, life, radius } of this.rings) {
      if (old < 0) continue;
      // Grows from 0.3 to 1.3 times the radius over the ring's life, while the line below fades it
      // to nothing.
      const wide = radius * (0.3 + old / life);
      pen.globalAlpha = 0.55 * (1 - old / life);
      pen.beginPath();
      pen.ellipse(x, y, wide, FLAT * wide, 0, 0, 2 * Math.PI);
      pen.stroke();
    }
    pen.globalAlpha = 1;
  }

  drawDrops(pen: CanvasRenderingContext2D, dt: number): void {
    pen.fillStyle = this.shine;
    fly(this.drops, dt, accelerate);
    for (const drop of this.drops) {
      pen.globalAlpha = 0.85 * (1 - drop.age / drop.life);
      pen.beginPath();
      pen.arc(drop.x, drop.y, 1.8, 0, 2 * Math.PI);
      pen.fill();
    }
    pen.globalAlpha = 1;
  }
}
