import { CONFIG } from '../../foundation/config/config';
import { hash, period, rng } from '../../foundation/rng';
import { asTexts, isRecord, storedRecord } from '../../foundation/stored';
import { positionKey, type ForbiddenGround } from '../../map/earth/cells';
import type { GeoPoint } from '../../map/earth/geo';
import type { SiteRecord } from '../../map/worker/messages';
import { metersFrom } from '../grid';
import type { Unplaced, TreasurePlace } from '../types';

export interface ChestOptions extends ForbiddenGround {
  now?: number;
}

/** A site that has a chest today, unless another chest stands nearby. */
interface Candidate {
  site: SiteRecord;
  key: string;
  draw: number;
}

/** Keys of chests. `keys`: those opened on this device, oldest first; `met`: those of the day that were on its map. */
const record = storedRecord<{ keys: string[]; met: string[] }>({
  name: 'treasure',
  version: 1,
  read: (stored) => (isRecord(stored) ? { keys: asTexts(stored.keys), met: asTexts(stored.met) } : undefined),
});

const known = () => record.get() ?? { keys: [], met: [] };

export const enabled = (): boolean => CONFIG.treasure.enabled;

/** The map categories of the sites where chests may stand. */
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

/** Where a chest stands, by the end of its key. */
function spotOf(key: string): GeoPoint {
  const [lon = 0, lat = 0] = key.replace(/.*\|/, '').split(',').map(Number);
  return { lon, lat };
}

/** The player's chests of the day. Every other player has others. */
export function points(
  sites: readonly SiteRecord[],
  user: string | undefined,
  options: ChestOptions = {},
): Unplaced<TreasurePlace>[] {
  if (!enabled() || !user) return [];
  const { hours, spacingMeters } = CONFIG.treasure;
  const { keys, met } = known();
  const today = met.filter((key) => key.includes(`|${period(hours, options.now)}|`));
  // Once on the map, a chest stays one of the day's chests, and keeps others away even when it is opened or its tile is
  // gone.
  const standing = new Map(today.map((key) => [key, spotOf(key)]));
  const strongestFirst = candidates(sites, user, options).toSorted(
    (a, b) => a.draw - b.draw || (a.key < b.key ? -1 : 1),
  );
  for (const { key, site } of strongestFirst) {
    if ([...standing.values()].every((other) => metersFrom(site, other) >= spacingMeters)) standing.set(key, site);
  }
  if (standing.size > today.length) record.set({ keys, met: [...standing.keys()] });
  return strongestFirst
    .filter(({ key }) => standing.has(key) && !keys.includes(key))
    .map(({ site: { lon, lat }, key }) => ({ type: 'treasure', key, name: '', coins: coinsFor(key), lon, lat }));
}

export function coinsFor(key: string): number {
  const { minCoins, maxCoins } = CONFIG.treasure;
  const low = Math.max(0, Math.round(minCoins));
  const high = Math.max(low, Math.round(maxCoins));
  return low + Math.floor(rng(hash(`taller|${key}`))() * (high - low + 1));
}

export const isPicked = (key: string): boolean => known().keys.includes(key);

/** The coins found; 0 in a chest that was opened before. */
export function open({ key }: Pick<TreasurePlace, 'key'>): number {
  if (isPicked(key)) return 0;
  const { keys, met } = known();
  // Keys contain their day, so old ones never match again.
  record.set({ keys: [...keys, key].slice(-200), met });
  return coinsFor(key);
}
