import { existsSync, readFileSync } from 'node:fs';

type Dictionary = Record<string, string>;

const dictionaries = new Map<string, Dictionary>();

function dictionaryOf(lang: string): Dictionary {
  const known = dictionaries.get(lang);
  if (known) return known;
  const file = new URL(`../../public/i18n/${lang}.json`, import.meta.url);
  const dictionary = existsSync(file) ? (JSON.parse(readFileSync(file, 'utf8')) as Dictionary) : dictionaryOf('en');
  dictionaries.set(lang, dictionary);
  return dictionary;
}

/** What a reader calls a place: its name, or what it is. */
export function placeName({ name, type }: { name: string; type: string }, lang: string): string {
  return name || (dictionaryOf(lang)[`poi.${type}`] ?? type);
}
