import type { Garrison, GuardsBundle, ProgressBundle, Stocks } from '../../src/foundation/client/wire';
import { acceptedStreak, laterStreak } from '../../src/game/player/daily';
import { guardedUntil } from '../places/rules';
import { MOST_PLACES } from './fields';

const DAY_MS = 86_400_000;

/** A date later than tomorrow comes from a clock that ran ahead; kept, it would lock the player out of the gift. */
export function acceptedDaily(date: string | null, now: number): string | null {
  const tomorrow = new Date(now + DAY_MS).toISOString().slice(0, 10);
  return date !== null && /^\d{4}-\d\d-\d\d$/.test(date) && date <= tomorrow ? date : null;
}

function mergeGarrison(known: Garrison | undefined, other: Garrison): Garrison {
  if (!known) return other;
  const posted = [known.at, other.at];
  if (posted[0] !== undefined && posted[1] !== undefined && posted[0] !== posted[1]) {
    return posted[0] > posted[1] ? known : other;
  }
  return { ...known, ...other, n: Math.max(known.n, other.n), until: Math.max(known.until, other.until) };
}

/** Characters for the keys of all garrisons: enough for 8000 of usual length, or 1300 of the longest. */
const KEYS_ROOM = 2 ** 19;

/**
 * Keeps only the latest garrisons, still more than players ever have: each answer lists them all, and everybody waits
 * for it.
 */
function keepLatest(garrisons: [string, Garrison][]): GuardsBundle['places'] {
  let room = KEYS_ROOM;
  const latest = garrisons.slice(-MOST_PLACES).toReversed();
  const kept = latest.filter(([key]) => (room -= JSON.stringify(key).length) >= 0);
  return Object.fromEntries(kept.toReversed());
}

/**
 * Unites the garrisons that haven't expired. The pool is `hired` less `spent`; a device that doesn't send these sums
 * sets it itself.
 */
export function mergeGuards(stored: GuardsBundle, sent: GuardsBundle, now: number): GuardsBundle {
  const places = new Map<string, Garrison>();
  for (const [key, garrison] of [...Object.entries(stored.places), ...Object.entries(sent.places)]) {
    const until = guardedUntil(garrison.until, now);
    if (garrison.n > 0 && until > now) places.set(key, mergeGarrison(places.get(key), { ...garrison, until }));
  }
  const merged = { ...sent, places: keepLatest([...places]) };
  if (sent.hired === undefined || sent.spent === undefined) return merged;
  const hired = Math.max(sent.hired, stored.hired ?? 0);
  const spent = Math.max(sent.spent, stored.spent ?? 0);
  return { ...merged, hired, spent, pool: Math.max(0, hired - spent) };
}

function mergeXp(stored: ProgressBundle, sent: ProgressBundle): number {
  if (stored.deaths === sent.deaths) return Math.max(stored.xp, sent.xp);
  // The side that knows of more deaths also knows how much experience the last one cost.
  return stored.deaths > sent.deaths ? stored.xp : sent.xp;
}

/**
 * Takes each value from the side that changed it last. A value that the device hasn't changed since it agreed with the
 * server may be out of date.
 */
function mergeStocks(stored: ProgressBundle, { agreed, ...sent }: ProgressBundle): Stocks {
  const newer = (name: keyof Stocks) => (sent[name] === agreed?.[name] ? stored[name] : sent[name]);
  return { coins: newer('coins'), elixir: newer('elixir'), hp: newer('hp') };
}

/**
 * The state that the server keeps when a device sends its own: the device's, except where a rule below says otherwise.
 */
export function mergeProgress(stored: ProgressBundle | undefined, body: ProgressBundle, now: number): ProgressBundle {
  const { agreed: _agreed, ...sent } = body;
  const daily = acceptedDaily(sent.daily, now);
  const streak = laterStreak(acceptedStreak(sent.streak, now), stored?.streak);
  if (!stored) return { ...sent, daily, streak, guards: mergeGuards({ pool: 0, places: {} }, sent.guards, now) };
  const isNewer = (sent.missions?.rev ?? 0) > (stored.missions?.rev ?? 0);
  return {
    ...sent,
    ...mergeStocks(stored, body),
    xp: mergeXp(stored, sent),
    deaths: Math.max(stored.deaths, sent.deaths),
    daily: (daily ?? '') > (stored.daily ?? '') ? daily : stored.daily,
    streak,
    eagle: Math.max(stored.eagle, sent.eagle),
    guards: mergeGuards(stored.guards, sent.guards, now),
    missions: isNewer ? sent.missions : (stored.missions ?? sent.missions),
  };
}
