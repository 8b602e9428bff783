/*
 * Tests the choice of language, the loading of dictionaries and the filling of texts through the
 * real module, with only the browser's globals replaced. The language and dictionaries are state
 * of that module, so a test has to await start or filled before it calls t, and each start
 * replaces what the one before loaded. LOCALE is a live import and shows the new language after
 * loading.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../config/config';
import { fetchDict, LOCALE, loadStrings, pickLocale, t, type TextKey, type TextValues } from './strings';

/** Loads the strings as on a device that prefers `language`, with only these files on the server. */
async function start(language: string, files: Record<string, unknown>) {
  const asked: string[] = [];
  vi.stubGlobal('navigator', { languages: [language] });
  vi.stubGlobal('fetch', async (address: string) => {
    const name = address.replace(/^i18n\/|\.json$/g, '');
    asked.push(name);
    // A 404 is below 500, so fetchJson returns undefined instead of throwing, and fetchDict
    // doesn't repeat the request.
    return name in files ? Response.json(files[name]) : new Response('<h1>Not found</h1>', { status: 404 });
  });
  return { loaded: await loadStrings(), asked };
}

/** The text as `t` returns it, filled with `values`. */
async function filled(language: string, text: string, values?: TextValues) {
  // For 'en' the computed key comes later in the literal and replaces the empty dictionary; for
  // other languages the empty one lets the loading succeed.
  await start(language, { en: {}, [language]: { 'bag.count': text } });
  return t('bag.count', values);
}

afterEach(() => {
  vi.unstubAllGlobals();
  // CONFIG is one shared object that unstubbing doesn't restore, so a language set by one test
  // would reach the next.
  CONFIG.locale = 'auto';
});

// Tags are cut to two letters: 'la-VA' gives 'la', which isn't offered, then 'de-AT' gives 'de'
// and ends the search before 'fr'.
test.each([
  ['the first preferred language that the game speaks', ['la-VA', 'de-AT', 'fr'], {}, 'de'],
  ['case ignored', ['EN'], {}, 'en'],
  ['English otherwise', ['la'], {}, 'en'],
  ['the player’s choice first', ['de'], { stored: 'sk' }, 'sk'],
  ['a stored code that isn’t listed counts for nothing', ['de'], { stored: 'la' }, 'de'],
  ['the setting before the device', ['fr'], { setting: 'de' }, 'de'],
  ['the player’s choice before the setting', ['fr'], { setting: 'de', stored: 'it' }, 'it'],
] as const)('language: %s', (_, preferred, { stored, setting }: { stored?: string; setting?: 'de' }, language) => {
  vi.stubGlobal('localStorage', { getItem: () => stored ?? null });
  CONFIG.locale = setting ?? 'auto';
  expect(pickLocale(preferred)).toBe(language);
});

test('English asks for its file once', async () => {
  const { loaded, asked } = await start('en', { en: { 'app.title': 'Kestrine' } });
  expect(loaded).toBe(true);
  expect(asked).toEqual(['en']);
});

test('a file that comes cut short is asked for again, past the browser’s cache', async () => {
  const whole = JSON.stringify({ 'more.load': 'Mehr' });
  // The first request, sent with 'no-cache', gets JSON that can't be parsed; that failure leads to
  // the second one with 'reload'.
  vi.stubGlobal(
    'fetch',
    async (_: string, { cache }: RequestInit) => new Response(cache === 'reload' ? whole : '{"mo'),
  );
  expect(await fetchDict('de')).toEqual({ 'more.load': 'Mehr' });
});

test('another language takes from English only what it lacks', async () => {
  const own = { 'app.title': 'Kestrine', 'net.offline': 'Offline vagy' };
  const english = { 'net.offline': 'You are offline', 'more.empty': 'No entries.' };
  await start('hu', { en: english, hu: own });
  // 'more.load' is in neither dictionary, so t returns the key itself.
  expect([t('net.offline'), t('more.empty'), t('more.load')]).toEqual(['Offline vagy', 'No entries.', 'more.load']);
});

test('without its own dictionary a language shows English but stays itself', async () => {
  expect((await start('fr', { en: { 'bag.count': '{n} pc|{n} pcs' } })).loaded).toBe(true);
  // The plural rule follows LOCALE, not the dictionary's language: French counts 0 as singular,
  // where English would give '0 pcs'.
  expect([LOCALE, t('bag.count', { n: 0 })]).toEqual(['fr', '0 pc']);
});

test('without English nothing may start', async () => {
  expect((await start('hu', { hu: { 'app.title': 'Kestrine' } })).loaded).toBe(false);
});

// Czech 1.5 and Polish 5 belong to the category 'many', which has no form of its own and takes the
// last of the three.
test.each([
  ['en', 'one|many', { 0: 'many', 1: 'one', 3: 'many' }],
  ['fr', 'one|many', { 0: 'one', 1: 'one', 2: 'many' }],
  ['cs', 'one|few|other', { 1: 'one', 3: 'few', 5: 'other', 22: 'other', 1.5: 'other' }],
  ['pl', 'one|few|other', { 1: 'one', 3: 'few', 5: 'other', 12: 'other', 22: 'few', 25: 'other' }],
])('plural forms in %s', async (language, text, forms) => {
  await start(language, { en: {}, [language]: { 'bag.count': text } });
  for (const [n, form] of Object.entries(forms)) expect(t('bag.count', { n: Number(n) }), n).toBe(form);
});

// In the second row 'Ann' is no number and the empty text is skipped, although Number('') is 0, so
// total decides: 2 takes the second form. The '$&' survives because the replacement comes from a
// function, whose result isn't searched for such patterns.
test.each<[string, string, TextValues | undefined, string]>([
  ['no values: the text as it is written', '{n} pc|{n} pcs', undefined, '{n} pc|{n} pcs'],
  [
    'the first number counts where there is no n',
    '{who}, {no}: {total} pc|{total} pcs',
    { who: 'Ann', no: '', total: 2 },
    '2 pcs',
  ],
  ['no count: every form stays', '{who} wins|{who} win', { who: 'Ann' }, 'Ann wins|Ann win'],
  ['a placeholder without a value stays', '{a} {b:val} {constructor}', { a: 1, b: null }, '1 {b:val} {constructor}'],
  ['what is inserted isn’t read again', '{a} and {b}', { a: '{b} $&', b: 2 }, '{b} $& and 2'],
  ['a modifier of another language changes nothing', '{a:val}', { a: 'Wolf' }, 'Wolf'],
])('placeholders: %s', async (_, text, values, shown) => {
  expect(await filled('en', text, values)).toBe(shown);
});

test('Hungarian values are inflected', async () => {
  expect(await filled('hu', '{foe:val}, {street:az}', { foe: 'Medve', street: 'Ősz utca' })).toBe(
    'Medvével, az Ősz utca',
  );
});

test('"constructor" isn’t a text key', async () => {
  await start('en', { en: {} });
  expect(t('constructor' as TextKey, { n: 1 })).toBe('constructor');
});
