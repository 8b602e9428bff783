import type { Daypart } from '../../foundation/config/types';
import { randomBetween } from '../../foundation/rng';
import { fly, type Flying } from '../../stages/flat/flying';

interface Flake extends Flying {
  size: number;
}

/** The most flakes at a time, and the number that fly up at each cut. */
const MOST = 120;
const EACH = 14;
/** Downward acceleration, in pixels per second squared. */
const WEIGHT = 260;
/** The share of its speed that a flake loses to the air in a second. */
const AIR = 0.6;

const COLOURS: Record<Daypart, string> = { day: '#e8c870', dusk: '#e8c870', night: '#8a8060' };

function accelerate(flake: Flake, dt: number): void {
  flake.vx *= (1 - AIR) ** dt;
  flake.vy += WEIGHT * dt;
}

/** Chaff that flies from the ears when the scythe goes through. */
export class Chaff {
  private readonly all: Flake[] = [];

  /** Adds flakes that fly up and to the left from random points of a rectangle. */
  rise(left: number, top: number, width: number, height: number): void {
    for (let i = 0; i < EACH; i++) {
      this.all.push({
        x: left + randomBetween(0, width),
        y: top + randomBetween(0, height),
        vx: randomBetween(-180, -40),
        vy: randomBetween(-180, -60),
        age: 0,
        life: randomBetween(0.8, 1.4),
        size: randomBetween(2, 5),
      });
    }
    this.all.splice(0, this.all.length - MOST);
  }

  /** Moves and draws all flakes. */
  step(pen: CanvasRenderingContext2D, dt: number, daypart: Daypart): void {
    fly(this.all, dt, accelerate);
    pen.fillStyle = COLOURS[daypart];
    for (const { x, y, age, life, size } of this.all) {
      pen.globalAlpha = 1 - age / life;
      pen.fillRect(x, y, size, 0.6 * size);
    }
    pen.globalAlpha = 1;
  }
}
