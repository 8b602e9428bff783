import { CONFIG } from '../../foundation/config/config';
import { type DayStatus, dayRecord, readDone, statusAt, withDone } from '../../foundation/day';
import { hash, rng } from '../../foundation/rng';
import { daySeed } from '../daily/day';
import type { Loot } from '../daily/loot';
import { jelzo } from '../daily/marker';

/** "jo": a clean row; "ferde": a crooked one, which falls too; "megakad": the scythe gets stuck. */
export type Hit = 'jo' | 'ferde' | 'megakad';

/** One field and its reaper. */
export interface HarvestRun {
  rendek: number;
  /** Rows that are reaped. */
  levagott: number;
  suhintas: number;
  /** Clean swings in a row: the present streak, and the longest one. */
  sorozat: number;
  maxSorozat: number;
  /** Whether every swing so far was clean. */
  hibatlan: boolean;
  /**
   * Half the width of the gold band, where a cut is clean, and the width of the band on each side of it, where a cut is
   * crooked. Both are shares of the meter.
   */
  zona: number;
  szel: number;
  /** Full swings of the marker in a second. */
  sebesseg: number;
  /** Whether the wind makes the marker's speed uneven. */
  szeles: boolean;
  fazis: number;
  /** Seconds since the start, and until the end. */
  t: number;
  ido: number;
  /** "kesz": every row is reaped; "lejart": the time is up. */
  allapot: 'arat' | 'kesz' | 'lejart';
}

export interface StrikeResult {
  talalat: Hit;
  allapot: HarvestRun['allapot'];
}

const cfg = () => CONFIG.harvest;

const day = dayRecord({ name: 'harvest', read: readDone });

export const allapot = (place: string, now?: number): DayStatus => statusAt(day.get(now), place, now);

export const jegyezKesz = (place: string, now?: number): void => day.set(withDone(day.get(now), place), now);

export const mezo = (type: string): boolean => cfg().enabled && cfg().types.some((field) => field === type);

export const mag = (place: string, now?: number): number => daySeed('aratas', place, cfg().forcedSeed, now);

/** `szel` is the wind's speed in km/h. */
export function kezd({ eso, szel }: { eso: boolean; szel: number }): HarvestRun {
  const { rows, seconds, speed, zone, edge, wind, rain } = cfg();
  return {
    rendek: rows,
    levagott: 0,
    suhintas: 0,
    sorozat: 0,
    maxSorozat: 0,
    hibatlan: true,
    zona: eso ? zone * rain.zone : zone,
    szel: edge,
    sebesseg: speed,
    szeles: szel >= wind.kmh,
    fazis: 0,
    t: 0,
    ido: seconds,
    allapot: 'arat',
  };
}

/** Lets `dt` seconds pass. */
export function lep(run: HarvestRun, dt: number): void {
  if (run.allapot !== 'arat') return;
  run.t += dt;
  const gust = run.szeles ? cfg().wind.jitter * Math.sin(1.7 * run.t) * Math.sin(0.63 * run.t + 1) : 0;
  run.fazis += dt * run.sebesseg * (1 + gust);
  run.ido = Math.max(0, run.ido - dt);
  if (run.ido === 0) run.allapot = 'lejart';
}

/** Swings the scythe; how well depends on where the marker is now. */
export function suhint(run: HarvestRun): StrikeResult {
  if (run.allapot !== 'arat') return { talalat: 'megakad', allapot: run.allapot };
  const off = Math.abs(jelzo(run.fazis) - 0.5);
  const talalat = off <= run.zona ? 'jo' : off <= run.zona + run.szel ? 'ferde' : 'megakad';
  run.suhintas += 1;
  run.hibatlan &&= talalat === 'jo';
  run.sorozat = talalat === 'jo' ? run.sorozat + 1 : 0;
  run.maxSorozat = Math.max(run.maxSorozat, run.sorozat);
  if (talalat !== 'megakad') run.levagott += 1;
  if (run.levagott >= run.rendek) run.allapot = 'kesz';
  return { talalat, allapot: run.allapot };
}

/** The loot of the reaped rows. All players have the same `seed` at a place on one day, so only their swings matter. */
export function zsakmany({ rendek, levagott, maxSorozat, hibatlan }: HarvestRun, seed: number): Loot {
  if (levagott === 0) return { targyak: {}, xp: 0, hibatlan: false };
  const { loot } = cfg();
  const draw = rng(hash(`aratas|zsakmany|${seed}`));
  const flawless = hibatlan && levagott >= rendek;
  const more = flawless ? loot.perfect : 1;
  const wheat = Math.max(1, Math.round(levagott * loot.buzaPerRow)) + (maxSorozat >= loot.comboFor ? 1 : 0);
  const targyak: Loot['targyak'] = { buza: Math.ceil(wheat * more) };
  if (levagott >= rendek / 2) {
    for (const item of ['szena', 'gabonamag', 'ritkaMag'] as const) if (draw() < loot[item]) targyak[item] = 1;
  }
  const [start, perRow] = loot.xp;
  return { targyak, xp: Math.round((start + levagott * perRow) * more), hibatlan: flawless };
}
