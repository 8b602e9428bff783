import { asCount, asMoment } from '../../foundation/bounds';
import type { Streak, Visit } from '../../foundation/client/wire';
import { CONFIG } from '../../foundation/config/config';
import { today } from '../../foundation/day';
import { isRecord } from '../../foundation/stored';

const DAY_MS = 86_400_000;

export interface DailyGift {
  /** Coins in total; 0 when there is no gift now. */
  n: number;
  /** The coins that everybody gets. */
  alap: number;
  /** The coins for the places that the player holds. */
  birtok: number;
  helyek: number;
  /** `nap`: which day of the streak it is; `napok`: how many days a streak has. Both are 0 if streaks are off. */
  nap: number;
  napok: number;
  /** Coins that the streak adds. */
  raadas: number;
  szorzo: number;
  /** Coins of the chest on the streak's last day. */
  lada: number;
}

export const NO_GIFT: DailyGift = {
  n: 0,
  alap: 0,
  birtok: 0,
  helyek: 0,
  nap: 0,
  napok: 0,
  raadas: 0,
  szorzo: 1,
  lada: 0,
};

const whole = (value: number) => Math.max(0, Math.round(value));

export const utcDate = (now: number): string => new Date(now).toISOString().slice(0, 10);

/** The date before this one; empty if `date` isn't a valid one. */
export function elozoNap(date: string): string {
  const midnight = Date.parse(`${date}T00:00:00Z`);
  return Number.isNaN(midnight) ? '' : utcDate(midnight - DAY_MS);
}

export const asDate = (value: unknown): string | undefined =>
  typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) ? value : undefined;

/**
 * The date of a gift already taken. A date later than tomorrow comes from a clock that ran ahead, and is ignored:
 * it would keep the player from every gift until then.
 */
export function giftDate(value: unknown, now: number): string | undefined {
  const date = asDate(value);
  return date !== undefined && date <= utcDate(now + DAY_MS) ? date : undefined;
}

export const streakLength = (): number => whole(CONFIG.progress.daily.streak.days);

function asVisit(value: unknown): Visit | undefined {
  const { day, at } = isRecord(value) ? { day: asDate(value.day), at: asMoment(value.at) } : {};
  return day && at ? { day, at } : undefined;
}

export function asStreak(value: unknown): Streak | undefined {
  if (!isRecord(value)) return undefined;
  const last = asDate(value.last);
  const n = asCount(Math.floor(Number(value.n)));
  const came = asVisit(value.came);
  return last && n ? { last, n, ...(came && { came }) } : undefined;
}

/** The streak that another device counted, unless its clock ran ahead. */
export function acceptedStreak(value: unknown, now: number): Streak | undefined {
  const streak = asStreak(value);
  return giftDate(streak?.last, now) === undefined ? undefined : streak;
}

/** Returns the streak after the gift of this date, continued or begun anew. */
export function streakOn(date: string, streak: Streak | undefined, isKept = false): Streak {
  const goesOn = streak !== undefined && (isKept || streak.last === elozoNap(date));
  return { last: date, n: goesOn ? (streak.n % streakLength()) + 1 : 1 };
}

/**
 * Whether the player last came today or yesterday, by local dates. Gifts go by UTC dates, and visits on consecutive
 * local days may skip one of those. A journey to another time zone leaves out a local date or repeats one, so the last
 * visit counts both by its date there and by its date here.
 */
export function isKept({ last, came = { day: last, at: Date.parse(last) } }: Streak, now: number): boolean {
  const date = today(now);
  return [came.day, today(came.at)].some((day) => day === date || day === elozoNap(date));
}

/** Merges the streaks of two devices: the later one wins or, for the same date, the larger count. */
export function laterStreak(one?: Streak, other?: Streak): Streak | undefined {
  if (!one || !other) return one ?? other;
  if (one.last !== other.last) return one.last > other.last ? one : other;
  const later = (one.came?.at ?? 0) > (other.came?.at ?? 0) ? one : other;
  return { ...later, n: Math.max(one.n, other.n) };
}

/** What a day's gift is worth. `nap`: the day of the streak, 0 without one. */
export function dailyGift(helyek: number, nap: number, random: () => number): DailyGift {
  const { coins, perPlace, streak } = CONFIG.progress.daily;
  const alap = whole(coins);
  const birtok = whole(perPlace * helyek);
  const napok = streakLength();
  const raadas = nap > 0 ? whole(streak.step) * (nap - 1) : 0;
  const isLast = nap > 0 && nap === napok;
  const szorzo = isLast ? Math.max(1, streak.lastMultiplier) : 1;
  const [low, high] = streak.chest;
  const lada = isLast ? whole(low + random() * Math.max(0, high - low)) : 0;
  return {
    n: Math.round((alap + birtok + raadas) * szorzo) + lada,
    alap,
    birtok,
    helyek,
    nap,
    napok,
    raadas,
    szorzo,
    lada,
  };
}
