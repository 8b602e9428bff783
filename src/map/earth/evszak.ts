import type { SeasonSwitch } from '../../foundation/client/gamestate';
import { CONFIG } from '../../foundation/config/config';
import type { Season } from '../../foundation/config/types';
import { today } from '../../foundation/day';

type Seasons = Record<string, Season>;

/** The month and day in the device's time zone as "MM-DD". Such texts sort by date. */
export const honapNap = (date: Date): string => today(date.getTime()).slice('2026-'.length);

/** Whether a day ("MM-DD") lies in a span, both ends included. The span may cross the new year. */
export function bennVan(day: string, from?: string, to?: string): boolean {
  if (!from || !to) return false;
  return from <= to ? from <= day && day <= to : day >= from || day <= to;
}

/** The first season that includes the date. */
export function evszakDatum(date: Date, seasons: Seasons): string | null {
  const day = honapNap(date);
  return Object.keys(seasons).find((name) => bennVan(day, seasons[name]?.from, seasons[name]?.to)) ?? null;
}

/** The same day half a year later, or the last day of that month if it is shorter. */
function halfYearLater(date: Date): Date {
  const year = date.getFullYear();
  const month = date.getMonth() + 6;
  const lastDay = new Date(year, month + 1, 0).getDate();
  return new Date(year, month, Math.min(date.getDate(), lastDay));
}

export interface SeasonOptions {
  date?: Date;
  /** A country code; without one, the seasons have their northern dates. */
  country?: string | null;
  /** The game server's setting for the country: "on" shows the first season, "off" none. */
  override?: SeasonSwitch | null;
  /** What the page's address asks for: a season, or "none". */
  forced?: string | null;
  seasons?: Seasons;
}

/** The season to show, or null for the ordinary look. */
export function evszak(options: SeasonOptions = {}): string | null {
  const { southern, tropical } = CONFIG.style;
  const { date = new Date(), override, forced, seasons = CONFIG.style.seasons } = options;
  if (forced === 'none') return null;
  if (forced && Object.hasOwn(seasons, forced)) return forced;
  if (override === 'off') return null;
  if (override === 'on') return Object.keys(seasons)[0] ?? null;
  const country = options.country ?? '';
  if (tropical.includes(country)) return null;
  return evszakDatum(southern.includes(country) ? halfYearLater(date) : date, seasons);
}

/** The style sheet of a season, or that of the ordinary look. */
export function temaFajl(name?: string | null): string {
  const { theme, seasons } = CONFIG.style;
  return (name && Object.hasOwn(seasons, name) && seasons[name]?.theme) || theme;
}
