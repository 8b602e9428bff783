import { isRecord } from '../../foundation/stored';

export const DATA_VERSION = 2;

/** The forecast in equal steps. The first slot includes the time of the request. */
export interface ForecastBand {
  /** When the first slot begins, in unix seconds. */
  t0: number;
  /** The length of a slot in seconds. */
  step: number;
  code: number[];
  /** Millimetres that fall in each slot. */
  mm: number[];
}

/** The weather around a position, as it was fetched. */
export interface WeatherData {
  /** A record of another version is still drawn, but never fresh. */
  v: number;
  /** Milliseconds since 1970. */
  fetchedAt: number;
  lon: number;
  lat: number;
  code: number;
  /** Fraction of the sky. */
  cloudCover: number;
  /** Millimetres per hour. */
  precipitation: number;
  /** km/h */
  wind: number;
  /** °C */
  temperature: number | null;
  slots: ForecastBand | null;
  /** Unix seconds. */
  sunrise: number | null;
  sunset: number | null;
}

export const numberOrNull = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null;
const orZero = (value: unknown): number => numberOrNull(value) ?? 0;
export const asRecord = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});
const first = (value: unknown): number | null => (Array.isArray(value) ? numberOrNull(value[0]) : null);

function band(t0: unknown, step: unknown, codes: unknown, fallen: unknown): ForecastBand | null {
  if (numberOrNull(t0) === null || orZero(step) <= 0 || !Array.isArray(codes)) return null;
  const mm: unknown[] = Array.isArray(fallen) ? fallen : [];
  return { t0: orZero(t0), step: orZero(step), code: codes.map(orZero), mm: codes.map((_, i) => orZero(mm[i])) };
}

function readSlots(quarters: unknown): ForecastBand | null {
  const { time, weather_code: codes, precipitation } = asRecord(quarters);
  if (!Array.isArray(time)) return null;
  return band(time[0], time.length > 1 ? orZero(time[1]) - orZero(time[0]) : 900, codes, precipitation);
}

/** Turns the service's answer into a record to store. Missing values become null where the type allows it, else 0. */
export function readForecast(
  answer: Record<string, unknown>,
  asked: Pick<WeatherData, 'fetchedAt' | 'lon' | 'lat'>,
): WeatherData {
  const current = asRecord(answer.current);
  const daily = asRecord(answer.daily);
  return {
    v: DATA_VERSION,
    ...asked,
    code: orZero(current.weather_code),
    cloudCover: orZero(current.cloud_cover) / 100,
    precipitation: (orZero(current.precipitation) * 3600) / (orZero(current.interval) || 3600),
    wind: orZero(current.wind_speed_10m),
    temperature: numberOrNull(current.temperature_2m),
    slots: readSlots(answer.minutely_15),
    sunrise: first(daily.sunrise),
    sunset: first(daily.sunset),
  };
}

/** A record from the device's store. */
export function readStored(stored: unknown): WeatherData | undefined {
  if (!isRecord(stored) || numberOrNull(stored.lon) === null || numberOrNull(stored.lat) === null) return undefined;
  const slots = asRecord(stored.slots);
  return {
    v: orZero(stored.v),
    fetchedAt: orZero(stored.fetchedAt),
    lon: orZero(stored.lon),
    lat: orZero(stored.lat),
    code: orZero(stored.code),
    cloudCover: orZero(stored.cloudCover),
    precipitation: orZero(stored.precipitation),
    wind: orZero(stored.wind),
    temperature: numberOrNull(stored.temperature),
    slots: band(slots.t0, slots.step, slots.code, slots.mm),
    sunrise: numberOrNull(stored.sunrise),
    sunset: numberOrNull(stored.sunset),
  };
}
