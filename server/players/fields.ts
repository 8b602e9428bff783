import { LAST_MOMENT, LENGTHS, MAX_COUNT } from '../../src/foundation/bounds';

export { LAST_MOMENT };

// Schemas for members that occur in the request bodies of several parts of the game.

export const text = (maxLength: number, minLength = 0) => ({ type: 'string', minLength, maxLength });

/** The longest upload, in bytes: several times what the game sends, and still quickly read. */
export const LONGEST_UPLOAD = 2 ** 18;

/** More than a device has room for; the server's quota of places ends there too. */
export const MOST_PLACES = 8000;

export const NAME = text(LENGTHS.name);
export const KEY = text(LENGTHS.key, 1);
export const TYPE = text(LENGTHS.type);

/** A count that no rule of the game limits. */
export const COUNT = { type: 'integer', minimum: 0, maximum: MAX_COUNT };

export const MOMENT = { type: 'number', minimum: 0, maximum: LAST_MOMENT };

/** A position may be unknown: then both are null. */
export const POSITION = {
  lon: { type: ['number', 'null'], minimum: -180, maximum: 180, default: null },
  lat: { type: ['number', 'null'], minimum: -90, maximum: 90, default: null },
};

export const iso = (moment: number) => new Date(moment).toISOString();
