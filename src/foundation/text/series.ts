import { hasText, t, type TextValues } from './strings';

/** Joins sentences into a paragraph, without those that are false or missing. */
export const sentences = (...all: (string | false | undefined)[]): string => all.filter(Boolean).join(' ');

/** The most texts that a series may have. They are numbered from 1 without a gap. */
const MOST_TEXTS = 20;

/** A random text of a series, such as the stories of a kind of place; empty if there is none. */
export function randomText(series: string, random: () => number, values?: TextValues): string {
  const keys = Array.from({ length: MOST_TEXTS }, (_, i) => `${series}.${i + 1}`);
  const end = keys.findIndex((key) => !hasText(key));
  const told = keys.slice(0, end < 0 ? MOST_TEXTS : end).filter(hasText);
  const key = told[Math.floor(random() * told.length)];
  return key ? t(key, values) : '';
}
