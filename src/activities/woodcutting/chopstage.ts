import { MathUtils } from 'three';
import type { TreeKind } from '../../foundation/config/config.activities';
import type { Daypart } from '../../foundation/config/types';
import { element } from '../../foundation/page/element';
import { type Picture, szinez } from '../../stages/flat/pictures';
import { Szinpad2D } from '../../stages/flat/szinpad2d';
import type { Hit } from './favagas';
import { Specks } from './specks';
import { drawnAxe, drawnGlade, drawnTrunk } from './standins';
import { IMPACT_MS, raised, RAISED } from './swing';
import { type Edges, edgesAt, notchDepth, notched, sawnFace } from './wood';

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
/**
 * Shares of the axe's picture. Of its height: `reach`, from the handle's end up to the edge. Of its width: `grip`, the
 * place of the handle's end, and `edge`, from there to the edge. `slim`: width / height, until it has loaded.
 */
const AXE = { reach: 0.86, grip: 0.55, edge: 0.38, slim: 0.4 };
/** Seconds that the tree creaks, then falls, and then fades. */
const CREAK = 0.45;
const FALL = 1.5;
const FADE = 0.9;
/** How far the tree leans when it begins to fall, and when it lies, in radians. */
const LEANING = 0.03;
const LYING = Math.PI / 2;
/** The blurred axe on its way down: its copies, by the radians that each is behind and its opacity. */
const TRAIL = [
  [0.3, 0.12],
  [0.15, 0.25],
  [0, 1],
] as const;

/** The effects of each kind of blow on the picture. */
const BLOWS = {
  mely: { shake: 0.3, shiver: 1, chips: 14, leaves: 6 },
  gyenge: { shake: 0.15, shiver: 0.5, chips: 6, leaves: 2 },
};

/** A glade with one tree, and the axe that cuts it. Pixels; y grows downwards. */
export class ChopStage extends Szinpad2D {
  private readonly daypart: Daypart;
  private readonly specks: Specks;
  private torzs: Picture = element('canvas');
  /** The trunk with its notch. */
  private cutTrunk: Picture = this.torzs;
  private fejsze: Picture | undefined;

  /** The trunk's edges at the height of the cut, in pixels of its picture. */
  private edges: Edges = { left: 0, right: 0 };
  /** On the stage: the ground, the height of the cut, the trunk's left and right edge there, and the notch's depth. */
  private alj = 0;
  private cy = 0;
  private bal = 0;
  private jobb = 0;
  private depth = 0;
  /** The trunk as it is drawn. */
  private readonly trunk = { x: 0, y: 0, width: 0, height: 0 };

  /** The depth of the notch that is shown, as a share of a full one. */
  private melyseg = 0;
  private rezg = 0;
  private lendit: { t: number; talalat: Hit; melyseg: number; struck: boolean } | undefined;
  private dol: { t: number; kesz: () => void; landed: boolean } | undefined;

  constructor(host: HTMLElement, { daypart, fa, land, trunk, axe }: ChopView) {
    super(host, GLADE, land, () => drawnGlade(daypart));
    this.daypart = daypart;
    this.specks = new Specks(fa, daypart);
    this.load(
      trunk,
      (picture) => (this.torzs = szinez(picture, daypart)),
      () => drawnTrunk(fa),
    );
    this.load(axe, (picture) => (this.fejsze = szinez(picture, daypart)), drawnAxe);
  }

  /** Swings the axe. It lands a moment later, and the notch is then `melyseg` deep. */
  csap(talalat: Hit, melyseg: number): void {
    if (!this.dol) this.lendit = { t: 0, talalat, melyseg, struck: false };
  }

  /** Fells the tree, and calls `kesz` when it hits the ground. */
  kidol(kesz: () => void): void {
    this.dol ??= { t: 0, kesz, landed: false };
  }

  protected arrange(): void {
    const { W, H, torzs, trunk } = this;
    this.alj = clamp(this.fit.y(FOOT), 0.8 * H, 0.93 * H);
    // The trunk must reach past the top of the picture.
    const k = Math.max(clamp(0.26 * W, 80, 210) / torzs.width, (this.alj + 0.08 * H) / torzs.height);
    trunk.width = torzs.width * k;
    trunk.height = torzs.height * k;
    trunk.x = 0.4 * W - trunk.width / 2;
    trunk.y = this.alj - trunk.height;
    this.cy = this.alj - Math.max(0.5 * trunk.width, 0.1 * H);
    this.edges = edgesAt(torzs, (this.cy - trunk.y) / k);
    this.bal = trunk.x + this.edges.left * k;
    this.jobb = trunk.x + this.edges.right * k;
    this.cutNotch();
  }

  /** Cuts the notch into the picture of the trunk. */
  private cutNotch(): void {
    const { torzs, trunk, edges, daypart } = this;
    const k = trunk.width / torzs.width;
    const depth = notchDepth(edges, this.melyseg);
    this.cutTrunk = notched(torzs, (this.cy - trunk.y) / k, edges.right, depth, daypart);
    this.depth = depth * k;
  }

  protected rajzol(pen: CanvasRenderingContext2D, dt: number): void {
    this.rezg = Math.max(0, this.rezg - 4 * dt);
    const fallen = this.fall(dt);
    this.drawShade(pen, fallen);
    if (fallen === 0) this.drawTrunk(pen);
    else {
      this.drawStump(pen, fallen);
      this.drawTop(pen, fallen);
    }
    this.drawAxe(pen, dt);
    this.specks.step(pen, dt, this.alj - 4);
  }

  /** Advances the fall of the tree, and returns how far it leans to the left, in radians. */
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
      this.specks.leaves(-0.1 * this.W, 0.8 * this.W, Math.random() < 30 * dt ? 1 : 0);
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
    this.specks.litter(this.bal - 0.5 * this.W, this.bal, this.alj, 24);
    dol.kesz();
  }

  /** Draws the tree's shadow parallel to the painted ones. As the tree falls, only the stump's shadow remains. */
  private drawShade(pen: CanvasRenderingContext2D, fallen: number): void {
    const { alj, bal, jobb } = this;
    const thick = jobb - bal;
    const half = thick * (0.85 + 1.25 * Math.max(0, Math.cos(fallen)));
    pen.fillStyle = 'rgb(0 14 8 / 52%)';
    pen.beginPath();
    pen.ellipse(bal + half, alj - 0.12 * thick - 0.1 * half, half, 0.09 * thick, -0.1, 0, 2 * Math.PI);
    pen.fill();
  }

  private drawStump(pen: CanvasRenderingContext2D, fallen: number): void {
    const { W, H, cy } = this;
    pen.save();
    pen.beginPath();
    pen.rect(0, cy, W, H);
    pen.clip();
    this.drawTrunk(pen);
    pen.restore();
    sawnFace(pen, this.bal, this.jobb, cy, fallen, this.daypart);
  }

  /** The tree above the cut: it turns about the last wood that holds it, and slides from the stump to the ground. */
  private drawTop(pen: CanvasRenderingContext2D, fallen: number): void {
    const { dol, bal, jobb, cy, alj, trunk } = this;
    const gone = dol ? clamp((dol.t - CREAK - FALL) / FADE, 0, 1) : 0;
    if (gone === 1) return;
    pen.save();
    pen.globalAlpha = 1 - gone;
    pen.translate(bal, cy + (alj - cy) * MathUtils.smoothstep(fallen, 1, LYING));
    pen.rotate(-fallen);
    pen.translate(-bal, -cy);
    pen.save();
    pen.beginPath();
    pen.rect(trunk.x - trunk.width, trunk.y, 3 * trunk.width, cy - trunk.y);
    pen.clip();
    this.drawTrunk(pen);
    pen.restore();
    sawnFace(pen, bal, jobb, cy, fallen, this.daypart);
    pen.restore();
  }

  private drawTrunk(pen: CanvasRenderingContext2D): void {
    const { x, y, width, height } = this.trunk;
    const shiver = 3 * this.rezg * Math.sin(70 * this.t);
    pen.drawImage(this.cutTrunk, x + shiver, y, width, height);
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
    const struck = Math.atan2(vx, -vy) + Math.atan2(AXE.edge * wide, length);
    const comesDown = this.lendit && !this.lendit.struck;
    for (const [behind, strength] of comesDown ? TRAIL : TRAIL.slice(-1)) {
      pen.save();
      pen.globalAlpha = strength;
      pen.translate(handX, handY);
      pen.rotate(struck + Math.min(RAISED, up + behind));
      if (fejsze) pen.drawImage(fejsze, -AXE.grip * wide, -high, wide, high);
      pen.restore();
    }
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
    this.cutNotch();
    this.rezg = shiver;
    this.razas = Math.max(this.razas, shake);
    specks.chips(x, cy, chips);
    specks.leaves(0, 0.8 * this.W, leaves);
  }
}
