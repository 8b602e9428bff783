/**
 * The largest values that the game server accepts. Stored values are read within the same bounds, since a single number
 * beyond them makes the server refuse the whole save.
 */

/** The largest number of things: one each millisecond for a hundred years, so that sums stay exact. */
export const MAX_COUNT = 100 * 365 * 86_400_000;

/** The farthest moment that a date can hold. */
export const LAST_MOMENT = 8.64e15;

/** Names come from map data, where a value has up to 255 characters; a key adds type and position to it. */
export const LENGTHS = { key: 400, name: 300, type: 40 };

const within = (value: unknown, low: number, high: number): number | undefined =>
  typeof value === 'number' && value >= low && value <= high ? value : undefined;

/** A number of things, or nothing. At most half of `MAX_COUNT`, which leaves room for all that will be added. */
export function asCount(value: unknown): number | undefined {
  const n = within(value, 0, MAX_COUNT / 2);
  return n === undefined ? undefined : Math.round(n);
}

/** Milliseconds since 1970, or nothing. */
export function asMoment(value: unknown): number | undefined {
  const ms = within(value, 1, LAST_MOMENT);
  return ms === undefined ? undefined : Math.floor(ms);
}

export const asLon = (value: unknown): number | undefined => within(value, -180, 180);
export const asLat = (value: unknown): number | undefined => within(value, -90, 90);

export const isPlaceKey = (key: string): boolean => key !== '' && key.length <= LENGTHS.key && !key.includes('\0');

/** A place's name or type, cut to the length that the server accepts. */
export const asLabel = (value: unknown, of: 'name' | 'type'): string =>
  typeof value === 'string' ? value.replaceAll('\0', '').slice(0, LENGTHS[of]) : '';
