import type { Daypart } from '../../foundation/config/types';
import type { WeatherConditions } from '../../foundation/weather';
import { clamp } from '../earth/geo';
import type { WeatherData } from './data';

export const NEUTRAL: Readonly<WeatherConditions> = { cloudCover: 0, rain: 0, snow: 0, fog: false, thunder: false };

type Falling = Pick<WeatherConditions, 'rain' | 'snow' | 'fog' | 'thunder'>;

/** The rain, snow or fog of each WMO weather code below `THUNDERSTORM`. Codes without an entry are dry. */
const CODES: Record<number, Partial<Falling>> = {
  45: { fog: true },
  48: { fog: true },
  // Drizzle, then freezing drizzle.
  51: { rain: 0.35 },
  53: { rain: 0.5 },
  55: { rain: 0.65 },
  56: { rain: 0.35 },
  57: { rain: 0.65 },
  // Rain, then freezing rain.
  61: { rain: 0.55 },
  63: { rain: 0.75 },
  65: { rain: 0.95 },
  66: { rain: 0.55 },
  67: { rain: 0.95 },
  71: { snow: 0.5 },
  73: { snow: 0.7 },
  75: { snow: 0.9 },
  77: { snow: 0.5 },
  // Showers.
  80: { rain: 0.6 },
  81: { rain: 0.8 },
  82: { rain: 1 },
  85: { snow: 0.6 },
  86: { snow: 0.8 },
};

const THUNDERSTORM = 95;
/** Millimetres per hour that are drawn at full strength. */
const FULL_RATE = 3;

/**
 * What to draw for a weather code. The `precipitation` (mm/h) can only strengthen the rain or snow that the code names.
 */
export function decodeCode(code: number, precipitation = 0): Falling & { code: number } {
  const named = code >= THUNDERSTORM ? { rain: 0.9, thunder: true } : CODES[code];
  const { rain = 0, snow = 0, fog = false, thunder = false } = named ?? {};
  const wet = clamp(precipitation / FULL_RATE, 0, 1);
  return { rain: rain && Math.max(rain, wet), snow: snow && Math.max(snow, wet), fog, thunder, code };
}

export interface WeatherMoment {
  code: number;
  /** Millimetres per hour. */
  rate: number;
  /** The index in the forecast band; -1 without a band. */
  slot: number;
}

/** The weather at a time (unix seconds); null after the end of the forecast, so that no old shower is drawn. */
export function momentAt({ slots, code, precipitation }: WeatherData, at: number): WeatherMoment | null {
  if (!slots) return { code, rate: precipitation, slot: -1 };
  const slot = Math.max(0, Math.floor((at - slots.t0) / slots.step));
  const forecast = slots.code[slot];
  if (forecast === undefined) return null;
  return { code: forecast, rate: ((slots.mm[slot] ?? 0) * 3600) / slots.step, slot };
}

/** What to draw at a time (unix seconds). */
export function conditionsAt(data: WeatherData, at: number): WeatherConditions {
  const moment = momentAt(data, at);
  if (!moment) return { ...NEUTRAL };
  const { cloudCover, wind, temperature } = data;
  return { cloudCover, wind, temperature: temperature ?? undefined, ...decodeCode(moment.code, moment.rate) };
}

const DAY = 86_400;

/** The part of the day at a time (unix seconds), by the stored sunrise and sunset; null when these are unknown. */
export function daypartAt({ sunrise, sunset }: WeatherData, at: number, duskMinutes: number): Daypart | null {
  if (!sunrise || !sunset) return null;
  // The same time of day on the stored day, at most twelve hours from its noon.
  const noon = (sunrise + sunset) / 2;
  const time = at - Math.round((at - noon) / DAY) * DAY;
  const dusk = duskMinutes * 60;
  if (time < sunrise - dusk || time > sunset + dusk) return 'night';
  return time < sunrise + dusk || time > sunset - dusk ? 'dusk' : 'day';
}
