import { CONFIG } from '../config/config';
import { announce } from '../events';
import { asText, isRecord, storedRecord } from '../stored';
import { LOCALE } from '../text/strings';
import type { WeatherConditions } from '../weather';
import { call, enabled as serverEnabled } from './api';

const WEATHER_KINDS = ['rain', 'snow', 'clear'] as const;
const SEASON_SWITCHES = ['on', 'off'] as const;

export type WeatherKind = (typeof WEATHER_KINDS)[number];
export type SeasonSwitch = (typeof SEASON_SWITCHES)[number];

/** A message of the game's administrators; an edited one comes with a new id. */
export interface SystemNotice {
  id: string;
  lang: string;
  title: string;
  body: string;
}

/** The administrators' settings for all players. All but the notice are set by country code. */
interface ServerSettings {
  weather: Record<string, WeatherKind>;
  notice: SystemNotice | null;
  leaderboard: string[];
  season: Record<string, SeasonSwitch>;
}

interface GameSettings extends ServerSettings {
  /** The time of the last answer; 0 when there was none. */
  at: number;
  lang: string | null;
}

const isCountry = (code: unknown): code is string => typeof code === 'string' && /^[a-z]{2}$/.test(code);

const orszagok = (codes: unknown): string[] => (Array.isArray(codes) ? codes.filter(isCountry) : []);

function byCountry<T extends string>(values: unknown, allowed: readonly T[]): Record<string, T> {
  if (!isRecord(values)) return {};
  const known = (entry: [string, unknown]): entry is [string, T] =>
    isCountry(entry[0]) && allowed.some((value) => value === entry[1]);
  return Object.fromEntries(Object.entries(values).filter(known));
}

function readNotice(notice: unknown): SystemNotice | null {
  if (!isRecord(notice)) return null;
  const { id, lang, title, body } = notice;
  if (typeof id !== 'string' || typeof body !== 'string' || body.trim() === '') return null;
  return {
    id,
    lang: asText(lang) || LOCALE,
    title: asText(title),
    body,
  };
}

const readSettings = (answer: Record<string, unknown>): ServerSettings => ({
  weather: byCountry(answer.weather, WEATHER_KINDS),
  notice: readNotice(answer.notice),
  leaderboard: orszagok(answer.leaderboard),
  season: byCountry(answer.season, SEASON_SWITCHES),
});

function olvas(stored: unknown): GameSettings | undefined {
  if (!isRecord(stored) || typeof stored.at !== 'number') return undefined;
  return { at: stored.at, lang: typeof stored.lang === 'string' ? stored.lang : null, ...readSettings(stored) };
}

const record = storedRecord<GameSettings>({ name: 'game', read: olvas });

const lattam = storedRecord<string[]>({
  name: 'sysmsg',
  read: (ids) => (Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : undefined),
});

/** Read only once: settings that another tab fetched would otherwise take effect here without an event. */
let held: GameSettings = record.get() ?? { at: 0, lang: null, ...readSettings({}) };

function hold(settings: GameSettings): void {
  held = settings;
  record.set(settings);
}

const friss = (): boolean => Date.now() - held.at < (CONFIG.gameState.maxAgeHours || 12) * 3_600_000;

export const enabled = (): boolean => CONFIG.gameState.enabled;

let running: Promise<boolean> | undefined;

/** Fetches the settings; true if the server sent them. */
export function load(): Promise<boolean> {
  if (!enabled() || !serverEnabled()) return Promise.resolve(false);
  running ??= fetchSettings().finally(() => (running = undefined));
  return running;
}

async function fetchSettings(): Promise<boolean> {
  const answer = await call(`game?lang=${encodeURIComponent(LOCALE)}`, { auth: false }).catch(() => null);
  if (answer?.status !== 200 || !isRecord(answer.data)) return false;
  const settings = readSettings(answer.data);
  const before = effect(held, friss());
  hold({ at: Date.now(), lang: LOCALE, ...settings });
  if (effect(settings, true) !== before) announce('kestrine:game');
  return true;
}

/** What the settings change in the game, as a text to compare. Outdated settings change neither weather nor season. */
const effect = ({ weather, notice, leaderboard, season }: ServerSettings, fresh: boolean): string =>
  JSON.stringify([fresh ? weather : {}, notice, leaderboard, fresh ? season : {}]);

const current = <T>(values: Record<string, T>, code: string | null | undefined): T | null =>
  code && friss() && Object.hasOwn(values, code) ? (values[code] ?? null) : null;

/** The weather set for a country; null if the real weather applies. */
export const weatherFor = (code?: string | null): WeatherKind | null => current(held.weather, code);

/** The winter theme's switch for a country; null if the date decides. */
export const seasonFor = (code?: string | null): SeasonSwitch | null => current(held.season, code);

const OVERRIDES: Record<WeatherKind, (wind: number) => Partial<WeatherConditions>> = {
  rain: (wind) => ({ cloudCover: 0.9, rain: 0.8, wind: Math.max(wind, 12) }),
  // A gentle wind, so that the snow doesn't fly sideways.
  snow: (wind) => ({ cloudCover: 0.9, snow: 0.8, wind: Math.min(Math.max(wind, 4), 8) }),
  clear: (wind) => ({ cloudCover: 0, wind: Math.min(wind, 8) }),
};

/** The weather to draw: the real conditions, changed to match `kind` if one is set. */
export function conditionsFor(kind: WeatherKind, real?: Partial<WeatherConditions>): WeatherConditions;
export function conditionsFor(kind: WeatherKind | null, real: WeatherConditions): WeatherConditions;
export function conditionsFor(
  kind: WeatherKind | null,
  real: Partial<WeatherConditions> = {},
): Partial<WeatherConditions> {
  if (!kind) return real;
  const { cloudCover = 0, wind, temperature, code } = real;
  return {
    cloudCover,
    rain: 0,
    snow: 0,
    fog: false,
    thunder: false,
    temperature,
    code,
    ...OVERRIDES[kind](Number.isFinite(wind) ? Number(wind) : 8),
  };
}

/**
 * Whether the leaderboard is on in this country or, without a code, in any. Outdated settings count too: the server
 * decides anyway.
 */
export const leaderboardOn = (code?: string | null): boolean =>
  code ? held.leaderboard.includes(code) : held.leaderboard.length > 0;

/** Stores whether the leaderboard of a country is on, after the server was asked for it. */
export function noteLeaderboard(code: string, on: boolean): void {
  if (!isCountry(code) || leaderboardOn(code) === on) return;
  const others = held.leaderboard.filter((listed) => listed !== code);
  hold({ ...held, leaderboard: on ? [...others, code].toSorted() : others });
}

/** The notice that this device still has to show, if any. */
export function pendingNotice(): SystemNotice | null {
  const { notice, lang } = held;
  if (!notice || !friss() || lang !== LOCALE || notice.lang !== LOCALE) return null;
  return lattam.get()?.includes(notice.id) ? null : notice;
}

/** Remembers that the player closed the notice, so that this device never shows this version of it again. */
export function acknowledge(id: string): void {
  if (id === '') return;
  const others = (lattam.get() ?? []).filter((seen) => seen !== id);
  lattam.set([...others, id].slice(-30));
}
