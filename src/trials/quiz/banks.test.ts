import { afterEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { loadStrings } from '../../foundation/text/strings';
import { bank, loadBanks } from './banks';

const CATEGORIES = ['nature', 'history', 'faith', 'culture', 'health', 'civic'];
const bankIn = (language: string) =>
  Object.fromEntries(CATEGORIES.map((name) => [name, [{ q: language, a: ['1', '2', '3'], c: 0 }]]));
const hu = bankIn('hu');
const en = bankIn('en');

/** Starts a Hungarian game with these banks on the server. The returned list grows with each one that it requests. */
async function play(banks: Record<string, unknown>): Promise<string[]> {
  const asked: string[] = [];
  vi.stubGlobal('navigator', { languages: ['hu'] });
  vi.stubGlobal('fetch', async (address: string) => {
    const code = /quiz\/(\w+)/.exec(address)?.[1];
    if (code) asked.push(code);
    return code && code in banks ? Response.json(banks[code]) : new Response('', { status: 404 });
  });
  await loadStrings();
  return asked;
}

const languages = () => [bank('faith'), bank('civic')].map((questions) => questions.map(({ q }) => q).join());

afterEach(() => {
  vi.unstubAllGlobals();
  CONFIG.quiz = {};
});

test.each([
  ['the player’s language', { hu, en }, ['hu', 'hu'], ['hu']],
  ['English for a category that it lacks', { hu: { ...hu, faith: [] }, en }, ['en', 'hu'], ['hu', 'en']],
  ['English without its file', { en }, ['en', 'en'], ['hu', 'en']],
  ['nothing without any file', {}, ['', ''], ['hu', 'en']],
])('quizzes ask in %s', async (_, banks, spoken, files) => {
  const asked = await play(banks);
  expect(asked).toEqual([]);
  await Promise.all([loadBanks(), loadBanks()]);
  expect([languages(), asked]).toEqual([spoken, files]);
});

test('what failed to come is asked for by the next quiz, and what came is not', async () => {
  const banks: Record<string, unknown> = { en };
  const asked = await play(banks);
  await loadBanks();
  banks['hu'] = hu;
  await loadBanks();
  await loadBanks();
  expect([languages(), asked]).toEqual([
    ['hu', 'hu'],
    ['hu', 'en', 'hu'],
  ]);
});
