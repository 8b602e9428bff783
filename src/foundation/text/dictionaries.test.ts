/*
 * Checks the committed JSON texts against the settings and against English. The globs load the
 * files eagerly, so the tests read plain objects without any request, and byCode pairs each
 * content with its language code, which the per-language tests carry in their names. English sets
 * the keys and placeholders that the other dictionaries must have; CONFIG sets the languages, the
 * quiz groups and the keys that game data refers to.
 */
import { expect, test } from 'vitest';
import { CONFIG, type QuizBank } from '../config/config';
import { ITEMS } from '../config/config.items';
import { ragoz } from './ragok';

type LegalTexts = Record<string, { title: string; intro: string; parts: Record<string, string> }>;

/** The committed files by language code. */
function byCode<T>(files: Record<string, T>): [code: string, content: T][] {
  // Both ends of the path go in one call: '/public/i18n/quiz/hu.json' becomes 'hu'.
  return Object.entries(files).map(([path, content]) => [path.replace(/^.*\/|\.json$/g, ''), content]);
}

const dictionaries = byCode(
  import.meta.glob<Record<string, string>>('/public/i18n/*.json', { eager: true, import: 'default' }),
);
const banks = byCode(import.meta.glob<QuizBank>('/public/i18n/quiz/*.json', { eager: true, import: 'default' }));
const legalPages = byCode(
  import.meta.glob<LegalTexts>('/public/i18n/legal/*.json', { eager: true, import: 'default' }),
);
const english = new Map(dictionaries).get('en') ?? {};

const placeholders = (text = '') => new Set(Array.from(text.matchAll(/\{(\w+)/g), ([, name]) => name));

test.each([
  ['dictionary', dictionaries],
  ['quizzes', banks],
  ['legal pages', legalPages],
])('every language that the game offers has its %s', (_, files) => {
  // Only the locales are sorted here, so the glob has to list its paths in alphabetical order.
  expect(files.map(([code]) => code)).toEqual(CONFIG.i18n.locales.toSorted());
});

test.each(dictionaries)('the %s dictionary fits the English one', (code, texts) => {
  expect(Object.keys(texts)).toEqual(Object.keys(english));
  // Matches alakSzama in strings.ts: Czech has a 'few' category and needs one, few and other;
  // German has none and needs two forms.
  const forms = new Intl.PluralRules(code).resolvedOptions().pluralCategories.includes('few') ? 3 : 2;
  for (const [key, text] of Object.entries(texts)) {
    expect(text.trim(), key).not.toBe('');
    expect([1, forms], key).toContain(text.split('|').length);
    // Each form is held against the whole English text, so a singular can't leave out a
    // placeholder. Sets ignore order and repeats.
    for (const form of text.split('|')) expect(placeholders(form), key).toEqual(placeholders(english[key]));
    for (const [, modifier = ''] of text.matchAll(/\{\w+:(\w+)\}/g)) {
      // ragoz returns the value unchanged when it has no rule, so a misspelt modifier shows up as
      // a plain 'Medve'.
      expect(ragoz(code, modifier, 'Medve'), `${key}: ${modifier}`).not.toBe('Medve');
    }
  }
});

test('everything that the settings name has a text', () => {
  const { poi, enemyPool, enemies, progress, market, quests } = CONFIG;
  const named = {
    poi: Object.keys(poi.types).flatMap((type) => [type, `${type}.desc.1`]),
    foe: Object.values(enemyPool).flat(),
    item: ITEMS,
    'quest.quiz': Object.keys(enemyPool),
    'quest.kind': Object.values(quests.defs).map(({ kind }) => kind),
    'riddle.sym': quests.riddle.symbols,
    'riddle.level': quests.riddle.difficulties.map(({ id }) => id),
    'battle.key': enemies.reaction.keys.map(({ id }) => id),
  };
  const keys = [
    ...Object.entries(named).flatMap(([family, ids]) => ids.map((id) => `${family}.${id}`)),
    ...progress.ranks.map(({ key }) => key),
    ...Object.values(quests.defs).map(({ key }) => key),
    ...market.items.flatMap(({ key, desc, full, unit }) => [key, desc, full ?? key, unit]),
  ];
  expect(keys.filter((key) => !Object.hasOwn(english, key))).toEqual([]);
});

/** The texts that repeat an earlier one, apart from case, spaces and punctuation. */
function repeated(texts: readonly string[]): string[] {
  const read = texts.map((text) =>
    text
      .toLowerCase()
      .replace(/[^\p{L}\p{N}]+/gu, ' ')
      .trim(),
  );
  // A text repeats when its cleaned form first occurs at a lower index: ['Yes', 'No', 'yes!']
  // gives ['yes!'].
  return texts.filter((_, i) => read.indexOf(read[i] ?? '') < i);
}

test.each(banks)('the %s quizzes are valid', (_, bank) => {
  expect(Object.keys(bank)).toEqual(Object.keys(CONFIG.enemyPool));
  const questions = Object.values(bank).flat();
  expect(Object.values(bank).map(({ length }) => length)).toEqual(Array(6).fill(305));
  expect(repeated(questions.map(({ q }) => q))).toEqual([]);
  for (const { q, a, c } of questions) {
    expect(q.trim(), q).not.toBe('');
    expect([a.length, repeated(a), a.every((answer) => answer.trim())], q).toEqual([3, [], true]);
    expect([0, 1, 2], q).toContain(c);
  }
});

test.each(legalPages)('the %s legal pages have seven and five sections', (_, { privacy, terms }) => {
  // A missing page counts as 0 sections and so fails by number.
  expect([privacy, terms].map((page) => Object.keys(page?.parts ?? {}).length)).toEqual([7, 5]);
});
