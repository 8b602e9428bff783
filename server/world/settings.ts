import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { hash } from '../../src/foundation/rng';
import { isRecord } from '../../src/foundation/stored';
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

const DEFAULTS: Partial<GameSettings> = {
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
export function readSettings(content: unknown): GameSettings {
  const { weather, season, leaderboard, notice } = isRecord(content) ? content : {};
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

const held = new WeakMap<Game, { content: string; settings: GameSettings }>();

/** The settings as they stand in the file now; while it can't be read, as they stood before. */
export function gameSettings(game: Game): GameSettings {
  const { dataFolder } = game.settings;
  if (!dataFolder) return readSettings(DEFAULTS);
  const file = join(dataFolder, 'game.json');
  const before = held.get(game);
  let content = before?.content ?? '';
  let settings = before?.settings ?? readSettings(DEFAULTS);
  try {
    if (!existsSync(file)) {
      mkdirSync(dataFolder, { recursive: true });
      writeFileSync(file, `${JSON.stringify(DEFAULTS, null, 2)}\n`);
    }
    content = readFileSync(file, 'utf8');
    if (content === before?.content) return settings;
    settings = readSettings(JSON.parse(content));
  } catch (error) {
    if (content !== before?.content) console.error(`${file} is left aside until it is mended: ${String(error)}`);
  }
  held.set(game, { content, settings });
  return settings;
}
