import { CONFIG } from '../../foundation/config/config';
import { today } from '../../foundation/day';
import { asText, isRecord, storedRecord } from '../../foundation/stored';
import { newId } from '../../game/chronicle/rows';

/** The body of a request for a blessing. */
interface SundayClaimRequest {
  tz: string;
  /** Stays the same until an answer arrives, so that the server repeats a blessing whose answer got lost. */
  id: string;
  /** Replaces the clock in tests; the server honours it only in its test mode. */
  now?: string;
}

/** Under an account's id: the local date of its last blessing. Under its `requestKey`: its unanswered request's id. */
const blessed = storedRecord<Record<string, unknown>>({
  name: 'sunday',
  read: (stored) => (isRecord(stored) ? stored : undefined),
});

/** The value "ki" under this key switches the blessing off for all accounts on the device. */
const EVERYBODY = '*';

const requestKey = (fiok: string): string => `?${fiok}`;

const cfg = () => CONFIG.sundayBlessing;

/** `now`, or else the time set in the settings, or else the current time. */
const moment = (now?: number): number => now ?? new Date(cfg().now ?? Date.now()).getTime();

/** The local date that a blessing counts for. */
export const nap = (now?: number): string => today(moment(now));

/** Whether blessings are given at this hour. */
export function idosav(now?: number): boolean {
  const { enabled, coins, weekday, fromHour, toHour } = cfg();
  const at = new Date(moment(now));
  const hour = at.getHours();
  return enabled && coins > 0 && at.getDay() === weekday && hour >= fromHour && hour < toHour;
}

/** Whether this type of place gives the blessing. */
export const templom = (type: string): boolean => cfg().types.some((blessing) => blessing === type);

/** Whether the account has had today's blessing, as far as this device knows. */
export function megvolt(fiok: string, now?: number): boolean {
  const rows = blessed.get() ?? {};
  return rows[EVERYBODY] === 'ki' || rows[fiok] === nap(now);
}

export function jegyezd(fiok: string, now?: number): void {
  blessed.set({ ...blessed.get(), [fiok]: nap(now), [requestKey(fiok)]: undefined });
}

export function keres(fiok: string): SundayClaimRequest {
  const rows = blessed.get();
  const id = asText(rows?.[requestKey(fiok)]) || newId();
  // Stored before the request is sent, since the page may close before the answer comes.
  blessed.set({ ...rows, [requestKey(fiok)]: id });
  const { now } = cfg();
  const tz = Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';
  if (now === null) return { tz, id };
  return { tz, id, now: typeof now === 'string' ? now : `${nap()}T${new Date(now).toTimeString().slice(0, 8)}` };
}
