import { CONFIG } from '../../foundation/config/config';
import type { MazeKind } from '../../foundation/config/config.activities';
import type { ItemId } from '../../foundation/config/config.items';
import type { PlaceType } from '../../foundation/config/config.placetypes';
import { dayRecord, type DayStatus, readPlaces, statusAt, withDone, withFail } from '../../foundation/day';
import { hash, rng } from '../../foundation/rng';
import { forageCatalog } from '../../game/bag/inventory';
import { rankIndex } from '../../game/player/levels';
import { daySeed } from '../daily/day';
import { epit } from './epit';
import type { MazeLayout } from './grid';

export interface MazeReward {
  coins: number;
  /** Coins for the part of the torch that is left. */
  bonus: number;
  xp: number;
  /** Whether the chest holds an item too. */
  targy: boolean;
}

/** The places where a maze was won or lost today, and how many wins paid coins. */
const day = dayRecord({
  name: 'maze',
  read: (stored) => ({ ...readPlaces(stored), paid: Number(stored.paid) || 0 }),
});

const cfg = () => CONFIG.maze;

/** The kind of maze beneath a place of this type, or null if there is none. */
export const fajta = (type: string): MazeKind | null => (cfg().enabled && cfg().types[type as PlaceType]) || null;

/** The kind of maze at a place that has an entrance. */
export const kindAt = ({ type }: { type: string }): MazeKind => fajta(type) ?? 'sirbolt';

/** How difficult the mazes of a level are. */
export function fok(level: number): 0 | 1 | 2 {
  const rank = rankIndex(level);
  if (rank < 2) return 0;
  return rank < 5 ? 1 : 2;
}

/** The seed of a place's maze on the day of `now`. */
export const mag = (place: string, now?: number): number => daySeed('labirintus', place, cfg().forcedSeed, now);

export const labirintus = (place: string, level: number, now?: number): MazeLayout =>
  epit(mag(place, now), cfg().sizes[fok(level)], { loops: cfg().loops });

/** How long the torch burns, in seconds. */
export function faklyaIdo({ lepesek }: Pick<MazeLayout, 'lepesek'>, level: number): number {
  const { torchSeconds, secPerStep, factors, extraSeconds } = cfg();
  const walk = lepesek * secPerStep;
  if (torchSeconds !== null && torchSeconds > 0) return Math.round(Math.max(torchSeconds, walk + 10));
  return Math.round(walk * factors[fok(level)] + extraSeconds);
}

/** The reward in the chest of a seed's maze. `left`: the share of the torch that is left when the chest is found. */
export function jutalom(seed: number, level: number, left: number): MazeReward {
  const { coins, bonusMax, xp, itemChance } = cfg();
  const tier = fok(level);
  return {
    coins: Math.round(coins.min + ((coins.max - coins.min) * tier) / 2),
    bonus: Math.round(bonusMax * Math.min(1, Math.max(0, left))),
    xp: xp[tier],
    targy: rng(hash(`labirintus|targy|${seed}`))() < itemChance,
  };
}

/** Which item the chest of a seed holds, if `jutalom` grants one. */
export function chestItem(seed: number): ItemId | undefined {
  const items = forageCatalog();
  return items[seed % items.length];
}

export const allapot = (place: string, now?: number): DayStatus => statusAt(day.get(now), place, now);

/** Whether a chest found on the day of `now` still holds gold. */
export const fizetMeg = (now?: number): boolean => cfg().dailyPaid <= 0 || day.get(now).paid < cfg().dailyPaid;

/** Records that the chest at a place was found. */
export function jegyezKesz(place: string, paid: boolean, now?: number): void {
  const had = day.get(now);
  day.set({ ...withDone(had, place), paid: had.paid + (paid ? 1 : 0) }, now);
}

/** Closes the entrance for a while. Called when the torch is lit: a run that the player leaves counts as lost. */
export const jegyezBukas = (place: string, now = Date.now()): void =>
  day.set(withFail(day.get(now), place, now + cfg().retryMin * 60_000), now);
