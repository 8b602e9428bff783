import { CONFIG } from '../../foundation/config/config';
import type { Landscape } from '../../foundation/config/config.activities';
import { hash, rng } from '../../foundation/rng';
import { activityDay, daySeed } from '../daily/day';
import type { Loot } from '../daily/loot';
import { jelzo } from '../daily/marker';

/** "le": push the lever down; "fel": pull it up. */
export type Stroke = 'le' | 'fel';

/** "jo": at the end of the swing; "gyenge": near it; "ures": at a wrong moment, so that the lever kicks back. */
export type Hit = 'jo' | 'gyenge' | 'ures';

/** Where a siding leaves the line. Until thrown, most switches lead to the track that the wagon doesn't take. */
export interface TrackSwitch {
  /** Metres from the start. */
  d: number;
  /** Whether the wagon takes the siding. */
  kitero: boolean;
  /** The siding is on the left (-1) or on the right (1). */
  oldal: -1 | 1;
  /** Whether the switch now leads the hand-car to the siding. */
  allas: boolean;
  /** Whether the wagon has passed the switch. */
  athaladt: boolean;
  /** The value of `allas` when the hand-car reached the switch. */
  dontes: boolean | undefined;
}

/** One chase. Metres and seconds. */
export interface HandcarRun {
  t: number;
  /** The time that is left. */
  ido: number;
  /** The positions of the hand-car's front and of the wagon, and the speeds of both. */
  sp: number;
  sw: number;
  v: number;
  vw: number;
  /** How good the rhythm is, from 0 to 1. */
  q: number;
  /** Swings of the lever so far, each down and up again. */
  fazis: number;
  /** The stroke that the lever waits for, and whether it was made. */
  vege: Stroke | undefined;
  nyomta: boolean;
  /** Good strokes in a row. */
  sorozat: number;
  /** Strokes at a wrong moment. */
  visszautott: number;
  eso: boolean;
  valtok: TrackSwitch[];
  /** Switches that the hand-car took the wrong way. */
  rossz: number;
  /** "hajt": the chase is on; "elkapta": the wagon is caught; "elgurult": it got away. */
  allapot: 'hajt' | 'elkapta' | 'elgurult';
}

const TAJAK: readonly Landscape[] = ['volgy', 'hegy', 'to', 'mezo'];

const cfg = () => CONFIG.handcar;

export const { allapot, jegyezKesz, jegyezBukas } = activityDay('handcar', () => cfg().retryMin);

export const allomas = (type: string): boolean => cfg().enabled && cfg().types.some((station) => station === type);

export const mag = (place: string, now?: number): number => daySeed('hajtany', place, cfg().forcedSeed, now);

/** The landscape of the day. */
export const taj = (seed: number): Landscape =>
  TAJAK[Math.floor(rng(hash(`hajtany|taj|${seed}`))() * TAJAK.length)] ?? 'volgy';

export function valtok(seed: number): TrackSwitch[] {
  const { at, flip } = cfg().switches;
  const draw = rng(hash(`hajtany|valtok|${seed}`));
  return at.map((d) => {
    const kitero = draw() < 0.5;
    const oldal = draw() < 0.5 ? -1 : 1;
    const allas = draw() < flip ? !kitero : kitero;
    return { d, kitero, oldal, allas, athaladt: false, dontes: undefined };
  });
}

export function kezd({ eso, seed }: { eso: boolean; seed: number }): HandcarRun {
  const { seconds, gap, wagon } = cfg();
  return {
    t: 0,
    ido: seconds,
    sp: 0,
    sw: gap,
    v: 0,
    vw: wagon.v0,
    q: 0,
    // The lever begins halfway down.
    fazis: 0.25,
    vege: undefined,
    nyomta: false,
    sorozat: 0,
    visszautott: 0,
    eso,
    valtok: valtok(seed),
    rossz: 0,
    allapot: 'hajt',
  };
}

/** Where the lever is: 0 at the top, 1 at the bottom. */
export const kar = jelzo;

/** How far the lever is from the end of its swing at which this stroke is due. */
const away = ({ fazis }: HandcarRun, stroke: Stroke): number => (stroke === 'le' ? kar(fazis) : 1 - kar(fazis));

/** Whether the stroke that the lever waits for would be a good one now. */
export const isGolden = (run: HandcarRun): boolean =>
  run.vege !== undefined && !run.nyomta && away(run, run.vege) <= cfg().zone;

/** Seconds that half a swing takes at this speed. */
function lenges(v: number): number {
  const { swing, vmax } = cfg();
  return swing[0] + (swing[1] - swing[0]) * Math.min(1, v / vmax);
}

/** Updates the rhythm after a stroke, or after a missed one. `value`: how good the stroke was, from 0 to 1. */
const jegyez = (run: HandcarRun, value: number): void => void (run.q += (value - run.q) * cfg().alpha);

/** The switch that the player can throw now. */
export const aktivValto = ({ valtok: all, sp }: HandcarRun): TrackSwitch | undefined =>
  all.find(({ d, athaladt, dontes }) => dontes === undefined && athaladt && d > sp && d - sp <= cfg().switches.reach);

/** Throws the switch that can be thrown now, if there is one, and returns it. */
export function valt(run: HandcarRun): TrackSwitch | undefined {
  const next = run.allapot === 'hajt' ? aktivValto(run) : undefined;
  if (next) next.allas = !next.allas;
  return next;
}

/** Whether `kie`, the hand-car or the wagon, is on a siding at this point of the line. */
export function vagany({ valtok: all }: HandcarRun, s: number, kie: 'hajtany' | 'csille'): boolean {
  const here = all.find(({ d }) => d <= s && s < d + cfg().switches.length);
  if (!here) return false;
  return kie === 'csille' ? here.kitero : (here.dontes ?? here.allas);
}

/** Lets `dt` seconds pass. Returns the switch that the hand-car passed, if any, and whether it followed the wagon. */
export function lep(run: HandcarRun, dt: number): { valto?: { d: number; jo: boolean } } {
  if (run.allapot !== 'hajt' || !(dt > 0)) return {};
  run.t += dt;
  run.ido = Math.max(0, run.ido - dt);
  swing(run, dt);
  const from = run.sp;
  drive(run, dt);
  const valto = passSwitches(run, from);
  decide(run);
  return valto ? { valto } : {};
}

function swing(run: HandcarRun, dt: number): void {
  run.fazis += dt / (2 * lenges(run.v));
  const reach = cfg().zone + cfg().edge;
  const vege = away(run, 'le') <= reach ? 'le' : away(run, 'fel') <= reach ? 'fel' : undefined;
  if (vege === run.vege) return;
  if (run.vege && !run.nyomta) {
    jegyez(run, 0);
    run.sorozat = 0;
  }
  run.vege = vege;
  run.nyomta = false;
}

function drive(run: HandcarRun, dt: number): void {
  const { vmax, curve, rain, tau, wagon } = cfg();
  const target = vmax * run.q ** curve * (run.eso ? rain.speed : 1);
  run.v += (target - run.v) * Math.min(1, dt / tau[target > run.v ? 0 : 1]);
  run.sp += run.v * dt;
  run.vw = Math.min(wagon.vmax, run.vw + wagon.accel * dt);
  run.sw += run.vw * dt;
}

function passSwitches(run: HandcarRun, from: number): { d: number; jo: boolean } | undefined {
  let passed;
  for (const one of run.valtok) {
    one.athaladt ||= run.sw >= one.d;
    if (one.dontes !== undefined || from >= one.d || run.sp < one.d) continue;
    one.dontes = one.allas;
    const jo = one.allas === one.kitero;
    passed = { d: one.d, jo };
    if (jo) continue;
    run.rossz += 1;
    run.v *= cfg().switches.wrongSpeed;
  }
  return passed;
}

function decide(run: HandcarRun): void {
  const { sp, sw, ido } = run;
  const sameTrack = vagany(run, sp, 'hajtany') === vagany(run, sw, 'csille');
  if (sw - sp <= cfg().catchAt && sameTrack) run.allapot = 'elkapta';
  else if (sw - sp >= cfg().lostGap || ido === 0) run.allapot = 'elgurult';
}

/** Moves the lever. Each end of its swing takes one stroke. */
export function nyom(run: HandcarRun, irany: Stroke): Hit {
  if (run.allapot !== 'hajt') return 'ures';
  if (run.vege !== irany || run.nyomta) {
    run.visszautott += 1;
    run.sorozat = 0;
    run.v = Math.max(0, run.v - cfg().kick);
    jegyez(run, 0);
    return 'ures';
  }
  const good = isGolden(run);
  run.nyomta = true;
  run.sorozat = good ? run.sorozat + 1 : 0;
  jegyez(run, good ? 1 : cfg().weak);
  return good ? 'jo' : 'gyenge';
}

/** The loot of a caught wagon. All players have the same `seed` at a place on one day, so only their chase matters. */
export function zsakmany({ ido, rossz, visszautott }: HandcarRun, seed: number): Loot {
  const { loot, seconds } = cfg();
  const draw = rng(hash(`hajtany|zsakmany|${seed}`));
  const hibatlan = rossz === 0 && visszautott === 0;
  const more = hibatlan ? loot.perfect : 1;
  const [least, most] = loot.ercko;
  const ore = Math.round(least + (most - least) * Math.min(1, ido / (0.5 * seconds)));
  const targyak: Loot['targyak'] = { ercko: Math.ceil(ore * more) };
  for (const item of ['asvany', 'kristaly', 'dragako'] as const) if (draw() < loot[item]) targyak[item] = 1;
  return { targyak, xp: Math.round((loot.xp[0] + ido * loot.xp[1]) * more), hibatlan };
}
