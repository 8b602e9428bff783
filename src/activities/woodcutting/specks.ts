import type { TreeKind } from '../../foundation/config/config.activities';
import type { Daypart } from '../../foundation/config/types';
import { randomBetween } from '../../foundation/rng';
import { fly, type Flying } from '../../stages/flat/flying';
import { FRESH } from './wood';

type Kind = 'chip' | 'spark' | 'dust' | 'leaf';

interface Speck extends Flying {
  kind: Kind;
  size: number;
  turn: number;
  /** Pixels below the `ground` at which the speck comes to rest, nearer to the viewer than the tree. */
  near: number;
}

/** Downward acceleration, in pixels per second squared. */
const WEIGHT: Record<Kind, number> = { chip: 900, spark: 600, dust: -14, leaf: 120 };
const LEAF_FALL = 150;
const MOST = 200;

const INK = 'rgb(42 28 20 / 65%)';

const LEAVES: Record<TreeKind, readonly [string, string]> = {
  nyir: ['#c9c257', '#93a847'],
  fenyo: ['#4f6b3c', '#6d7f3f'],
  tolgy: ['#7d8f3c', '#a98a3c'],
};

/** The colour of dust, and the opacity of leaves. */
const HOURS: Record<Daypart, { dust: string; leaf: number }> = {
  day: { dust: '#8a7a62', leaf: 1 },
  dusk: { dust: '#8a7a62', leaf: 0.85 },
  night: { dust: '#4a4a5a', leaf: 0.5 },
};

function accelerate(speck: Speck, dt: number): void {
  speck.vy += WEIGHT[speck.kind] * dt;
  // Leaves are light, so the air limits how fast they fall.
  if (speck.kind === 'leaf') speck.vy = Math.min(speck.vy, LEAF_FALL);
}

/** All that flies about while a tree is cut. */
export class Specks {
  private readonly all: Speck[] = [];

  constructor(
    private readonly tree: TreeKind,
    private readonly daypart: Daypart,
  ) {}

  private add(speck: Omit<Speck, 'age' | 'turn' | 'near'>): void {
    if (this.all.length < MOST)
      this.all.push({ ...speck, age: 0, turn: randomBetween(0, 2 * Math.PI), near: randomBetween(0, 22) });
  }

  /** Chips leap out of the notch, up and back to the cutter. */
  chips(x: number, y: number, n: number): void {
    for (let i = 0; i < n; i++) {
      const up = -Math.PI * randomBetween(0.05, 0.6);
      const speed = randomBetween(140, 400);
      const [vx, vy] = [Math.cos(up) * speed, Math.sin(up) * speed];
      this.add({ kind: 'chip', x, y, vx, vy, life: randomBetween(0.9, 1.4), size: randomBetween(4, 10) });
    }
  }

  sparks(x: number, y: number, n: number): void {
    for (let i = 0; i < n; i++) {
      const up = -Math.PI * randomBetween(0.2, 0.8);
      const speed = randomBetween(160, 380);
      const [vx, vy] = [Math.cos(up) * speed, Math.sin(up) * speed];
      this.add({ kind: 'spark', x, y, vx, vy, life: randomBetween(0.25, 0.45), size: 1.6 });
    }
  }

  /** Dust rises along the ground from `left` to `right`. */
  dust(left: number, right: number, y: number, n: number): void {
    for (let i = 0; i < n; i++) {
      const [vx, vy] = [randomBetween(-30, 30), randomBetween(-70, -20)];
      const x = randomBetween(left, right);
      this.add({
        kind: 'dust',
        x,
        y: y - randomBetween(0, 10),
        vx,
        vy,
        life: randomBetween(1.4, 2.2),
        size: randomBetween(10, 34),
      });
    }
  }

  /** Leaves come down from above the picture. */
  leaves(left: number, right: number, n: number): void {
    for (let i = 0; i < n; i++) {
      const [vx, vy] = [randomBetween(-40, 20), randomBetween(90, 190)];
      this.add({
        kind: 'leaf',
        x: randomBetween(left, right),
        y: randomBetween(-60, -5),
        vx,
        vy,
        life: 6,
        size: randomBetween(4, 8),
      });
    }
  }

  /** Leaves whirl up from where the crown struck the ground. */
  litter(left: number, right: number, y: number, n: number): void {
    for (let i = 0; i < n; i++) {
      const [vx, vy] = [randomBetween(-20, 150), randomBetween(-230, -60)];
      this.add({
        kind: 'leaf',
        x: randomBetween(left, right),
        y,
        vx,
        vy,
        life: randomBetween(2, 4),
        size: randomBetween(4, 8),
      });
    }
  }

  /** Moves and draws all specks; chips and leaves come to rest at the `ground`, or just below. */
  step(pen: CanvasRenderingContext2D, dt: number, ground: number): void {
    fly(this.all, dt, accelerate);
    for (const speck of this.all) this.draw(pen, speck, dt, ground);
    pen.globalAlpha = 1;
  }

  private draw(pen: CanvasRenderingContext2D, speck: Speck, dt: number, ground: number): void {
    const { kind, x, y, vx, vy, age, life, size } = speck;
    const left = 1 - age / life;
    const { dust, leaf } = HOURS[this.daypart];
    if (kind === 'dust') {
      pen.globalAlpha = 0.35 * left;
      pen.fillStyle = dust;
      pen.beginPath();
      pen.arc(x, y, size * (1.6 - left), 0, 2 * Math.PI);
      pen.fill();
      return;
    }
    if (kind === 'spark') {
      pen.globalAlpha = left;
      pen.strokeStyle = '#ffd678';
      pen.lineWidth = size;
      pen.beginPath();
      pen.moveTo(x - vx * dt, y - vy * dt);
      pen.lineTo(x, y);
      pen.stroke();
      return;
    }
    const floor = ground + speck.near;
    const rests = y > floor;
    if (rests) {
      speck.y = floor;
      speck.vx = speck.vy = 0;
    } else speck.turn += dt * (kind === 'chip' ? 12 : 2.4);
    pen.globalAlpha = Math.min(1, 2 * left) * (kind === 'leaf' ? leaf : 1);
    pen.fillStyle = kind === 'chip' ? FRESH[this.daypart].FA : LEAVES[this.tree][size > 6 ? 0 : 1];
    const [cos, sin] = [Math.cos(speck.turn), Math.sin(speck.turn)];
    // A turning leaf shows its edge.
    const thick = (kind === 'chip' ? 0.55 : 0.6 * Math.abs(Math.sin(speck.turn * 1.7)) + 0.1) * size;
    pen.beginPath();
    pen.moveTo(speck.x + cos * size, speck.y + sin * size);
    pen.lineTo(speck.x - sin * thick, speck.y + cos * thick);
    pen.lineTo(speck.x - cos * size, speck.y - sin * size);
    pen.lineTo(speck.x + sin * thick, speck.y - cos * thick);
    pen.fill();
    pen.strokeStyle = INK;
    pen.lineWidth = 0.8;
    pen.stroke();
  }
}
