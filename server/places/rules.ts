import type { PlaceGuards } from '../../src/foundation/client/wire';
import { SUNDAY_BLESSING } from '../../src/foundation/config/config.play';
import { GUARDS } from '../../src/foundation/config/config.progress';

const DAY_MS = 86_400_000;

/** The last holder of a place. Kept after a release, too: a win from before that reign still comes too late. */
export interface Reign {
  holder: string;
  /** When the holder gave it up, by the holder's own clock; 0 while it's held, 1 if the time is unknown. */
  released: number;
  /** When the holder won the place; a time in the future is replaced by the server's own. */
  since: number;
  /** When the holder won the place, by the holder's own clock, which may run ahead. */
  claimed_at: number;
}

/** `held`: the place is the player's already, as when a claim is repeated because its answer was lost. */
export type Verdict = 'won' | 'held' | 'stale';

export function judgeClaim(last: Reign | undefined, account: string, claimedAt: number): Verdict {
  if (!last) return 'won';
  if (last.holder !== account) return claimedAt > last.since ? 'won' : 'stale';
  if (last.released > 0) return claimedAt >= last.released ? 'won' : 'stale';
  return claimedAt > last.claimed_at ? 'won' : 'held';
}

/** Nobody can post mercenaries for longer than the game sells them. */
export const guardedUntil = (until: number, now: number) => Math.min(until, now + GUARDS.maxDays * DAY_MS);

export function standingGuards(n: number, until: number, now: number): PlaceGuards {
  const active = n > 0 && until > now;
  return active ? { active, n, until: new Date(until).toISOString() } : { active, n: 0, until: null };
}

/** The date and time on the player's clock, as 2025-06-01T09:30:00; in UTC if the time zone is unknown. */
export function localTime(now: number, zone: string): string {
  const options = { dateStyle: 'short', timeStyle: 'medium' } as const;
  try {
    // Swedish writes dates as ISO does.
    return new Intl.DateTimeFormat('sv-SE', { ...options, timeZone: zone }).format(now).replace(' ', 'T');
  } catch {
    return new Date(now).toISOString().slice(0, 19);
  }
}

/** The day whose blessing can be claimed at this local time, if any. */
export function blessingDay(time: string): string | undefined {
  const day = time.slice(0, 10);
  const hour = Number(time.slice(11, 13));
  const { weekday, fromHour, toHour } = SUNDAY_BLESSING;
  return new Date(day).getUTCDay() === weekday && hour >= fromHour && hour < toHour ? day : undefined;
}
