import { CONFIG } from '../../foundation/config/config';
import type { TreeKind } from '../../foundation/config/config.activities';
import { hash, rng, roll } from '../../foundation/rng';
import { activityDay, daySeed } from '../daily/day';
import type { Loot } from '../daily/loot';
import { jelzo } from '../daily/marker';

/** "mely": a deep cut; "gyenge": a weak one, which counts half; "melle": the axe bounces off. */
export type Hit = 'mely' | 'gyenge' | 'melle';

/** One tree and its cutter. */
export interface WoodcutRun {
  fa: TreeKind;
  /** The number of deep cuts that fell the tree. */
  kell: number;
  /** The number of deep cuts so far; a weak one counts half. */
  melyseg: number;
  csapas: number;
  /** Strikes that cut at all: each makes the marker faster. */
  jo: number;
  /** Whether every strike so far was deep. */
  hibatlan: boolean;
  /** Half the width of the gold band, and the width of the weak one on each side of it, as shares of the meter. */
  arany: number;
  szel: number;
  /** Full swings of the marker in a second, at the start. */
  sebesseg: number;
  fazis: number;
  /** "vag": the tree still stands; "kidolt": it fell; "erosebb": it outlasted all strikes. */
  allapot: 'vag' | 'kidolt' | 'erosebb';
}

export interface StrikeResult {
  talalat: Hit;
  allapot: WoodcutRun['allapot'];
}

const cfg = () => CONFIG.woodcut;

export const { allapot, jegyezKesz, jegyezBukas } = activityDay('woodcut', () => cfg().retryMin);

export const erdo = (type: string): boolean => cfg().enabled && cfg().types.some((forest) => forest === type);

export const mag = (place: string, now?: number): number => daySeed('favagas', place, cfg().forcedSeed, now);

/** The tree of the day. */
export function fa(place: string, now?: number): TreeKind {
  const kinds = Object.entries(cfg().trees) as [TreeKind, { chance: number }][];
  let left = rng(mag(place, now))() * kinds.reduce((sum, [, { chance }]) => sum + chance, 0);
  return kinds.find(([, { chance }]) => (left -= chance) < 0)?.[0] ?? 'nyir';
}

export function kezd(kind: TreeKind, { eso }: { eso: boolean }): WoodcutRun {
  const { trees, edge, speed, rain } = cfg();
  const { chops, gold } = trees[kind];
  return {
    fa: kind,
    kell: chops,
    melyseg: 0,
    csapas: 0,
    jo: 0,
    hibatlan: true,
    arany: eso ? gold * rain.gold : gold,
    szel: edge,
    sebesseg: eso ? speed * rain.speed : speed,
    fazis: 0,
    allapot: 'vag',
  };
}

/** Lets the marker swing for `dt` seconds. */
export const leng = (run: WoodcutRun, dt: number): void =>
  void (run.fazis += dt * run.sebesseg * (1 + cfg().speedUp * run.jo));

/** Strikes with the axe; how well depends on where the marker is now. */
export function csap(run: WoodcutRun): StrikeResult {
  if (run.allapot !== 'vag') return { talalat: 'melle', allapot: run.allapot };
  const off = Math.abs(jelzo(run.fazis) - 0.5);
  const talalat = off <= run.arany ? 'mely' : off <= run.arany + run.szel ? 'gyenge' : 'melle';
  run.csapas += 1;
  run.hibatlan &&= talalat === 'mely';
  if (talalat !== 'melle') {
    run.jo += 1;
    run.melyseg += talalat === 'mely' ? 1 : 0.5;
  }
  if (run.melyseg >= run.kell) run.allapot = 'kidolt';
  else if (run.csapas >= cfg().strikes) run.allapot = 'erosebb';
  return { talalat, allapot: run.allapot };
}

/** The loot of a felled tree. All players have the same tree and `seed` at a place on one day: only strikes matter. */
export function zsakmany({ fa: kind, csapas, kell, hibatlan }: WoodcutRun, seed: number): Loot {
  const { loot, trees } = cfg();
  const draw = rng(hash(`favagas|zsakmany|${seed}`));
  const more = hibatlan ? loot.perfect : 1;
  const quick = csapas <= kell + loot.quick ? 1 : 0;
  const targyak: Loot['targyak'] = { tuzifa: Math.ceil((roll(loot.tuzifa, draw) + quick) * more) };
  if (kind === 'fenyo' || draw() < loot.gyanta) targyak.gyanta = 1;
  if (kind === 'tolgy' && draw() < loot.tolgyronk) targyak.tolgyronk = 1;
  if (draw() < loot.madarfeszek) targyak.madarfeszek = 1;
  return { targyak, xp: Math.round(trees[kind].xp * more), hibatlan };
}
