import type { Garrison, GuardsBundle, PlaceGuards } from '../../foundation/client/wire';
import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { registerClear, storedRecord } from '../../foundation/stored';
import {
  DAY_MS,
  hiresOf,
  isLive,
  isLoyal,
  readGuards,
  withoutExpired,
  uniteGarrisons,
  uniteHires,
  type Garrisons,
  type Hires,
  type Reign,
} from './rules';

export type { Reign } from './rules';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The player's mercenaries changed: hired, posted, moved or dismissed, also on another device. */
    'kestrine:guards': undefined;
  }
}

export interface GarrisonStatus {
  n: number;
  until: number;
  /** The time left, in milliseconds. */
  left: number;
}

const record = storedRecord<GuardsBundle>({ name: 'guards', version: 1, read: readGuards });

/** Other players' garrisons as the server reported them, and since when their places were held; for this run only. */
const foreign = new Map<string, Garrison & { since: number }>();

/** Tells who holds a place. The chronicle sets this function. */
let reignOf = (_key: string): Reign => ({ mine: true, since: 0 });

export const setReignLookup = (known: typeof reignOf): void => void (reignOf = known);

const load = (): GuardsBundle => record.get() ?? { pool: 0, places: {} };

function save({ hired, spent }: Hires, places: Garrisons): void {
  // Two devices may have posted the same mercenaries, so that more are spent than were hired.
  record.set({ pool: Math.max(0, hired - spent), places, hired, spent });
  announce('kestrine:guards');
}

export const pool = (): number => load().pool;

/** Adds hired mercenary-days to the pool. Returns the new pool, or 0 when none were hired. */
export function addPool(days: number): number {
  const n = Math.max(0, Math.round(days));
  if (n === 0) return 0;
  const guards = load();
  const { hired, spent } = hiresOf(guards);
  save({ hired: hired + n, spent }, guards.places);
  return pool();
}

/** The player's own garrison of a place. */
function standing(key: string, now: number): Garrison | undefined {
  const garrison = load().places[key];
  return isLive(garrison, now) && isLoyal(garrison, reignOf(key)) ? garrison : undefined;
}

/** Adds mercenaries to those at a place of the player's, if any. False when the pool is too small. */
export function station(key: string, count: number, days: number, now = Date.now()): boolean {
  const n = Math.max(1, Math.round(count));
  const d = Math.max(1, Math.round(days));
  const guards = load();
  if (guards.pool < n * d) return false;

  const posted = standing(key, now) ?? { n: 0, until: 0 };
  const garrison = {
    n: posted.n + n,
    until: Math.max(now + d * DAY_MS, posted.until),
    // A slow clock must not date these guards before the claim, which would dismiss them, or before the last posting.
    at: Math.max(now, reignOf(key).since + 1, (guards.places[key]?.at ?? 0) + 1),
  };
  const { hired, spent } = hiresOf(guards);
  save({ hired, spent: spent + n * d }, withoutExpired({ ...guards.places, [key]: garrison }, now));
  return true;
}

/** The garrison that a besieger meets: this device's record or the server's report, whichever has more guards. */
export function guardsAt(key: string, now = Date.now()): GarrisonStatus | null {
  const theirs = foreign.get(key);
  // Another player's guards leave when the place changes hands.
  const stays = theirs?.since === reignOf(key).since;
  const [strongest] = [standing(key, now), stays ? theirs : undefined]
    .filter((garrison) => isLive(garrison, now))
    .toSorted((a, b) => b.n - a.n);
  return strongest ? { n: strongest.n, until: strongest.until, left: strongest.until - now } : null;
}

/** Extra wins that a claim of the place costs. */
export function claimBonus(key: string, now = Date.now()): number {
  const { maxBonus, winsPerGuard } = CONFIG.guards;
  return Math.min(maxBonus, Math.round((guardsAt(key, now)?.n ?? 0) * winsPerGuard));
}

/** The days that a garrison has left, rounded up, as the game shows them. */
export const daysLeft = (key: string, now = Date.now()): number => Math.ceil((guardsAt(key, now)?.left ?? 0) / DAY_MS);

/** Moves the player's garrison to the new key of its place. `since`: when the player's claim under that key began. */
export function moveGarrison(from: string, to: string, since: number, now = Date.now()): void {
  const garrison = standing(from, now);
  if (!garrison) return;
  const guards = load();
  const { [from]: _left, ...rest } = guards.places;
  save(hiresOf(guards), { ...rest, [to]: { ...garrison, at: Math.max(garrison.at ?? 0, since) } });
}

/** Dismisses the player's garrison of a place. */
export function clearAt(key: string): void {
  const guards = load();
  if (!guards.places[key]) return;
  const { [key]: _dismissed, ...rest } = guards.places;
  save(hiresOf(guards), rest);
}

export function clearGuards(): void {
  record.clear();
  announce('kestrine:guards');
}

registerClear(clearGuards, 'guards');

/** Remembers another player's garrison as the server reports it; without `guards`, forgets it. */
export function setRemote(key: string, guards?: Pick<PlaceGuards, 'n' | 'until'> | null): void {
  if (!guards?.n || !guards.until) foreign.delete(key);
  else foreign.set(key, { n: guards.n, until: Date.parse(guards.until) || 0, since: reignOf(key).since });
}

export function snapshot(): GuardsBundle & Hires {
  const guards = load();
  return { ...guards, ...hiresOf(guards) };
}

/** Merges the server's record of the player's guards into this device's. True when that changed something here. */
export function adopt(state: unknown, now = Date.now()): boolean {
  const theirs = readGuards(state);
  if (!theirs) return false;
  const ours = load();
  const places = uniteGarrisons(withoutExpired(ours.places, now), withoutExpired(theirs.places, now));
  const hires = uniteHires(hiresOf(ours), theirs);
  const before = { ...hiresOf(ours), places: withoutExpired(ours.places, now) };
  if (JSON.stringify({ ...hires, places }) === JSON.stringify(before)) return false;
  save(hires, places);
  return true;
}
