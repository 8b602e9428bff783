import { readFileSync } from 'node:fs';
import type { Locale } from '../../src/foundation/config/config.services';
import { knownLocale } from '../accounts/texts';

type Dictionary = Record<string, string>;

const dictionaries = new Map<Locale, Dictionary>();

function dictionaryOf(lang: Locale): Dictionary {
  const known = dictionaries.get(lang);
  if (known) return known;
  const file = new URL(`../../public/i18n/${lang}.json`, import.meta.url);
  const dictionary = JSON.parse(readFileSync(file, 'utf8')) as Dictionary;
  dictionaries.set(lang, dictionary);
  return dictionary;
}

/** A text of the game as its page shows it. */
export const gameText = (key: string, lang: string): string | undefined => dictionaryOf(knownLocale(lang))[key];

/** The name of a place, or of its type in the reader's language if the place has none. */
export function placeName({ name, type }: { name: string; type: string }, lang: string): string {
  return name || (gameText(`poi.${type}`, lang) ?? type);
}
