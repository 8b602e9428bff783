import { asCount } from '../../foundation/bounds';
import type { InventorySnapshot } from '../../foundation/client/wire';
import { CONFIG } from '../../foundation/config/config';
import { type ForageItem, type ItemId, ITEMS } from '../../foundation/config/config.items';
import { asCounts, isRecord, storedRecord } from '../../foundation/stored';
import { LOCALE, t } from '../../foundation/text/strings';

type Counts = Record<string, number>;

/** Both counters only grow, so that the bags of two devices can be merged. The bag holds the difference. */
interface InventoryState {
  v: 2;
  got: Counts;
  sold: Counts;
}

export interface InventoryRow {
  key: ItemId;
  name: string;
  n: number;
}

const asPieces = (value: unknown): Counts =>
  Object.fromEntries(Object.entries(asCounts(value)).map(([key, n]) => [key, asCount(n) ?? 0]));

function read(stored: unknown): InventoryState | undefined {
  if (!isRecord(stored)) return undefined;
  // Version 1 didn't count sales.
  if (stored.v === 1) return { v: 2, got: asPieces(stored.items), sold: {} };
  return stored.v === 2 ? { v: 2, got: asPieces(stored.got), sold: asPieces(stored.sold) } : undefined;
}

const record = storedRecord({ name: 'inventory', read });

const load = (): InventoryState => record.get() ?? { v: 2, got: {}, sold: {} };

const held = ({ got, sold }: InventoryState, key: string) => Math.max(0, (got[key] ?? 0) - (sold[key] ?? 0));

const pieces = (n: number) => Math.max(1, Math.round(n) || 1);

export const forageCatalog = (): ForageItem[] => [...new Set(Object.values(CONFIG.forage.items).flat())];

/** Every item that a bag can hold. */
export const catalog = (): readonly ItemId[] => ITEMS;

export const known = (key: string): key is ItemId => catalog().some((item) => item === key);

export const itemName = (key: ItemId): string => t(`item.${key}`);

export const iconUrl = (key: ItemId, large = false): string => `icons/items/${large ? '' : 'small/'}${key}.png`;

export const count = (key: string): number => held(load(), key);

/** The items in the bag, sorted by name. */
export function all(): InventoryRow[] {
  const bag = load();
  return catalog()
    .map((key) => ({ key, name: itemName(key), n: held(bag, key) }))
    .filter((row) => row.n > 0)
    .toSorted((a, b) => a.name.localeCompare(b.name, LOCALE));
}

export function total(): number {
  const bag = load();
  return catalog().reduce((sum, key) => sum + held(bag, key), 0);
}

function grow(counter: 'got' | 'sold', key: ItemId, n: number): InventoryState {
  const bag = load();
  const grown = { ...bag, [counter]: { ...bag[counter], [key]: (bag[counter][key] ?? 0) + n } };
  record.set(grown);
  return grown;
}

/** Puts pieces of an item into the bag. Returns how many pieces the bag then holds; 0 for an unknown item. */
export function add(key: ItemId, n = 1): number {
  return known(key) ? held(grow('got', key, pieces(n)), key) : 0;
}

/** Takes pieces out of the bag. Returns how many were really sold: only these may be paid for. */
export function sell(key: ItemId, n = 1): number {
  if (!known(key)) return 0;
  const sold = Math.min(count(key), pieces(n));
  if (sold > 0) grow('sold', key, sold);
  return sold;
}

export function snapshot(): InventorySnapshot {
  const { got, sold } = load();
  const sent: InventorySnapshot = { items: {}, spent: {} };
  for (const key of catalog()) {
    const items = Math.round(got[key] ?? 0);
    const spent = Math.min(items, Math.round(sold[key] ?? 0));
    if (items > 0) sent.items[key] = items;
    if (spent > 0) sent.spent[key] = spent;
  }
  return sent;
}

function larger(ours: Counts, theirs: Counts): Counts {
  const news = Object.entries(theirs)
    .map(([key, n]) => [key, Math.round(n)] as const)
    .filter(([key, n]) => known(key) && n > (ours[key] ?? 0));
  return news.length > 0 ? { ...ours, ...Object.fromEntries(news) } : ours;
}

/** Takes over every counter that is larger on the server. True when one was. */
export function adopt(remote: unknown): boolean {
  if (!isRecord(remote)) return false;
  const bag = load();
  // An older server sends the counts of the collected items alone, not as `items`.
  const got = larger(bag.got, asCounts(isRecord(remote.items) ? remote.items : remote));
  const sold = larger(bag.sold, asCounts(remote.spent));
  if (got === bag.got && sold === bag.sold) return false;
  record.set({ v: 2, got, sold });
  return true;
}

export const clear = (): void => record.clear();
