import type { CONFIG } from '../../foundation/config/config';
import type { Daypart } from '../../foundation/config/types';
import { isRecord, storedRecord } from '../../foundation/stored';
import type { WeatherConditions } from '../../foundation/weather';
import { flatDistance } from '../earth/geo';
import { conditionsAt, daypartAt, momentAt, NEUTRAL, type WeatherMoment } from './conditions';
import { readForecast, readStored, DATA_VERSION, type WeatherData } from './data';

const stored = storedRecord<WeatherData>({ name: 'weather', read: readStored });

/** Rounds a coordinate to about a kilometre. */
const rounded = (degrees: number) => Math.round(degrees * 100) / 100;

const seconds = (date: Date) => date.getTime() / 1000;

export interface WeatherOptions {
  /** Gives the address of the game server's own forecast, or nothing without a server. */
  szerver?: () => string | null | undefined;
}

/**
 * The weather around the player: a forecast that is fetched seldom, stored on the device, and read for the current
 * time.
 */
export class Weather {
  data: WeatherData | null = null;
  private running: Promise<boolean> | undefined;
  /** After a failure no request goes out before this time. */
  private pausedUntil = 0;

  constructor(
    private readonly cfg: typeof CONFIG.weather,
    private readonly options: WeatherOptions = {},
  ) {
    this.loadCache();
  }

  loadCache(): void {
    this.data = stored.get() ?? this.data;
  }

  saveCache(): void {
    if (this.data) stored.set(this.data);
  }

  ageHours(): number {
    return this.data ? (Date.now() - this.data.fetchedAt) / 3_600_000 : Infinity;
  }

  /** Whether the data is new enough and, when a position is given, near enough. */
  isFresh(lon?: number, lat?: number): boolean {
    const { data, cfg } = this;
    // Data from the future was fetched while the device's clock was fast. If it counted as fresh, it would stay in use
    // until that time.
    const age = Math.abs(this.ageHours());
    if (!data?.fetchedAt || data.v !== DATA_VERSION || age > (cfg.refreshHours || 6)) return false;
    if (lon === undefined || lat === undefined) return true;
    return flatDistance(data, { lon, lat }) <= (cfg.maxDistanceKm || 25) * 1000;
  }

  /** Fetches the weather if an update is due, and resolves to true if new data came. Never rejects. */
  refresh(lon: number, lat: number): Promise<boolean> {
    if (!this.cfg.enabled) return Promise.resolve(false);
    if (this.running) return this.running;
    if (this.isFresh(lon, lat) || Date.now() < this.pausedUntil) return Promise.resolve(false);
    this.running = this.fetchData(lon, lat).finally(() => (this.running = undefined));
    return this.running;
  }

  daypart(now = new Date()): Daypart | null {
    return this.data && daypartAt(this.data, seconds(now), this.cfg.duskMinutes || 45);
  }

  at(now = new Date()): WeatherMoment | null {
    return this.data && momentAt(this.data, seconds(now));
  }

  conditions(now = new Date()): WeatherConditions {
    return this.data ? conditionsAt(this.data, seconds(now)) : { ...NEUTRAL };
  }

  private async fetchData(lon: number, lat: number): Promise<boolean> {
    const timeOut = new AbortController();
    const timer = setTimeout(() => timeOut.abort(), this.cfg.timeoutMs || 6000);
    try {
      const response = await fetch(this.address(lon, lat), { cache: 'no-store', signal: timeOut.signal });
      if (!response.ok) throw new Error(`HTTP ${response.status}`);
      const answer: unknown = await response.json();
      if (!isRecord(answer)) throw new Error('no forecast');
      // Rounded, so that the stored data doesn't reveal where exactly the player was.
      this.data = readForecast(answer, { fetchedAt: Date.now(), lon: rounded(lon), lat: rounded(lat) });
      this.saveCache();
      this.pausedUntil = 0;
      return true;
    } catch (failure) {
      const reason = failure instanceof Error ? failure.message : String(failure);
      console.warn('időjárás:', timeOut.signal.aborted ? 'időtúllépés' : reason);
      this.pausedUntil = Date.now() + (this.cfg.retryMinutes || 10) * 60_000;
      return false;
    } finally {
      clearTimeout(timer);
    }
  }

  /** The address to fetch, with a position rounded to a kilometre or more: the exact one stays on the device. */
  private address(lon: number, lat: number): string {
    const server = this.serverAddress();
    if (server) return `${server}${server.includes('?') ? '&' : '?'}lat=${lat.toFixed(1)}&lon=${lon.toFixed(1)}`;
    return this.cfg.url.replace('{lat}', lat.toFixed(2)).replace('{lon}', lon.toFixed(2));
  }

  private serverAddress(): string | null | undefined {
    try {
      return this.options.szerver?.();
    } catch {
      return null;
    }
  }
}
