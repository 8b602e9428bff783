/**
 * The largest values that the game server accepts. Stored values are read within the same bounds, since a single number
 * beyond them makes the server refuse the whole save.
 */

/** The largest count: one thing per millisecond for a hundred years. It is small enough that sums stay exact. */
export const MAX_COUNT = 100 * 365 * 86_400_000;

/** The latest time that a `Date` can hold, in milliseconds since 1970. */
export const LAST_MOMENT = 8.64e15;

/**
 * Maximum lengths. Names come from map data, whose values have up to 255 characters; a place's key also holds its type
 * and position.
 */
export const LENGTHS = { key: 400, name: 300, type: 40 };

const within = (value: unknown, low: number, high: number): number | undefined =>
  typeof value === 'number' && value >= low && value <= high ? value : undefined;

/** A valid count, or nothing. At most half of `MAX_COUNT`, which leaves room for later additions. */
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
