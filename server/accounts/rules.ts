import { CONFIG } from '../../src/foundation/config/config';
import { LOCALES } from '../../src/foundation/config/config.services';
import { EMAIL_SHAPE, NAME_SHAPE } from '../../src/windows/form/validate';
import { Refusal } from '../core/refusal';
import { textsFor, type Texts } from './texts';

const { nameMin, nameMax, passMin, passMax, emailMax } = CONFIG.profile;

/**
 * Cuts the text first, since anybody may send thousands of combining marks, which take long to compose. The limit is
 * far above the longest valid address: a lower one could turn a long address into somebody else's.
 */
const compose = (text: string) => text.slice(0, 1000).normalize('NFC');

/** A name as it is stored: composed letters, single spaces. */
export const cleanName = (name: string) => compose(name).replace(/\s+/gu, ' ').trim();

/** A real name as a player name to start from: as many whole words as fit, for half a word may be another name. */
export function suggestName(name: string): string {
  const usable = compose(name).replace(
    /^[^\p{L}\p{N}]+|[^\p{L}\p{M}\p{N}\s_.-]|\p{Default_Ignorable_Code_Point}|\p{sc=Inherited}/gu,
    '',
  );
  const [words = ''] = new RegExp(`^.{0,${nameMax}}(?= |$)`).exec(cleanName(usable)) ?? [];
  return NAME_SHAPE.test(words) ? words : '';
}

/**
 * The key by which names and addresses are compared. In every script it ignores upper and lower case, and differences
 * that can hardly be seen, such as the order of a letter's marks.
 */
export const keyOf = (text: string) =>
  cleanName(text)
    .normalize('NFKC')
    .replace(/\p{M}+/gu, (marks) => [...marks.normalize('NFD')].toSorted().join(''))
    .toUpperCase()
    .toLowerCase();

export const isLocale = (lang: string) => LOCALES.some((locale) => locale === lang);

interface Entries {
  email?: string;
  name?: string;
  password?: string;
}

const RULES: Record<keyof Entries, (value: string, texts: Texts) => string | false> = {
  email: (email, texts) =>
    (!EMAIL_SHAPE.test(email) && texts.emailShape) || (email.length > emailMax && texts.emailLong),
  name(name, texts) {
    const length = [...name].length;
    return ((length < nameMin || length > nameMax) && texts.nameLength) || (!NAME_SHAPE.test(name) && texts.nameShape);
  },
  password: (password, texts) =>
    (password.length < passMin && texts.passwordShort) || (password.length > passMax && texts.passwordLong),
};

/** Refuses new values that break the rules, with a sentence for each. */
export function checkEntries(entries: Entries, lang: string): void {
  const fields: Record<string, string> = {};
  for (const name of Object.keys(entries) as (keyof Entries)[]) {
    const problem = RULES[name](entries[name] ?? '', textsFor(lang));
    if (problem) fields[name] = problem;
  }
  if (Object.keys(fields).length > 0) throw new Refusal(422, 'validation_failed', { fields });
}
