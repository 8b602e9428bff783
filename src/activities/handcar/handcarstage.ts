import { MathUtils } from 'three';
import { CONFIG } from '../../foundation/config/config';
import type { Landscape } from '../../foundation/config/config.activities';
import type { Daypart } from '../../foundation/config/types';
import { wantsLessMotion } from '../../foundation/device/effects';
import { PLANTS } from '../../stages/flat/inked';
import { canvasOf, type Picture, szinez } from '../../stages/flat/pictures';
import { Szinpad2D } from '../../stages/flat/szinpad2d';
import { inLight } from '../../stages/scenery/pictures';
import { type HandcarRun, type Hit, isGolden, kar, taj, vagany } from './hajtany';
import { Lever } from './lever';
import { gorbulet, kellekek, kiteroEltol, type Prop, sidingNear, type PlacedProp } from './line';
import { bandColour, kever, type Rgb, rgb, type Shades, shadesOf } from './shades';
import { drawMilepost, drawStand } from './signs';
import { drawnPanorama, drawnWagon } from './standins';
import { drawTracks, tracksOf } from './track';
import { HORIZON, PIECES, SZEG, LineView } from './view';

const { smoothstep } = MathUtils;
type Pen = CanvasRenderingContext2D;

export interface HandcarView {
  daypart: Daypart;
  /** The chase itself, not a copy: each frame shows its present state. */
  run: Readonly<HandcarRun>;
  seed: number;
}

/** The brightness of things that are drawn by code. The painted landscapes already have the light of the hour. */
const NAPSZAK_FENY: Record<Daypart, number> = { day: 1, dusk: 0.62, night: 0.34 };
/** The strength of the hand-car's lamp. */
const LAMP: Record<Daypart, number> = { day: 0, dusk: 0.3, night: 0.55 };
/** The colour of the ground until the painted land has loaded and gives its own. */
const TAJ_FU: Record<Landscape, Rgb> = {
  volgy: [86, 116, 56],
  hegy: [104, 114, 78],
  to: [84, 118, 70],
  mezo: [150, 128, 70],
};
const HAZE: Rgb = [200, 210, 215];

/** Heights in metres. */
const KELLEK_M: Record<Prop, number> = { fenyofa: 8, lombosfa: 7, bokor: 1.3, szikla: 1.5 };
/** The mileposts: metres between them, and from the line (`lat`). */
const MILE = { every: 25, lat: 2.3 };
/** The stand of a switch: metres before the switch, and from the line. */
const STAND = { before: 3, lat: 2.4 };
const WAGON_M = 1.3;
/** Metres over which things come out of the haze. */
const FADE = [120, 165] as const;
/** How far the picture may shake, in pixels, and therefore how much is drawn beyond its edges. */
const MARGIN = 20;

/** Something that stands beside the line. */
interface Sight {
  s: number;
  lat: number;
  draw: (pen: Pen, x: number, y: number, metre: number) => void;
}

/** The line as the player sees it from the hand-car, with the wagon ahead. */
export class HandcarStage extends Szinpad2D {
  private readonly run: Readonly<HandcarRun>;
  private readonly light: number;
  private readonly lamp: number;
  private readonly fy: number;
  private readonly curve: (s: number) => number;
  private readonly view: LineView;
  private readonly tracks: ReturnType<typeof tracksOf>;
  private readonly lever: Lever;
  /** In the order of their distance, the farthest last. */
  private readonly sights: readonly Sight[];
  private readonly kepek: Partial<Record<Prop, Picture>> = {};
  private csille: Picture | undefined;
  /** The painted land, and a copy in the size that is drawn: scaling it in each frame would be slow. */
  private korkep: Picture | undefined;
  private far: Picture | undefined;
  /** The colours of the land and of the air at the horizon. */
  private fu: Rgb;
  private kod: Rgb;
  private shades: Shades | undefined;
  /** How far the distant scenery has scrolled, in pixels. */
  private eltolas = 0;

  constructor(host: HTMLElement, { daypart, run, seed }: HandcarView) {
    const land = taj(seed);
    const { korkep, tajak, csille, kellek } = CONFIG.handcar.art;
    super(host, { ...tajak[land], horizontCel: HORIZON });
    this.run = run;
    this.light = NAPSZAK_FENY[daypart];
    this.lamp = LAMP[daypart];
    this.fy = tajak[land].fy;
    this.fu = kever([0, 0, 0], TAJ_FU[land], this.light);
    this.kod = kever(this.fu, kever([0, 0, 0], HAZE, this.light), 0.45);
    this.curve = gorbulet(seed);
    this.view = new LineView(this.curve);
    this.tracks = tracksOf(run.valtok);
    this.lever = new Lever(Math.max(0.7, this.light));
    this.sights = this.sightsOf(kellekek(seed, land, run.valtok));
    const takeLand = (picture: Picture) => {
      this.korkep = picture;
      this.fu = bandColour(picture, Math.min(0.96, this.fy + 0.14), 1) ?? this.fu;
      this.kod = bandColour(picture, this.fy - 0.025, this.fy + 0.015) ?? this.kod;
    };
    this.load(inLight(`${korkep}-${land}`, daypart), takeLand, () =>
      drawnPanorama(land, this.fy, rgb(TAJ_FU[land]), daypart),
    );
    this.load(csille, (picture) => (this.csille = szinez(picture, daypart)), drawnWagon);
    for (const [kind, address] of Object.entries(kellek) as [Prop, string][]) {
      this.load(address, (picture) => (this.kepek[kind] = szinez(picture, daypart)), PLANTS[kind]);
    }
  }

  /** The lever answers to a stroke. */
  mozdul(hit: Hit): void {
    this.lever.mozdul(hit);
    if (hit === 'ures') this.raz(0.12);
  }

  /** Shakes the picture for at least so many seconds. */
  raz(seconds: number): void {
    this.razas = Math.max(this.razas, seconds);
  }

  private sightsOf(standing: readonly PlacedProp[]): Sight[] {
    const { valtok } = this.run;
    const props = standing.map(({ s, lat, k, tukor }) => ({
      s,
      lat,
      draw: (pen: Pen, x: number, y: number, metre: number) => {
        const picture = this.kepek[k];
        if (picture) drawStanding(pen, picture, x, y, KELLEK_M[k] * metre * (picture.width / picture.height), tukor);
      },
    }));
    const stands = valtok.map((one) => ({
      s: one.d - STAND.before,
      lat: -one.oldal * STAND.lat,
      draw: (pen: Pen, x: number, y: number, metre: number) => drawStand(pen, x, y, metre, one, this.W, this.t),
    }));
    const posts = Array.from({ length: 50 }, (_, i) => {
      const s = i * MILE.every;
      // The milepost stands on the side where there is no siding.
      const lat = -(sidingNear(valtok, s)?.oldal ?? -1) * MILE.lat;
      return { s, lat, draw: (pen: Pen, x: number, y: number, m: number) => drawMilepost(pen, x, y, m, this.light) };
    });
    return [...props, ...stands, ...posts].toSorted((a, b) => a.s - b.s);
  }

  protected arrange(): void {
    this.view.fit(this.W, this.H);
    this.shades = undefined;
    this.far = this.korkep && this.shrunk(this.korkep);
  }

  /** Scales the painted land so that it covers the sky and is wide enough to scroll sideways. */
  private shrunk(land: Picture): Picture {
    const scale =
      Math.max((this.view.hor + MARGIN) / (this.fy * land.height), (1.5 * this.W) / land.width) * this.sharpness;
    const canvas = canvasOf(Math.round(land.width * scale), Math.round(land.height * scale));
    canvas.getContext('2d', { alpha: false })?.drawImage(land, 0, 0, canvas.width, canvas.height);
    return canvas;
  }

  protected rajzol(pen: Pen, dt: number): void {
    const { view, run, W, H } = this;
    const shades = (this.shades ??= shadesOf(pen, view, this.fu, this.kod, this.light));
    const isOn = run.allapot === 'hajt';
    view.lookFrom(run.sp, this.ownTrack);
    const shake = isOn && !wantsLessMotion() ? Math.min(1, run.v / CONFIG.handcar.vmax) : 0;
    view.bob = shake * (0.6 * Math.sin(17 * this.t) + 0.5 * Math.sin(7.3 * this.t));

    this.drawLand(pen, dt);
    this.drawGround(pen, shades);
    drawTracks(pen, view, this.tracks, shades);
    this.drawSights(pen);
    if (this.lamp) this.shine(pen);
    const isDue = isOn && run.vege !== undefined && !run.nyomta;
    this.lever.draw(pen, W, H, dt, kar(run.fazis), isDue ? (isGolden(run) ? 0.95 : 0.4) : 0);
  }

  private readonly ownTrack = (s: number): number => this.latOf(s, 'hajtany');

  /** Metres from the line to the track of `who`, the hand-car or the wagon. */
  private latOf(s: number, who: 'hajtany' | 'csille'): number {
    const siding = vagany(this.run, s, who) && sidingNear(this.run.valtok, s);
    return siding ? kiteroEltol(siding, s) : 0;
  }

  /** The painted land slides aside in the curves, and back on the straight. */
  private drawLand(pen: Pen, dt: number): void {
    const { far, view, run, W, H, fy } = this;
    const bend = this.curve(run.sp);
    this.eltolas -= 1.2 * run.v * bend * view.f * dt;
    this.eltolas *= 0.985 ** (60 * dt * (bend === 0 ? 1 : 0.15));
    if (!far) {
      const sky = pen.createLinearGradient(0, 0, 0, view.hor);
      sky.addColorStop(0, rgb([70, 110, 160], this.light));
      sky.addColorStop(1, rgb(this.kod));
      pen.fillStyle = sky;
      pen.fillRect(-MARGIN, -MARGIN, W + 2 * MARGIN, H);
      return;
    }
    const [wide, high] = [far.width / this.sharpness, far.height / this.sharpness];
    const room = (wide - W) / 2;
    const within = (x: number) => MathUtils.clamp(x, MARGIN - room, room - MARGIN);
    this.eltolas = within(this.eltolas);
    pen.drawImage(far, within(this.eltolas - view.aside) - room, view.hor - fy * high, wide, high);
  }

  /** Stripes across the ground come towards the viewer, so that the speed shows. */
  private drawGround(pen: Pen, { ground, stripe }: Shades): void {
    const { view, W, H } = this;
    const fill = (from: number, to: number) => pen.fillRect(-MARGIN, from, W + 2 * MARGIN, to - from);
    pen.fillStyle = ground;
    fill(view.hor - 1, H + MARGIN);
    pen.fillStyle = stripe;
    const odd = view.first % 2 === 0 ? 1 : 0;
    for (let k = view.first + odd; k < view.first + PIECES; k += 2) fill(view.y(k * SZEG), view.y((k - 1) * SZEG));
    const haze = pen.createLinearGradient(0, view.hor - 0.035 * H, 0, view.hor + 0.049 * H);
    const [r, g, b] = this.kod;
    for (const [at, strength] of [
      [0, 0],
      [0.42, 0.75],
      [1, 0],
    ] as const)
      haze.addColorStop(at, `rgb(${r} ${g} ${b} / ${strength})`);
    pen.fillStyle = haze;
    fill(view.hor - 0.035 * H, view.hor + 0.049 * H);
  }

  /** Draws the wagon and everything that stands beside the line, the farthest first. */
  private drawSights(pen: Pen): void {
    const { view, run, sights } = this;
    let wagonWaits = true;
    for (let i = sights.length - 1; i >= 0; i--) {
      const sight = sights[i];
      if (!sight || !view.sees(sight.s)) continue;
      if (wagonWaits && sight.s < run.sw) {
        this.drawWagon(pen);
        wagonWaits = false;
      }
      const { s, lat } = sight;
      pen.globalAlpha = 1 - smoothstep(view.depth(s), ...FADE);
      sight.draw(pen, view.x(s, lat), view.y(s), view.scale(s));
    }
    if (wagonWaits) this.drawWagon(pen);
    pen.globalAlpha = 1;
  }

  private drawWagon(pen: Pen): void {
    const { view, run, csille } = this;
    const { sw } = run;
    const metre = view.scale(sw);
    const [wide, high] = [WAGON_M * metre, (WAGON_M * metre * (csille?.height ?? 4)) / (csille?.width ?? 5)];
    const jolt = run.allapot === 'elkapta' ? 0 : 0.012 * metre * Math.sin(23 * this.t);
    const [x, y] = [view.x(sw, this.latOf(sw, 'csille')), view.y(sw) + jolt];
    pen.globalAlpha = 1 - smoothstep(view.depth(sw), ...FADE);
    if (csille) drawStanding(pen, csille, x, y, wide);
    if (this.lamp) glow(pen, x, y - high + 0.12 * wide, MathUtils.clamp(0.07 * metre, 1.5, 7));
  }

  /** The hand-car's own lamp lights the line before it. */
  private shine(pen: Pen): void {
    const { W, H, lamp, view } = this;
    const light = pen.createRadialGradient(W / 2, 0.98 * H, 0, W / 2, 0.98 * H, 0.62 * H);
    light.addColorStop(0, rgb([255, 190, 110], lamp));
    light.addColorStop(0.5, rgb([255, 170, 90], 0.45 * lamp));
    light.addColorStop(1, '#000');
    // This mode leaves black parts black. Light that is simply added would cover the wagon like mist.
    pen.globalCompositeOperation = 'color-dodge';
    pen.fillStyle = light;
    pen.fillRect(-MARGIN, view.hor, W + 2 * MARGIN, H);
    pen.globalCompositeOperation = 'source-over';
  }
}

/** Draws a picture that stands on this point of the ground. */
function drawStanding(pen: Pen, picture: Picture, x: number, y: number, wide: number, mirrored = false): void {
  const high = (wide * picture.height) / picture.width;
  pen.save();
  pen.translate(x, y + 0.02 * high);
  if (mirrored) pen.scale(-1, 1);
  pen.drawImage(picture, -wide / 2, -high, wide, high);
  pen.restore();
}

/** Draws the wagon's red lamp. */
function glow(pen: Pen, x: number, y: number, radius: number): void {
  const light = pen.createRadialGradient(x, y, 0, x, y, 6 * radius);
  light.addColorStop(0, 'rgb(255 80 50 / 90%)');
  light.addColorStop(0.25, 'rgb(255 60 40 / 35%)');
  light.addColorStop(1, 'rgb(255 60 40 / 0)');
  pen.globalCompositeOperation = 'lighter';
  pen.fillStyle = light;
  pen.fillRect(x - 6 * radius, y - 6 * radius, 12 * radius, 12 * radius);
  pen.globalCompositeOperation = 'source-over';
  pen.fillStyle = '#ffd0b0';
  pen.beginPath();
  pen.arc(x, y, radius, 0, 2 * Math.PI);
  pen.fill();
}
