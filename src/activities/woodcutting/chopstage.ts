import { MathUtils } from 'three';
import type { TreeKind } from '../../foundation/config/config.activities';
import type { Daypart } from '../../foundation/config/types';
import { type Picture, szinez } from '../../stages/flat/pictures';
import { Szinpad2D } from '../../stages/flat/szinpad2d';
import { edgesAt } from './edges';
import type { Hit } from './favagas';
import { Specks } from './specks';
import { IMPACT_MS, raised, RAISED } from './swing';
import { FRESH } from './wood';

const { clamp } = MathUtils;

export interface ChopView {
  daypart: Daypart;
  fa: TreeKind;
  /** Addresses of the pictures. */
  land: string;
  trunk: string;
  axe: string;
}

/** The glade's horizon, and the share of its height at which the tree stands. */
const GLADE = { fy: 0.45, horizontCel: 0.42 };
const FOOT = 0.9;
/** How much of the trunk a full notch takes. */
const FULL = 0.62;
/** The axe's picture: from the handle's end to the edge, the end's place in its width, and the edge's beside it. */
const AXE = { reach: 0.86, grip: 0.55, edge: 0.38, slim: 0.4 };
/** Seconds that the tree creaks, and then falls. */
const CREAK = 0.45;
const FALL = 1.5;
const FADE = 0.9;
const LEANING = 0.03;
const LYING = Math.PI / 2;
const BARK = '#4a3a2c';

/** What each blow does to the picture. */
const BLOWS = {
  mely: { shake: 0.3, shiver: 1, chips: 14, leaves: 5 },
  gyenge: { shake: 0.15, shiver: 0.5, chips: 6, leaves: 2 },
};

/** A glade with one tree, and the axe that cuts it. Pixels; y grows downwards. */
export class ChopStage extends Szinpad2D {
  private readonly daypart: Daypart;
  private readonly specks: Specks;
  private torzs: Picture | undefined;
  private fejsze: Picture | undefined;

  /** The ground at the trunk, the height of the cut, and the trunk's edges there. */
  private alj = 0;
  private cy = 0;
  private bal = 0;
  private jobb = 0;
  /** The trunk as it is drawn. */
  private readonly trunk = { x: 0, y: 0, width: 0, height: 0 };

  /** The notch that shows, as a share of the whole. */
  private melyseg = 0;
  private rezg = 0;
  private lendit: { t: number; talalat: Hit; melyseg: number; struck: boolean } | undefined;
  private dol: { t: number; kesz: () => void; landed: boolean } | undefined;

  constructor(host: HTMLElement, { daypart, fa, land, trunk, axe }: ChopView) {
    super(host, GLADE, land);
    this.daypart = daypart;
    this.specks = new Specks(fa, daypart);
    this.load(trunk, (picture) => (this.torzs = szinez(picture, daypart)));
    this.load(axe, (picture) => (this.fejsze = szinez(picture, daypart)));
  }

  /** Swings the axe. It lands a moment later, and the notch is then as deep as told. */
  csap(talalat: Hit, melyseg: number): void {
    if (!this.dol) this.lendit = { t: 0, talalat, melyseg, struck: false };
  }

  /** Fells the tree, and tells when it hits the ground. */
  kidol(kesz: () => void): void {
    this.dol ??= { t: 0, kesz, landed: false };
  }

  protected elhelyez(): void {
    const { W, H, torzs, trunk } = this;
    this.alj = clamp(this.fit.y(FOOT), 0.8 * H, 0.93 * H);
    // It must reach past the top of the picture.
    const tall = this.alj + 0.08 * H;
    const width = clamp(0.26 * W, 80, 210);
    const k = torzs ? Math.max(width / torzs.width, tall / torzs.height) : 1;
    trunk.width = torzs ? torzs.width * k : width;
    trunk.height = torzs ? torzs.height * k : tall;
    trunk.x = 0.4 * W - trunk.width / 2;
    trunk.y = this.alj - trunk.height;
    this.cy = this.alj - Math.max(0.5 * trunk.width, 0.1 * H);
    const edges = torzs && edgesAt(torzs, torzs.height - (this.alj - this.cy) / k);
    const [left, right] = edges ? edges.map((x) => x * k) : [0.08 * width, 0.9 * width];
    this.bal = trunk.x + (left ?? 0);
    this.jobb = trunk.x + (right ?? 0);
  }

  protected rajzol(pen: CanvasRenderingContext2D, dt: number): void {
    this.rezg = Math.max(0, this.rezg - 4 * dt);
    const fallen = this.fall(dt);
    this.drawStump(pen, fallen);
    this.drawTop(pen, fallen);
    this.drawAxe(pen, dt);
    this.specks.step(pen, dt, this.alj + 6);
  }

  /** Lets the tree fall on, and gives how far it leans to the left, in radians. */
  private fall(dt: number): number {
    const { dol } = this;
    if (!dol) return 0;
    dol.t += dt;
    const falling = (dol.t - CREAK) / FALL;
    if (falling < 0) {
      const creak = dol.t / CREAK;
      this.razas = Math.max(this.razas, 0.12);
      return 0.025 * Math.sin(3 * Math.PI * creak) + LEANING * creak;
    }
    if (falling < 1) {
      if (Math.random() < 40 * dt) this.specks.leaves(-0.2 * this.W, 0.7 * this.W, 3);
      return LEANING + (LYING - LEANING) * falling ** 2.2;
    }
    if (!dol.landed) this.land(dol);
    const since = dol.t - CREAK - FALL;
    return LYING - 0.05 * Math.exp(-6 * since) * Math.sin(22 * since);
  }

  private land(dol: { kesz: () => void; landed: boolean }): void {
    dol.landed = true;
    this.razas = 0.8;
    this.specks.dust(this.bal - 0.8 * this.W, this.bal, this.alj, 26);
    dol.kesz();
  }

  private drawStump(pen: CanvasRenderingContext2D, fallen: number): void {
    const { W, H, bal, jobb, cy } = this;
    pen.save();
    pen.beginPath();
    pen.rect(0, cy, W, H);
    pen.clip();
    this.drawTrunk(pen);
    this.drawNotch(pen, 'lower');
    pen.restore();
    if (fallen < 0.3) return;
    const half = (jobb - bal) / 2;
    pen.beginPath();
    pen.ellipse(bal + half, cy, half, 0.24 * half, 0, 0, 2 * Math.PI);
    pen.fillStyle = FRESH[this.daypart].FA;
    pen.fill();
    pen.strokeStyle = 'rgb(40 24 10 / 80%)';
    pen.lineWidth = 1.5;
    pen.stroke();
  }

  /** What is above the cut: it turns about the last wood that holds it, and slides from the stump to the ground. */
  private drawTop(pen: CanvasRenderingContext2D, fallen: number): void {
    const { dol, bal, cy, alj, trunk } = this;
    const gone = dol ? clamp((dol.t - CREAK - FALL) / FADE, 0, 1) : 0;
    if (gone === 1) return;
    pen.save();
    pen.globalAlpha = 1 - gone;
    pen.translate(bal, cy + (alj - cy) * MathUtils.smoothstep(fallen, 1, LYING));
    pen.rotate(-fallen);
    pen.translate(-bal, -cy);
    pen.beginPath();
    pen.rect(trunk.x - trunk.width, trunk.y, 3 * trunk.width, cy - trunk.y);
    pen.clip();
    this.drawTrunk(pen);
    this.drawNotch(pen, 'upper');
    pen.restore();
  }

  private get shiver(): number {
    return 3 * this.rezg * Math.sin(70 * this.t);
  }

  private drawTrunk(pen: CanvasRenderingContext2D): void {
    const { torzs, trunk } = this;
    const x = trunk.x + this.shiver;
    if (torzs) pen.drawImage(torzs, x, trunk.y, trunk.width, trunk.height);
    else {
      pen.fillStyle = BARK;
      pen.fillRect(x, trunk.y, trunk.width, trunk.height);
    }
  }

  private get depth(): number {
    return this.melyseg * FULL * (this.jobb - this.bal);
  }

  private drawNotch(pen: CanvasRenderingContext2D, side: 'upper' | 'lower'): void {
    const { cy, depth } = this;
    if (depth === 0) return;
    const { FA, FA_MELY, FA_ARNY } = FRESH[this.daypart];
    const mouth = this.jobb + this.shiver + 1;
    if (side === 'upper') pen.fillStyle = FA_ARNY;
    else {
      const wood = pen.createLinearGradient(mouth, 0, mouth - depth, 0);
      wood.addColorStop(0, FA);
      wood.addColorStop(1, FA_MELY);
      pen.fillStyle = wood;
    }
    pen.beginPath();
    pen.moveTo(mouth, cy);
    pen.lineTo(mouth - depth - 1, cy);
    pen.lineTo(mouth, cy + (side === 'upper' ? -0.6 : 0.32) * depth);
    pen.closePath();
    pen.fill();
    pen.strokeStyle = 'rgb(30 18 8 / 90%)';
    pen.lineWidth = 1.5;
    pen.stroke();
  }

  /** The axe turns about the hand, which is below the picture to the right. */
  private drawAxe(pen: CanvasRenderingContext2D, dt: number): void {
    if (this.dol?.landed) return;
    const { W, H, cy, fejsze, trunk } = this;
    const up = this.swing(dt);
    const [handX, handY] = [Math.max(0.4 * W + trunk.width / 2 + 90, 0.95 * W), 1.02 * H];
    const [vx, vy] = [this.jobb - 0.35 * this.depth - handX, cy - handY];
    const length = Math.hypot(vx, vy);
    const high = length / AXE.reach;
    const wide = high * (fejsze ? fejsze.width / fejsze.height : AXE.slim);
    pen.save();
    pen.translate(handX, handY);
    pen.rotate(Math.atan2(vx, -vy) + Math.atan2(AXE.edge * wide, length) + up);
    if (fejsze) pen.drawImage(fejsze, -AXE.grip * wide, -high, wide, high);
    else {
      pen.fillStyle = '#6a4a2a';
      pen.fillRect(-4, -high, 8, high);
      pen.fillStyle = '#8a9098';
      pen.fillRect(-0.5 * wide, -high, 0.5 * wide, 0.2 * high);
    }
    pen.restore();
  }

  private swing(dt: number): number {
    const { lendit } = this;
    if (!lendit) return RAISED;
    lendit.t += dt;
    if (!lendit.struck && lendit.t >= IMPACT_MS / 1000) {
      lendit.struck = true;
      this.talal(lendit.talalat, lendit.melyseg);
    }
    const up = raised(lendit.t, lendit.talalat);
    if (up === undefined) this.lendit = undefined;
    return up ?? RAISED;
  }

  /** The axe lands. */
  private talal(hit: Hit, melyseg: number): void {
    const { specks, cy } = this;
    const x = this.jobb - 0.35 * this.depth;
    if (hit === 'melle') {
      specks.sparks(x, cy, 9);
      this.razas = Math.max(this.razas, 0.1);
      return;
    }
    const { shake, shiver, chips, leaves } = BLOWS[hit];
    this.melyseg = melyseg;
    this.rezg = shiver;
    this.razas = Math.max(this.razas, shake);
    specks.chips(x, cy, chips);
    specks.leaves(0, 0.8 * this.W, leaves);
  }
}
