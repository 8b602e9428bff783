import type { StoredName } from './keys';
import { asCounts, asTexts, isRecord, storedRecord } from './stored';

const two = (n: number) => String(n).padStart(2, '0');

/** The local date, as 2026-03-07: the player's day ends at the player's own midnight. */
export function today(now = Date.now()): string {
  const date = new Date(now);
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

export interface DayRecord<T> {
  /** What was stored on the day of `now`. */
  get(now?: number): T;
  set(value: T, now?: number): void;
  clear: () => void;
}

export interface DayForm<T> {
  name: StoredName;
  /** Reads what was stored that day. From an empty record it makes the value with which a day begins. */
  read: (stored: Record<string, unknown>) => T;
  /** The member that holds the date. */
  date?: string;
}

/** A value in the device's store that is only valid on the day on which it was stored. */
export function dayRecord<T extends object>({ name, read, date = 'day' }: DayForm<T>): DayRecord<T> {
  const record = storedRecord<T & Record<string, unknown>>({
    name,
    read: (stored) => (isRecord(stored) ? { ...read(stored), [date]: stored[date] } : undefined),
  });
  return {
    get(now) {
      const kept = record.get();
      return kept?.[date] === today(now) ? kept : read({});
    },
    set: (value, now) => void record.set({ ...value, [date]: today(now) }),
    clear: record.clear,
  };
}

/** The places where something was done today, and those where it failed, which stay closed for a while. */
export interface PlacesOfDay {
  done: readonly string[];
  /** When each closed place opens again, in milliseconds since 1970. Absent where nothing can fail. */
  fail?: Readonly<Record<string, number>>;
}

/** "mehet": the player may begin; "kesz": done for today; "zarva": closed for `perc` minutes more. */
export type DayStatus = { allapot: 'mehet' | 'kesz' } | { allapot: 'zarva'; perc: number };

export const readDone = ({ done }: Record<string, unknown>) => ({ done: asTexts(done) });

export const readPlaces = (stored: Record<string, unknown>) => ({
  ...readDone(stored),
  fail: asCounts(stored.fail),
});

export function statusAt({ done, fail = {} }: PlacesOfDay, place: string, now = Date.now()): DayStatus {
  if (done.includes(place)) return { allapot: 'kesz' };
  const left = (fail[place] ?? 0) - now;
  return left > 0 ? { allapot: 'zarva', perc: Math.ceil(left / 60_000) } : { allapot: 'mehet' };
}

export function withDone<T extends PlacesOfDay>(day: T, place: string): T {
  const { [place]: _opened, ...fail } = day.fail ?? {};
  return { ...day, done: [...new Set([...day.done, place])], ...(day.fail && { fail }) };
}

export const withFail = <T extends PlacesOfDay>(day: T, place: string, until: number): T => ({
  ...day,
  fail: { ...day.fail, [place]: until },
});
