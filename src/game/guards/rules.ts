import { asCount, asMoment, isPlaceKey } from '../../foundation/bounds';
import type { Garrison, GuardsBundle } from '../../foundation/client/wire';
import { isRecord } from '../../foundation/stored';

/** Who holds a place. */
export interface Reign {
  mine: boolean;
  since: number;
}

export type Garrisons = Record<string, Garrison>;

export const DAY_MS = 86_400_000;

const optional = (name: 'at' | 'hired' | 'spent', value: number | undefined) =>
  value === undefined ? {} : { [name]: value };

/** Guards from the device's store or from the server. */
export function readGuards(value: unknown): GuardsBundle | undefined {
  if (!isRecord(value)) return undefined;
  const places = Object.entries(isRecord(value.places) ? value.places : {})
    .filter((row): row is [string, Record<string, unknown>] => isPlaceKey(row[0]) && isRecord(row[1]))
    .map(([key, { n, until, at }]) => {
      return [key, { n: asCount(n) ?? 0, until: asMoment(until) ?? 0, ...optional('at', asMoment(at)) }];
    });
  return {
    pool: asCount(value.pool) ?? 0,
    places: Object.fromEntries(places) as Garrisons,
    ...optional('hired', asCount(value.hired)),
    ...optional('spent', asCount(value.spent)),
  };
}

export const isLive = (garrison: Garrison | undefined, now: number): garrison is Garrison =>
  garrison !== undefined && garrison.n > 0 && garrison.until > now;

export const withoutExpired = (garrisons: Garrisons, now: number): Garrisons =>
  Object.fromEntries(Object.entries(garrisons).filter(([, garrison]) => isLive(garrison, now)));

/**
 * Whether a garrison still serves the player: mercenaries leave when their place changes hands. The place's history
 * decides this, since another device or the server may bring back guards that were dismissed here.
 */
export const isLoyal = ({ at }: Garrison, { mine, since }: Reign): boolean => mine && (at === undefined || at >= since);

/**
 * Merges two records of a garrison. The later posting wins; if a posting time is unknown or both are equal, the larger
 * count and the later expiry do.
 */
function mergeGarrison(ours: Garrison | undefined, theirs: Garrison): Garrison {
  if (!ours) return theirs;
  if (ours.at !== undefined && theirs.at !== undefined && ours.at !== theirs.at) {
    return ours.at > theirs.at ? ours : theirs;
  }
  return { ...theirs, ...ours, n: Math.max(ours.n, theirs.n), until: Math.max(ours.until, theirs.until) };
}

export function uniteGarrisons(ours: Garrisons, theirs: Garrisons): Garrisons {
  const united = Object.entries(theirs).map(([key, garrison]) => [key, mergeGarrison(ours[key], garrison)]);
  return { ...ours, ...(Object.fromEntries(united) as Garrisons) };
}

/** Mercenary-days ever hired and ever posted. Both only grow, so that merging never returns posted days to the pool. */
export interface Hires {
  hired: number;
  spent: number;
}

/** The counters of a record. Older records have no counters, only the pool. */
export const hiresOf = ({ pool, spent = 0 }: GuardsBundle): Hires => ({ hired: pool + spent, spent });

export function uniteHires(ours: Hires, { pool, hired, spent }: GuardsBundle): Hires {
  // If the server keeps no counters, only a larger pool shows that more days were hired elsewhere.
  if (hired === undefined || spent === undefined) return { ...ours, hired: Math.max(ours.hired, ours.spent + pool) };
  return { hired: Math.max(ours.hired, hired), spent: Math.max(ours.spent, spent) };
}
