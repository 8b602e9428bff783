import { hash } from '../../src/foundation/rng';
import { isRecord } from '../../src/foundation/stored';
import { editedFile, provideFile } from '../core/edited';
import type { Game } from '../core/game';
import { COUNTRIES } from '../places/countries';

/**
 * What an administrator sets for all players, in `game.json` of the data folder. Countries are codes of two lower-case
 * letters.
 */
export interface GameSettings {
  weather: Record<string, 'rain' | 'snow' | 'clear'>;
  season: Record<string, 'on' | 'off'>;
  /** The countries with a leaderboard. */
  leaderboard: string[];
  /** Shown once on each device, and again when its text or its version changes. A blank body shows nothing. */
  notice: { version: number; texts: Record<string, NoticeText> };
}

interface NoticeText {
  title: string;
  body: string;
}

export interface Notice extends NoticeText {
  id: string;
  lang: string;
}

/** What an administrator finds in the file at first. */
const FIRST: Partial<GameSettings> = {
  weather: {},
  season: {},
  notice: { version: 1, texts: { en: { title: '', body: '' }, hu: { title: '', body: '' } } },
};

/**
 * Earlier servers wrote this list of countries with a leaderboard into every file. Nobody chose it, so the file is read
 * as if the list were missing.
 */
const UNCHOSEN = JSON.stringify(['hr', 'hu']);

const isCountry = (code: unknown): code is string => COUNTRIES.includes(code as string);

function byCountry<T extends string>(value: unknown, allowed: readonly T[]): Record<string, T> {
  if (!isRecord(value)) return {};
  const entries = Object.entries(value) as [string, T][];
  return Object.fromEntries(entries.filter(([code, kind]) => isCountry(code) && allowed.includes(kind)));
}

const readCountries = (codes: unknown): string[] =>
  Array.isArray(codes) && JSON.stringify(codes) !== UNCHOSEN ? codes.filter(isCountry) : COUNTRIES;

function readTexts(value: unknown): Record<string, NoticeText> {
  if (!isRecord(value)) return {};
  const texts = Object.entries(value).flatMap(([lang, text]) => {
    if (!isRecord(text) || typeof text.body !== 'string' || !text.body.trim()) return [];
    return [[lang, { title: typeof text.title === 'string' ? text.title : '', body: text.body }] as const];
  });
  return Object.fromEntries(texts);
}

/** Keeps what is valid of an edited file, entry by entry. */
export function readSettings({ weather, season, leaderboard, notice }: Record<string, unknown>): GameSettings {
  const { version, texts } = isRecord(notice) ? notice : {};
  return {
    weather: byCountry(weather, ['rain', 'snow', 'clear']),
    season: byCountry(season, ['on', 'off']),
    leaderboard: readCountries(leaderboard),
    notice: { version: Number(version) || 0, texts: readTexts(texts) },
  };
}

/** The notice in one language, or null: players never get one that they can't read. */
export function noticeFor({ notice }: GameSettings, lang: string): Notice | null {
  const text = Object.hasOwn(notice.texts, lang) ? notice.texts[lang] : undefined;
  if (!text) return null;
  const id = hash(JSON.stringify([notice.version, lang, text.title, text.body])).toString(36);
  return { id: `${notice.version}-${id}`, lang, ...text };
}

/** Each value with its name, as an administrator writes it. */
const entriesOf = (settings: Record<string, unknown>): string[] =>
  Object.entries(settings).flatMap(([name, values]) => {
    if (Array.isArray(values)) return values.map((value) => `"${name}": [${JSON.stringify(value)}]`);
    if (!isRecord(values)) return `"${name}": ${JSON.stringify(values)}`;
    return Object.entries(values).map(([key, value]) => `"${name}": { "${key}": ${JSON.stringify(value)} }`);
  });

/** Logs the values in the file that have no effect, except in the notice, which may be half written. */
function logIdleValues(edited: Record<string, unknown>, settings: GameSettings): void {
  const read = entriesOf({ ...settings, notice: edited['notice'] });
  const idle = entriesOf(edited).filter((entry) => !read.includes(entry));
  if (idle.length > 0) console.error(`These values in game.json do nothing: ${idle.join(', ')}`);
}

const files = new WeakMap<Game, () => GameSettings>();

function openFile({ settings: { dataFolder } }: Game): () => GameSettings {
  if (dataFolder) provideFile(dataFolder, 'game.json', FIRST);
  const file = editedFile(dataFolder, 'game.json', 'an object in { }', isRecord, {});
  let known: Record<string, unknown> = {};
  let settings = readSettings(known);

  return () => {
    const edited = file();
    if (edited === known) return settings;
    known = edited;
    settings = readSettings(edited);
    logIdleValues(edited, settings);
    return settings;
  };
}

/** The settings as they stand in the file now; while it is damaged, as they stood before. */
export function gameSettings(game: Game): GameSettings {
  const read = files.get(game) ?? openFile(game);
  files.set(game, read);
  return read();
}
