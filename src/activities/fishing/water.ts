import { between } from '../../foundation/rng';

export interface Point {
  x: number;
  y: number;
}

/** Seconds; a negative age has yet to begin. */
interface Ring extends Point {
  age: number;
  life: number;
  radius: number;
}

interface Drop extends Point {
  vx: number;
  vy: number;
  age: number;
  life: number;
}

const MOST_RINGS = 24;
const MOST_DROPS = 80;
const WEIGHT = 700;
/** How flat a ring lies before the viewer. */
const FLAT = 0.26;

/** The rings and drops that a float and a fish make. Pixels; y grows downwards. */
export class Water {
  private rings: Ring[] = [];
  private drops: Drop[] = [];

  constructor(private readonly shine: string) {}

  ring({ x, y }: Point, size: number, delay = 0): void {
    this.rings.push({ x, y, age: -delay, life: 1.2 + 0.5 * size, radius: 6 + 34 * size });
    if (this.rings.length > MOST_RINGS) this.rings.shift();
  }

  splash({ x, y }: Point, n: number): void {
    for (let i = 0; i < n; i++) {
      const [angle, speed] = [between(-0.8, 0.8), between(120, 300)];
      const [vx, vy] = [speed * Math.sin(angle), -speed * Math.cos(angle)];
      this.drop({ x, y, vx, vy, age: 0, life: between(0.6, 1) });
    }
  }

  drip(x: number, y: number): void {
    this.drop({ x, y, vx: 0, vy: 30, age: 0, life: 0.7 });
  }

  private drop(drop: Drop): void {
    this.drops.push(drop);
    if (this.drops.length > MOST_DROPS) this.drops.shift();
  }

  drawRings(pen: CanvasRenderingContext2D, dt: number): void {
    pen.strokeStyle = this.shine;
    pen.lineWidth = 1.4;
    this.rings = aged(this.rings, dt);
    for (const { x, y, age, life, radius } of this.rings) {
      if (age < 0) continue;
      const wide = radius * (0.3 + age / life);
      pen.globalAlpha = 0.55 * (1 - age / life);
      pen.beginPath();
      pen.ellipse(x, y, wide, FLAT * wide, 0, 0, 2 * Math.PI);
      pen.stroke();
    }
    pen.globalAlpha = 1;
  }

  drawDrops(pen: CanvasRenderingContext2D, dt: number): void {
    pen.fillStyle = this.shine;
    this.drops = aged(this.drops, dt);
    for (const drop of this.drops) {
      drop.vy += WEIGHT * dt;
      drop.x += drop.vx * dt;
      drop.y += drop.vy * dt;
      pen.globalAlpha = 0.85 * (1 - drop.age / drop.life);
      pen.beginPath();
      pen.arc(drop.x, drop.y, 1.8, 0, 2 * Math.PI);
      pen.fill();
    }
    pen.globalAlpha = 1;
  }
}

/** Those that are still there `dt` seconds later. */
function aged<T extends { age: number; life: number }>(all: T[], dt: number): T[] {
  let gone = false;
  for (const one of all) {
    one.age += dt;
    gone ||= one.age >= one.life;
  }
  return gone ? all.filter(({ age, life }) => age < life) : all;
}
