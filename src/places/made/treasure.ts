import { CONFIG } from '../../foundation/config/config';
import { hash, period, rng } from '../../foundation/rng';
import { asTexts, isRecord, storedRecord } from '../../foundation/stored';
import { positionKey, type ForbiddenGround } from '../../map/earth/cells';
import type { SiteRecord } from '../../map/worker/messages';
import { metersFrom } from '../grid';
import type { Made, TreasurePlace } from '../types';

export interface ChestOptions extends ForbiddenGround {
  now?: number;
}

/** A site that carries a chest today, unless a stronger one stands nearby. */
interface Candidate {
  site: SiteRecord;
  key: string;
  draw: number;
}

/** The chests opened on this device, oldest first. */
const opened = storedRecord<{ keys: string[] }>({
  name: 'treasure',
  version: 1,
  read: (stored) => (isRecord(stored) ? { keys: asTexts(stored.keys) } : undefined),
});

const openedKeys = (): string[] => opened.get()?.keys ?? [];

export const enabled = (): boolean => CONFIG.treasure.enabled;

/** The map categories of what chests stand at. */
export const siteCats = () => CONFIG.treasure.sites;

function candidates(sites: readonly SiteRecord[], user: string, { vizen, foglalt, now }: ChestOptions): Candidate[] {
  const { chance, hours } = CONFIG.treasure;
  const day = period(hours, now);
  const tag = hash(`jatekos|${user}`).toString(36);
  const byId = new Map<string, SiteRecord>();
  for (const site of sites) {
    const id = `${site.cat}|${positionKey(site)}`;
    if (Number.isFinite(site.lon) && Number.isFinite(site.lat) && !byId.has(id)) byId.set(id, site);
  }
  return [...byId]
    .map(([id, site]) => ({
      site,
      key: `t|${tag}|${day}|${id}`,
      draw: rng(hash(`kincs|${user}|${day}|${id}`))(),
    }))
    .filter(({ site: { lon, lat }, draw }) => draw < chance && !vizen?.(lon, lat) && !foglalt?.(lon, lat));
}

/** The player's chests of the day: on every device of the player the same, for every other player others. */
export function points(
  sites: readonly SiteRecord[],
  user: string | undefined,
  options: ChestOptions = {},
): Made<TreasurePlace>[] {
  if (!enabled() || !user) return [];
  const { spacingMeters } = CONFIG.treasure;
  const kept: Candidate[] = [];
  const strongestFirst = candidates(sites, user, options).toSorted(
    (a, b) => a.draw - b.draw || (a.key < b.key ? -1 : 1),
  );
  for (const candidate of strongestFirst) {
    if (kept.every(({ site }) => metersFrom(candidate.site, site) >= spacingMeters)) kept.push(candidate);
  }
  // Only now: an opened chest still keeps its neighbours away.
  const picked = new Set(openedKeys());
  return kept
    .filter(({ key }) => !picked.has(key))
    .map(({ site: { lon, lat }, key }) => ({ type: 'treasure', key, name: '', coins: coinsFor(key), lon, lat }));
}

export function coinsFor(key: string): number {
  const { minCoins, maxCoins } = CONFIG.treasure;
  const low = Math.max(0, Math.round(minCoins));
  const high = Math.max(low, Math.round(maxCoins));
  return low + Math.floor(rng(hash(`taller|${key}`))() * (high - low + 1));
}

export const isPicked = (key: string): boolean => openedKeys().includes(key);

/** The coins found; 0 in a chest that was opened before. */
export function open({ key }: Pick<TreasurePlace, 'key'>): number {
  if (isPicked(key)) return 0;
  // Keys hold their day, so old ones never match again.
  opened.set({ keys: [...openedKeys(), key].slice(-200) });
  return coinsFor(key);
}
