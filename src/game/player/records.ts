import { asCount } from '../../foundation/bounds';
import { asText, isRecord, storedRecord } from '../../foundation/stored';
import { asDate, asStreak } from './daily';

const asNumber = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined;

function asAmount(value: unknown): { n: number } | undefined {
  const n = isRecord(value) ? asNumber(value.n) : undefined;
  return n === undefined ? undefined : { n };
}

/** Kept when the player starts over, so that today's gift isn't paid again. */
export const GIFT_DATE = storedRecord({ name: 'daily', read: asDate, text: true });

/** The player's other values. They are deleted together, as when the player starts over. */
export const RECORDS = {
  xp: storedRecord({ name: 'xp', read: asCount }),
  deaths: storedRecord({ name: 'deaths', read: asCount }),
  coins: storedRecord({ name: 'coins', read: asCount }),
  hp: storedRecord({ name: 'hp', read: asAmount }),
  elixir: storedRecord({ name: 'elixir', read: asAmount }),
  name: storedRecord({ name: 'name', read: (text) => asText(text) || undefined, text: true }),
  dailyStreak: storedRecord({ name: 'dailyStreak', read: asStreak }),
  gifts: storedRecord({
    name: 'gifts',
    read: (gifts) => (isRecord(gifts) ? (gifts as Record<string, number>) : undefined),
  }),
};
