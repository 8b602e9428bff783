import { today } from '../../foundation/day';
import { clearWith, isRecord, storedRecord } from '../../foundation/stored';
import { Listeners } from '../player/listeners';
import { readState } from './read';
import { URES, type MissionsState } from './state';

const record = storedRecord({ name: 'missions', read: readState });

const listeners = new Listeners<[state: MissionsState]>();

/** What is left of a state at `now`. */
function current(stored: MissionsState, now: number): MissionsState {
  const day = today(now);
  const ofToday = <T extends { at: number }>(taken: T | null) => (taken && today(taken.at) === day ? taken : null);
  const kept = { ...stored, active: ofToday(stored.active), tour: ofToday(stored.tour) };
  return stored.day === day ? kept : { ...kept, day, done: 0, dropped: [], finished: [], chaseBack: {}, tourPaid: 0 };
}

/** The state as it counts at `now`, not written yet. Its lists belong to the store: replace them, never alter them. */
export const load = (now = Date.now()): MissionsState => current(record.get() ?? URES, now);

export function save(state: MissionsState): void {
  const next = { ...state, rev: (record.get()?.rev ?? 0) + 1 };
  record.set(next);
  listeners.tell(next);
}

/** Hears of every state that was stored, adopted or cleared. The answer removes the listener again. */
export function onChange(listener: (state: MissionsState) => void): () => void {
  return listeners.add((state) => {
    try {
      listener(state);
    } catch {
      // A screen that fails must not keep a finished mission from being paid.
    }
  });
}

/** A copy that the caller may alter. */
export const state = (now = Date.now()): MissionsState => structuredClone(load(now));

/** What the server gets. */
export const snapshot = (): MissionsState => state();

/** Takes over the server's state when it is newer. */
export function adopt(remote: unknown, now = Date.now()): boolean {
  const theirs = isRecord(remote) ? readState(remote) : undefined;
  if (!theirs) return false;
  const ours = record.get() ?? URES;
  const [there, here] = [theirs, ours].map((state) => JSON.stringify(current(state, now)));
  // Two devices each made this revision: with a higher one the server takes ours, and the other device does too.
  if (theirs.rev === ours.rev && there !== here) record.set({ ...ours, rev: ours.rev + 1 });
  if (theirs.rev <= ours.rev || !record.trySet(theirs)) return false;
  listeners.tell(theirs);
  return true;
}

export function clear(): void {
  record.clear();
  listeners.tell(structuredClone(URES));
}

clearWith(clear, 'missions');
