import { FORECAST } from '../../src/foundation/config/config.view';
import type { GeoPoint } from '../../src/map/earth/geo';
import { numberOrNull, asRecord } from '../../src/map/weather/data';
import type { Game } from '../core/game';
import { Refusal } from '../core/refusal';
import { cellMiddle } from './cells';
import type { Forecast } from './weather';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/** Milliseconds that players wait for the service; the game gives up its own request after six seconds. */
const TIMEOUT_MS = 4000;
/** A single failure may be due to the cell; this many in a row mean that the service is down. */
const FAILURES = 3;
/** Characters of the longest answer that is read: several times as many as a forecast has. */
const MAX_LENGTH = 2 ** 14;
/** Enough for an area as large as the European Union. */
const MAX_CELLS = 5000;

interface Cell {
  askedAt: number;
  /** Milliseconds until the service may be asked again. */
  lasts: number;
  forecast: Promise<Forecast | undefined>;
}

const list = (value: unknown) => (Array.isArray(value) ? value.map(numberOrNull) : []);

/** The part of an answer that the game reads; undefined if the answer doesn't tell the weather. */
function readForecast(answer: unknown): Forecast | undefined {
  const { current, minutely_15: quarters, daily } = asRecord(answer);
  const now = asRecord(current);
  const { time, weather_code, precipitation } = asRecord(quarters);
  const { sunrise, sunset } = asRecord(daily);
  const code = numberOrNull(now.weather_code);
  if (code === null) return undefined;
  return {
    current: {
      weather_code: code,
      cloud_cover: numberOrNull(now.cloud_cover),
      precipitation: numberOrNull(now.precipitation),
      temperature_2m: numberOrNull(now.temperature_2m),
      wind_speed_10m: numberOrNull(now.wind_speed_10m),
      interval: numberOrNull(now.interval),
    },
    minutely_15: { time: list(time), weather_code: list(weather_code), precipitation: list(precipitation) },
    daily: { sunrise: list(sunrise), sunset: list(sunset) },
  };
}

async function readBody({ body }: Response): Promise<unknown> {
  const decoder = new TextDecoder();
  let text = '';
  for await (const bytes of body ?? []) {
    text += decoder.decode(bytes, { stream: true });
    if (text.length > MAX_LENGTH) throw new Error('too long an answer');
  }
  return JSON.parse(text);
}

/** The weather service's forecasts: one for each cell and hour, which all players there share. */
export function sharedForecasts(origin: string, game: Pick<Game, 'now' | 'attempts'>, timeoutMs = TIMEOUT_MS) {
  /** The latest forecasts, by the path that is requested from the service. The oldest come first. */
  const cells = new Map<string, Cell>();
  let failures = 0;
  let askedAt = 0;

  const isWithin = (ms: number, since: number) => Math.abs(game.now() - since) < ms;

  async function request(path: string): Promise<Forecast | undefined> {
    try {
      const response = await fetch(new URL(path, origin), { signal: AbortSignal.timeout(timeoutMs) });
      if (!response.ok) throw new Error(`HTTP ${response.status}`);
      const forecast = readForecast(await readBody(response));
      if (!forecast) throw new Error('no forecast');
      failures = 0;
      return forecast;
    } catch (error) {
      failures += 1;
      if (failures === 1) console.error(`No weather from ${origin}: ${String(error)}`);
      return undefined;
    }
  }

  function ask(path: string): Cell {
    askedAt = game.now();
    const cell: Cell = { askedAt, lasts: HOUR, forecast: request(path) };
    void cell.forecast.then((forecast) => {
      if (!forecast) cell.lasts = MINUTE;
    });
    cells.delete(path);
    cells.set(path, cell);
    const [oldest = path] = cells.keys();
    if (cells.size > MAX_CELLS) cells.delete(oldest);
    return cell;
  }

  /** `sender` is the address of whoever asks. */
  return async (place: GeoPoint, sender: string): Promise<Forecast> => {
    const { lat, lon } = cellMiddle(place);
    const path = FORECAST.replace('{lat}', lat.toFixed(2)).replace('{lon}', lon.toFixed(2));
    let cell = cells.get(path);
    if (!cell || !isWithin(cell.lasts, cell.askedAt)) {
      // One request a minute finds out whether a dead service is back.
      if (failures >= FAILURES && isWithin(MINUTE, askedAt)) throw new Refusal(503, 'server_error');
      game.attempts.count('weather', { sender });
      cell = ask(path);
    }
    const forecast = await cell.forecast;
    if (!forecast) throw new Refusal(503, 'server_error');
    return forecast;
  };
}
