import type english from '../../../public/i18n/en.json';
import { CONFIG } from '../config/config';
import type { Locale } from '../config/config.services';
import { receive } from '../receive';
import { storedRecord } from '../stored';
import { ragoz } from './ragok';

export type TextKey = keyof typeof english;
export type TextValues = Record<string, string | number | null | undefined>;

type Dictionary = Record<string, string>;

/** Shown when the dictionaries can't be loaded. */
export const NO_STRINGS =
  'The game’s texts could not be loaded. Check your connection and reload the page. · ' +
  'A játék szövegei nem tölthetők be. Ellenőrizd a kapcsolatot, és töltsd újra az oldalt.';

/** The interface language; fixed from the end of `loadStrings` on. */
export let LOCALE: Locale = CONFIG.fallbackLocale;

let DICT: Dictionary = {};
let BASE: Dictionary = {};

const asLocale = (code: unknown): Locale | undefined => CONFIG.i18n.locales.find((listed) => listed === code);

const choice = storedRecord<Locale>({ name: 'locale', read: asLocale, text: true });

/** The language that the player chose, or the empty text. */
export const savedLocale = (): Locale | '' => choice.get() ?? '';

/** Stores the player's choice for the next start. A code that isn't listed restores the automatic choice. */
export function setLocale(code: string): void {
  const listed = asLocale(code);
  if (listed) choice.set(listed);
  else choice.clear();
}

function platformLanguages(): readonly string[] {
  if (typeof navigator === 'undefined') return [];
  return navigator.languages?.length ? navigator.languages : [navigator.language].filter(Boolean);
}

export function pickLocale(preferred = platformLanguages()): Locale {
  const saved = savedLocale();
  if (saved) return saved;
  if (CONFIG.locale !== 'auto') return asLocale(CONFIG.locale) ?? CONFIG.fallbackLocale;
  for (const tag of preferred) {
    const listed = asLocale(tag.slice(0, 2).toLowerCase());
    if (listed) return listed;
  }
  return CONFIG.fallbackLocale;
}

async function fetchJson(file: string, cache: RequestCache): Promise<unknown> {
  const answer = await receive(file, { cache });
  if (answer.status >= 500) throw new Error(`${file}: ${answer.status}`);
  return answer.ok ? answer.json() : undefined;
}

/**
 * A file of this language, or nothing; the caller decides what a missing file means. Since phones lose single requests,
 * a failed one is repeated once, past the browser's cache, which may hold a truncated file.
 */
export async function fetchDict(code: Locale, sub: '' | 'quiz/' | 'legal/' = ''): Promise<unknown> {
  const load = (cache: RequestCache) => fetchJson(`${CONFIG.i18n.dir}${sub}${code}.json`, cache);
  const content = await load('no-cache')
    .catch(() => load('reload'))
    .catch(() => undefined);
  return typeof content === 'object' && content !== null ? content : undefined;
}

/** Loads everything that `t` needs. False: no text can be shown, so nothing may start. */
export async function loadStrings(): Promise<boolean> {
  const fallback = CONFIG.fallbackLocale;
  LOCALE = pickLocale();
  const [base, chosen] = await Promise.all([
    fetchDict(fallback) as Promise<Dictionary | undefined>,
    LOCALE === fallback ? undefined : (fetchDict(LOCALE) as Promise<Dictionary | undefined>),
  ]);
  BASE = base ?? {};
  DICT = chosen ?? BASE;
  return base !== undefined;
}

const own = (dictionary: Dictionary, key: string): string | undefined =>
  Object.hasOwn(dictionary, key) ? dictionary[key] : undefined;

/** Whether a key that was built from data has a text, such as the next one of a numbered series. */
export const hasText = (key: string): key is TextKey => (own(DICT, key) ?? own(BASE, key)) !== undefined;

/** The text of a key, in the right plural form and with `values` in its placeholders. */
export function t(key: TextKey, values?: TextValues): string {
  const text = own(DICT, key) ?? own(BASE, key) ?? key;
  if (!values) return text;
  const value = (name: string) => (Object.hasOwn(values, name) ? (values[name] ?? undefined) : undefined);
  return pluralForm(text, value).replace(/\{(\w+)(?::(\w+))?\}/g, (written, name: string, modifier?: string) => {
    const filled = value(name);
    if (filled === undefined) return written;
    return String(modifier ? ragoz(LOCALE, modifier, filled) : filled);
  });
}

type ValueOf = (name: string) => string | number | undefined;

function pluralForm(text: string, value: ValueOf): string {
  const forms = text.split('|');
  const [first = text] = forms;
  if (forms.length === 1) return text;
  const count = value('n') ?? elsoSzam(first, value);
  return count === undefined
    ? text
    : (forms[Math.min(forms.length - 1, alakSzama(Number(count), forms.length))] ?? text);
}

/** The value of the first placeholder without a modifier whose value is a number. */
function elsoSzam(form: string, value: ValueOf): string | number | undefined {
  return [...form.matchAll(/\{(\w+)\}/g)]
    .map(([, name = '']) => value(name))
    .find((filled) => filled !== undefined && String(filled).trim() !== '' && Number.isFinite(Number(filled)));
}

/** Plural rules by language; null where the platform has none. */
const SZABALYOK = new Map<Locale, Intl.PluralRules | null>();

function pluralRules(): Intl.PluralRules | null {
  let rules = SZABALYOK.get(LOCALE);
  if (rules === undefined) {
    try {
      rules = new Intl.PluralRules(LOCALE);
    } catch {
      rules = null;
    }
    SZABALYOK.set(LOCALE, rules);
  }
  return rules;
}

function builtInCategory(count: number): Intl.LDMLPluralRule {
  if (count === 1) return 'one';
  const few = [2, 3, 4].includes(count % 10) && ![12, 13, 14].includes(count % 100);
  return few ? 'few' : 'other';
}

/** The index of the form that fits the count. The forms are singular and plural, or one, few and other. */
function alakSzama(count: number, forms: number): number {
  const category = pluralRules()?.select(count) ?? builtInCategory(count);
  if (category === 'one') return 0;
  return forms >= 3 && category !== 'few' ? 2 : 1;
}

/** Fills the page's fixed texts, which name their keys in `data-i18n` and `data-i18n-title`. */
export function applyStaticStrings(root: ParentNode = document): void {
  for (const marked of root.querySelectorAll<HTMLElement>('[data-i18n]')) {
    marked.textContent = t(marked.dataset.i18n as TextKey);
  }
  for (const marked of root.querySelectorAll<HTMLElement>('[data-i18n-title]')) {
    marked.title = t(marked.dataset.i18nTitle as TextKey);
  }
  document.title = t('app.title');
}
