import { currentUser } from '../../foundation/client/auth';
import { LOCALE } from '../../foundation/text/strings';
import type { GeoPoint } from '../../map/earth/geo';

export interface DemoStart extends GeoPoint {
  country?: string | undefined;
}

let running = false;

/** Whether this is a demonstration, in which the player walks by tapping on the map. */
export const demoRuns = (): boolean => running;

/** From now on the demonstration makes up the player's positions. */
export const beginDemo = (): void => void (running = true);

/** Where the signed-in account's demonstration begins; undefined for an ordinary account. */
export function demoInfo(): DemoStart | undefined {
  const { lat, lon, country } = currentUser()?.demo ?? {};
  const start = { lat: Number.parseFloat(String(lat)), lon: Number.parseFloat(String(lon)), country };
  return Number.isFinite(start.lat) && Number.isFinite(start.lon) ? start : undefined;
}

/** Whether the game already runs in the account's language. If not, the page may be about to reload in it. */
export function isInAccountLanguage(): boolean {
  const { lang } = currentUser() ?? {};
  return !lang || lang === LOCALE;
}
