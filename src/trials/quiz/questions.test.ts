import { afterEach, beforeEach, expect, test } from 'vitest';
import { CONFIG, type QuizQuestion } from '../../foundation/config/config';
import { rng } from '../../foundation/rng';
import { categoryOf } from '../../quests/category';
import { drawQuestions } from './questions';

const nature = ['oak', 'fox', 'bee', 'owl'].map((q, i): QuizQuestion => ({
  q,
  a: [`${q} 0`, `${q} 1`, `${q} 2`],
  c: i % 3,
}));

beforeEach(() => void (CONFIG.quiz = { en: { nature: structuredClone(nature) } }));
afterEach(() => void (CONFIG.quiz = {}));

test.each([
  ['chapel', 'faith'],
  ['bench', 'civic'],
  ['treasure', 'culture'],
] as const)('a %s asks about %s', (type, category) => expect(categoryOf(type)).toBe(category));

test.each([
  ['as many as asked for', 'nature', 3, 3],
  ['at least one', 'nature', 0, 1],
  ['no more than there are', 'nature', 9, 4],
  ['none without a bank', 'health', 3, 0],
] as const)('a round has %s', (_, category, count, length) => {
  const round = drawQuestions(category, count, rng(1));
  expect([round.length, new Set(round.map(({ q }) => q)).size]).toEqual([length, length]);
});

test('every order is as likely, the right answer stays right, and the bank stays as it is', () => {
  const random = rng(7);
  const first: Record<string, number> = {};
  const places = [0, 0, 0];
  for (let i = 0; i < 3000; i++) {
    const [question] = drawQuestions('nature', 1, random);
    if (!question) throw new Error('no question');
    const { q, a, c } = question;
    expect(a[c]).toBe(`${q} ${nature.find((known) => known.q === q)?.c}`);
    first[q] = (first[q] ?? 0) + 1;
    places[c] = (places[c] ?? 0) + 1;
  }
  for (const { q } of nature) expect(Math.abs((first[q] ?? 0) - 750)).toBeLessThan(120);
  for (const times of places) expect(Math.abs(times - 1000)).toBeLessThan(120);
  expect(CONFIG.quiz.en?.nature).toEqual(nature);
});
