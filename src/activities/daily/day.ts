import { type DayStatus, dayRecord, readPlaces, statusAt, today, withDone, withFail } from '../../foundation/day';
import type { StoredName } from '../../foundation/keys';
import { hash } from '../../foundation/rng';

/** One activity's record of the day: the places where the player has completed it or failed. */
export interface ActivityDay {
  allapot: (place: string, now?: number) => DayStatus;
  /** `now` is when the run began, so that a run from before midnight doesn't use up the new day. */
  jegyezKesz: (place: string, now?: number) => void;
  /** Records a failure, which closes the place for a while. */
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

/** The seed that all players share at this place on this day. A developer's `forced` seed replaces it everywhere. */
export const daySeed = (activity: string, place: string, forced: number | null, now?: number): number =>
  hash(forced === null ? `${activity}|${place}|${today(now)}` : `${activity}|proba|${forced}`);
