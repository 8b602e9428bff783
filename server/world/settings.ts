import { hash } from '../../src/foundation/rng';
import { isRecord } from '../../src/foundation/stored';
import { editedFile, provideFile } from '../core/edited';
import type { Game } from '../core/game';
import { COUNTRIES } from '../places/countries';

/** What an administrator sets for everybody, in `game.json` of the data folder. Countries are two small letters. */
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

/** Earlier servers wrote this list into every file. Nobody chose it, so it counts as none. */
const UNCHOSEN = JSON.stringify(['hr', 'hu']);

const isCountry = (code: unknown): code is string => typeof code === 'string' && /^[a-z]{2}$/.test(code);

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

const files = new WeakMap<Game, () => Record<string, unknown>>();

function openFile({ settings: { dataFolder } }: Game): () => Record<string, unknown> {
  if (dataFolder) provideFile(dataFolder, 'game.json', FIRST);
  return editedFile(dataFolder, 'game.json', 'an object in { }', isRecord, {});
}

/** The settings as they stand in the file now; while it is damaged, as they stood before. */
export function gameSettings(game: Game): GameSettings {
  const file = files.get(game) ?? openFile(game);
  files.set(game, file);
  return readSettings(file());
}
