/** Members of request bodies that several parts of the game share. */
export const text = (maxLength: number, minLength = 0) => ({ type: 'string', minLength, maxLength });

/** Bytes of a request: several times what the game's own take, and soon read. */
export const LONGEST = 2 ** 18;

/** Names come from map data, where a value has up to 255 characters; a key adds type and position to it. */
export const NAME = text(300);
export const KEY = text(400, 1);
export const TYPE = text(40);

/** Where no rule of the game sets a limit: one each millisecond for a hundred years, so that sums stay exact. */
export const COUNT = { type: 'integer', minimum: 0, maximum: 100 * 365 * 86_400_000 };

/** The farthest moment that a date can hold. */
export const LAST_MOMENT = 8.64e15;
export const MOMENT = { type: 'number', minimum: 0, maximum: LAST_MOMENT };

/** A position may be unknown: then both are null. */
export const POSITION = {
  lon: { type: ['number', 'null'], minimum: -180, maximum: 180, default: null },
  lat: { type: ['number', 'null'], minimum: -90, maximum: 90, default: null },
};

export const iso = (moment: number) => new Date(moment).toISOString();
