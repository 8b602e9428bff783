import { type DayStatus, dayRecord, readPlaces, statusAt, today, withDone, withFail } from '../../foundation/day';
import type { StoredName } from '../../foundation/keys';
import { hash } from '../../foundation/rng';

/** What was done today at each place, and where it failed: one activity's record. */
export interface ActivityDay {
  allapot: (place: string, now?: number) => DayStatus;
  /** `now` is when the run began: one that began before midnight doesn't use up the new day. */
  jegyezKesz: (place: string, now?: number) => void;
  /** Closes the place for a while. */
  jegyezBukas: (place: string, now?: number) => void;
}

export function activityDay(name: StoredName, retryMin: () => number): ActivityDay {
  const record = dayRecord({ name, read: readPlaces });
  return {
    allapot: (place, now) => statusAt(record.get(now), place, now),
    jegyezKesz: (place, now) => record.set(withDone(record.get(now), place), now),
    jegyezBukas: (place, now = Date.now()) =>
      record.set(withFail(record.get(now), place, now + retryMin() * 60_000), now),
  };
}

/** The same number for everybody at this place on this day. A developer's `forced` one holds everywhere and always. */
export const daySeed = (activity: string, place: string, forced: number | null, now?: number): number =>
  hash(forced === null ? `${activity}|${place}|${today(now)}` : `${activity}|proba|${forced}`);
