import { CONFIG } from '../../foundation/config/config';
import type { ForageItem, Habitat } from '../../foundation/config/config.items';
import { hash, period, rng } from '../../foundation/rng';
import { asCounts, asTexts, isRecord, storedRecord } from '../../foundation/stored';
import { add, itemName } from '../../game/bag/inventory';
import type { GeoPoint } from '../../map/earth/geo';
import type { ForagePlace, Unplaced } from '../types';
import { layout } from './layout';

interface ForageState {
  /** The exhausted points, oldest first. */
  keys: string[];
  /** The finds taken from points that still hide some. */
  got: Record<string, number>;
}

/** What one search will find. */
export interface ForagePlan {
  /** How long the search lasts. */
  ms: number;
  /** `at`: milliseconds from the start of the search. */
  finds: { item: ForageItem; at: number }[];
}

type ForagePoint = Pick<ForagePlace, 'key' | 'place'>;

const record = storedRecord<ForageState>({
  name: 'forage',
  version: 2,
  read: (stored) => (isRecord(stored) ? { keys: asTexts(stored.keys), got: asCounts(stored.got) } : undefined),
});

const load = (): ForageState => record.get() ?? { keys: [], got: {} };

/** Keys contain their day, so old ones never match again; the limits only keep the record small. */
const save = ({ keys, got }: ForageState) =>
  record.set({ keys: keys.slice(-400), got: Object.fromEntries(Object.entries(got).slice(-200)) });

export const enabled = (): boolean => CONFIG.forage.enabled;

/** Whether a search is offered only to a player who stands at the point. */
export const requireNear = (): boolean => CONFIG.forage.search.requireNear;

/** The day's points that this device hasn't exhausted. Exhausting a point doesn't move the others. */
export function points(places: readonly (GeoPoint & { type: string })[], now = Date.now()): Unplaced<ForagePlace>[] {
  if (!enabled()) return [];
  const picked = new Set(load().keys);
  return layout(places, period(CONFIG.forage.hours, now)).filter(({ key }) => !picked.has(key));
}

/** Whether the player has exhausted this point. */
export const isPicked = (key: string): boolean => load().keys.includes(key);

/** How many finds the point hides today. */
export function hides({ key }: ForagePoint): number {
  const { minItems, maxItems } = CONFIG.forage.search;
  const low = Math.max(1, minItems);
  return low + Math.floor(rng(hash(`lelet|${key}`))() * (Math.max(low, maxItems) - low + 1));
}

/** How many of the point's finds were taken already. */
export const taken = ({ key }: ForagePoint): number => load().got[key] ?? 0;

function pickItem(habitat: Habitat, random: () => number): ForageItem | undefined {
  const { items, rare, rareWeight } = CONFIG.forage;
  const choice: readonly ForageItem[] = items[habitat];
  const weight = (item: ForageItem) => (rare.includes(item) ? rareWeight : 1);
  let rest = random() * choice.reduce((sum, item) => sum + weight(item), 0);
  return choice.find((item) => (rest -= weight(item)) <= 0) ?? choice.at(-1);
}

/** A new search: other items at other moments each time, but never more than the point still hides. */
export function plan(point: ForagePoint, random = Math.random): ForagePlan {
  const { maxSeconds, firstSeconds } = CONFIG.forage.search;
  const ms = Math.max(5, maxSeconds) * 1000;
  const first = Math.min(ms / 2, Math.max(0, firstSeconds) * 1000);
  const left = Math.max(0, hides(point) - taken(point));
  const slice = (ms - first) / left;
  const finds = Array.from({ length: left }, (_, i) => {
    const item = pickItem(point.place, random);
    return item ? [{ item, at: Math.round(first + (i + random()) * slice) }] : [];
  });
  return { ms, finds: finds.flat() };
}

/** Puts a find into the bag. Returns undefined for an item that the bag doesn't know. */
export function take(point: ForagePoint, item: ForageItem): { item: ForageItem; name: string } | undefined {
  if (add(item) === 0) return undefined;
  const { keys, got } = load();
  save({ keys, got: { ...got, [point.key]: taken(point) + 1 } });
  return { item, name: itemName(item) };
}

/** Takes the point off the map, after its last find was shown. False when it was off already. */
export function exhaust({ key }: ForagePoint): boolean {
  if (isPicked(key)) return false;
  const { [key]: _taken, ...got } = load().got;
  save({ keys: [...load().keys, key], got });
  return true;
}
