import { MathUtils } from 'three';
import type { Daypart } from '../../foundation/config/types';
import { element } from '../../foundation/page/element';
import { type Picture, szinez } from '../../stages/flat/pictures';
import { Szinpad2D } from '../../stages/flat/szinpad2d';
import type { Hit } from './aratas';
import { Chaff } from './chaff';
import { CUT, REST, scytheAngle } from './scythe';
import { drawnField, drawnScythe, drawnSheaf, drawnWheat } from './standins';
import { BEYOND, lastStalks, wheatBand } from './wheat';

const { smoothstep } = MathUtils;

export interface HarvestView {
  daypart: Daypart;
  rendek: number;
  szeles: boolean;
  /** Addresses of the pictures. */
  land: string;
  scythe: string;
  sheaf: string;
  wheat: string;
}

/** Where the field's horizon lies: in the picture, and where the stage should show it. */
const FIELD = { fy: 0.4, horizontCel: 0.34 };
const STUBBLE: Record<Daypart, string> = { day: '#b8903c', dusk: '#7c6040', night: '#4a4434' };
/** Seconds that a row takes to fall, and the radians by which it then leans to the left. */
const FALL = 0.45;
const FALLEN = 1.4;
/** The swath's height as a share of the standing wheat's. */
const SWATH = 0.27;
/** How far the wheat sways, as a share of its height. */
const SWAY = { calm: 0.035, windy: 0.09 };
/** The sheaves: seconds between two, seconds to rise, the height as a share of the wheat's, and the rows in each. */
const SHEAF = { gap: 0.12, rise: 0.35, height: 0.78, rows: 2 };
/** The foot of the scythe's handle: its place in the picture's width, and on the stage. */
const HANDLE = { grip: 0.22, x: 0.86, y: 1.03 };
/** Seconds that the picture shakes. */
const SHAKES: Record<Hit, number> = { jo: 0.06, ferde: 0.1, megakad: 0.14 };

/** A field of ripe wheat in rows, and the scythe that reaps them from the left. Pixels; y grows downwards. */
export class HarvestStage extends Szinpad2D {
  private readonly view: HarvestView;
  private readonly chaff = new Chaff();
  private sor: Picture = element('canvas');
  private kasza: Picture | undefined;
  private keve: Picture | undefined;

  /** The band of wheat across the stage and beyond both sides. */
  private sav: Picture = this.sor;
  /** The edge of the standing wheat, where the scythe went last. */
  private szel: Picture | undefined;
  /** The height of the wheat, the ground, and the width of a row. */
  private bh = 1;
  private alap = 1;
  private seg = 1;

  /** Seconds since each reaped row began to fall. */
  private readonly dol: number[] = [];
  private lendit: { t: number; talalat: Hit; struck: boolean } | undefined;
  /** Seconds since the first sheaf began to rise. */
  private kevek: number | undefined;

  constructor(host: HTMLElement, view: HarvestView) {
    super(host, FIELD, view.land, () => drawnField(view.daypart));
    this.view = view;
    const { daypart } = view;
    this.load(view.wheat, (picture) => (this.sor = szinez(picture, daypart)), drawnWheat);
    this.load(view.scythe, (picture) => (this.kasza = szinez(picture, daypart)), drawnScythe);
    this.load(view.sheaf, (picture) => (this.keve = szinez(picture, daypart)), drawnSheaf);
  }

  /** Swings the scythe; `levagott` is the number of rows that are then reaped. */
  suhint(talalat: Hit, levagott: number): void {
    this.lendit = { t: 0, talalat, struck: false };
    this.razas = Math.max(this.razas, SHAKES[talalat]);
    while (this.dol.length < Math.min(levagott, this.view.rendek)) this.dol.push(0);
    this.trim();
  }

  /** The work is done: sheaves rise where the rows stood. */
  vege(): void {
    this.kevek ??= 0;
  }

  protected arrange(): void {
    const { W, H } = this;
    this.bh = Math.max(110, 0.42 * H);
    this.alap = H + 0.03 * this.bh;
    this.seg = W / this.view.rendek;
    this.sav = wheatBand(this.sor, W / this.bh);
    this.trim();
  }

  /** Gives the standing wheat an edge of stalks and ears. */
  private trim(): void {
    const { sav, dol, seg, bh } = this;
    this.szel = dol.length > 0 ? lastStalks(sav, ((dol.length * seg) / bh + BEYOND) * sav.height) : undefined;
  }

  protected rajzol(pen: CanvasRenderingContext2D, dt: number): void {
    this.drawStubble(pen);
    this.dol.forEach((t, row) => {
      this.drawReaped(pen, row, t / FALL);
      this.dol[row] = t + dt;
    });
    this.drawStanding(pen);
    if (this.kevek === undefined) this.drawScythe(pen, dt);
    else this.drawSheaves(pen, (this.kevek += dt));
    this.chaff.step(pen, dt, this.view.daypart);
  }

  private drawStubble(pen: CanvasRenderingContext2D): void {
    const { bh, alap, seg, dol } = this;
    pen.strokeStyle = STUBBLE[this.view.daypart];
    pen.lineWidth = 1.4;
    pen.beginPath();
    for (let x = 2; x < dol.length * seg; x += 4) {
      pen.moveTo(x, alap);
      pen.lineTo(x + 1, alap - bh * (0.07 + 0.04 * ((x * 7.13) % 1)));
    }
    pen.stroke();
  }

  /** A row falls as a slice of the wheat, and becomes the swath that lies there. */
  private drawReaped(pen: CanvasRenderingContext2D, row: number, fallen: number): void {
    const { bh, alap, seg } = this;
    const x = row * seg;
    pen.globalAlpha = Math.min(1, fallen ** 2);
    this.drawWheat(pen, x, seg, x - 0.15 * seg, 1.15 * seg, SWATH * bh);
    pen.globalAlpha = 1;
    if (fallen >= 1) return;
    pen.save();
    pen.globalAlpha = 1 - fallen ** 4;
    pen.translate(x, alap);
    pen.rotate(-FALLEN * fallen ** 2);
    pen.translate(-x, -alap);
    this.drawWheat(pen, x, seg);
    pen.restore();
  }

  /** All rows that still stand sway as one. */
  private drawStanding(pen: CanvasRenderingContext2D): void {
    const { W, t, bh, alap, seg, dol, view, szel } = this;
    if (dol.length === view.rendek) return;
    const far = view.szeles ? SWAY.windy : SWAY.calm;
    const lean = far * (Math.sin(1.3 * t) + 0.3 * Math.sin(2.9 * t));
    const left = dol.length ? dol.length * seg : -BEYOND * bh;
    pen.save();
    pen.transform(1, 0, lean, 1, -lean * alap, 0);
    this.drawWheat(pen, left, W + BEYOND * bh - left);
    if (szel) {
      const wide = (szel.width * bh) / szel.height;
      pen.drawImage(szel, left - wide, alap - bh, wide, bh);
    }
    pen.restore();
  }

  /** Draws the part of the band that begins at `from`: where it grows, or on the ground at `x` in another size. */
  private drawWheat(
    pen: CanvasRenderingContext2D,
    from: number,
    width: number,
    x = from,
    wide = width,
    high = this.bh,
  ): void {
    const { sav, bh, alap } = this;
    const k = sav.height / bh;
    pen.drawImage(sav, (from + BEYOND * bh) * k, 0, width * k, sav.height, x, alap - high, wide, high);
  }

  /** One sheaf for every two reaped rows; they rise one after another. */
  private drawSheaves(pen: CanvasRenderingContext2D, since: number): void {
    const { bh, alap, seg, dol, keve } = this;
    if (!keve) return;
    for (let row = 0, n = 0; row < dol.length; row += SHEAF.rows, n++) {
      const grown = smoothstep((since - SHEAF.gap * n) / SHEAF.rise, 0, 1);
      const high = SHEAF.height * bh * (0.7 + 0.3 * grown);
      const wide = (high * keve.width) / keve.height;
      const middle = (row + Math.min(SHEAF.rows, dol.length - row) / 2) * seg;
      pen.globalAlpha = grown;
      pen.drawImage(keve, middle - wide / 2, alap - 0.02 * bh - high, wide, high);
    }
    pen.globalAlpha = 1;
  }

  private drawScythe(pen: CanvasRenderingContext2D, dt: number): void {
    const { W, H, kasza } = this;
    const angle = this.swing(dt);
    if (!kasza) return;
    const high = Math.min(0.62 * H, 1.1 * W);
    const wide = (high * kasza.width) / kasza.height;
    pen.save();
    pen.translate(HANDLE.x * W, HANDLE.y * H);
    pen.rotate(angle);
    // The scythe was painted with its blade to the right.
    pen.scale(-1, 1);
    pen.drawImage(kasza, -HANDLE.grip * wide, -high, wide, high);
    pen.restore();
  }

  /** Advances the swing of the scythe, and returns its angle. */
  private swing(dt: number): number {
    const { lendit, H, bh, seg, dol } = this;
    if (!lendit) return REST;
    lendit.t += dt;
    if (!lendit.struck && lendit.t >= CUT) {
      lendit.struck = true;
      if (lendit.talalat !== 'megakad') this.chaff.rise((dol.length - 1) * seg, H - 0.8 * bh, seg, 0.4 * bh);
    }
    const angle = scytheAngle(lendit.t, lendit.talalat);
    if (angle === undefined) this.lendit = undefined;
    return angle ?? REST;
  }
}
