import { CONFIG } from '../../foundation/config/config';
import type { Fish, WaterKind } from '../../foundation/config/config.activities';
import type { FishItem } from '../../foundation/config/config.items';
import type { PlaceType } from '../../foundation/config/config.placetypes';
import type { Daypart } from '../../foundation/config/types';
import { dayRecord, today } from '../../foundation/day';
import { randomIn, hash, rng, roll } from '../../foundation/rng';
import { asCounts, storedRecord } from '../../foundation/stored';

/** Rain and dawn both bring fish sooner, and rare ones more often. */
export type Luck = 'eso' | 'hajnal';

/** When a cast's bite and nibbles come, in seconds after the float's splash. */
export interface CastTiming {
  kapas: number;
  /** The nibbles before the bite, in their order. */
  csipkedes: readonly number[];
}

/** Seconds from the splash to the earliest bite. */
const SOONEST = 1.5;
/** A shorter wait has no room for nibbles. */
const NIBBLE_WAIT = 2.5;
const NIBBLES_APART = 0.8;
const DAY_SECONDS = 86_400;

const cfg = () => CONFIG.fishing;
const cents = (n: number) => Math.round(100 * n) / 100;

/** How many fish were caught at each place today. */
const day = dayRecord({ name: 'fishing', read: ({ n }) => ({ n: asCounts(n) }) });
/** The heaviest fish of each kind, in kilograms. */
const records = storedRecord({ name: 'fishing.records', read: asCounts });

/** The kind of water at a place of this type, or null if nobody can fish there. */
export const viz = (type: string): WaterKind | null => (cfg().enabled && cfg().types[type as PlaceType]) || null;

/** The fish that a place still gives today. */
export const maradt = (place: string, now?: number): number =>
  Math.max(0, cfg().perPlaceDaily - (day.get(now).n[place] ?? 0));

/** Counts one caught fish. */
export function jegyez(place: string, now?: number): void {
  const { n } = day.get(now);
  day.set({ n: { ...n, [place]: (n[place] ?? 0) + 1 } }, now);
}

export const rekord = (fish: FishItem): number => records.get()?.[fish] ?? 0;

/** Stores the weight if it is a record for this kind of fish, and returns whether it is. */
export function rekordJegyez(fish: FishItem, kg: number): boolean {
  if (rekord(fish) >= kg) return false;
  records.set({ ...records.get(), [fish]: kg });
  return true;
}

/** Whether the sun rises about now. `sunrise`, in seconds since 1970, may be that of another day. */
export function hajnal(sunrise: number | null | undefined, now = Date.now()): boolean {
  if (!sunrise) return false;
  const since = now / 1000 - sunrise;
  return Math.abs(since - DAY_SECONDS * Math.round(since / DAY_SECONDS)) <= 60 * cfg().dawnMinutes;
}

/** The source of all random numbers of a cast, in the order of play. Without a forced seed, no two casts are alike. */
export function dobasRng(place: string, sorszam: number, now = Date.now()): () => number {
  const { forcedSeed } = cfg();
  const cast = forcedSeed === null ? `${place}|${today(now)}|${now}` : `proba|${forcedSeed}`;
  return rng(hash(`horgaszat|${cast}|${sorszam}`));
}

/** The fish that bites. */
export function halat(water: WaterKind, daypart: Daypart, luck: Luck | undefined, r: () => number): FishItem {
  const { fish, lucky } = cfg();
  const biting = (Object.entries(fish) as [FishItem, Fish][])
    .filter(([, kind]) => kind.water === water && (kind.daypart?.includes(daypart) ?? true))
    .map(([name, { chance, rarity }]) => ({ name, chance: chance * (luck && rarity !== 'gyakori' ? lucky.rare : 1) }));
  let left = r() * biting.reduce((sum, { chance }) => sum + chance, 0);
  return (biting.find(({ chance }) => (left -= chance) < 0) ?? biting.at(-1))?.name ?? 'keszeg';
}

export function varakozas(luck: Luck | undefined, r: () => number): CastTiming {
  const { wait, nibbles, lucky } = cfg();
  const kapas = Math.max(SOONEST, randomIn(wait, r) * (luck ? lucky.wait : 1));
  const drawn = roll(nibbles, r);
  const tries = kapas > NIBBLE_WAIT ? drawn : 0;
  const csipkedes: number[] = [];
  for (let i = 0; i < tries; i++) {
    const at = randomIn([1, kapas - 1], r);
    if (csipkedes.every((other) => Math.abs(other - at) >= NIBBLES_APART)) csipkedes.push(cents(at));
  }
  return { kapas: cents(kapas), csipkedes: csipkedes.toSorted((a, b) => a - b) };
}

/** Draws the weight of a caught fish, in kilograms. Light fish are more frequent. */
export function suly(fish: FishItem, r: () => number): number {
  const { weight } = cfg().fish[fish];
  return cents(randomIn(weight, () => r() ** 1.6));
}
