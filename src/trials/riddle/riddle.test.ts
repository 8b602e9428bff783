import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { rng } from '../../foundation/rng';
import { riddleLegend } from './legend';
import { riddleLevels } from './levels';
import { evaluate, makeRiddle, simplify, symbolsFor, type SymbolRiddle, type Terms, type Values } from './riddle';

const { riddle: rules } = CONFIG.quests;

const written = (terms: Terms, values: Values) => terms.map((term) => values[term as keyof Values] ?? term).join(' ');

/** Tries every number for every symbol; JavaScript itself evaluates the equations. */
function solve({ symbols, equations, question }: SymbolRiddle): { values: number[]; answer: number }[] {
  const [first = '', ...rest] = symbols;
  const rows = equations.map(({ terms, result }) => `${terms.join(' ')} === ${result}`);
  const search = rest.reduceRight(
    (inner, symbol) => `for (let ${symbol} = ${rules.min}; ${symbol} <= ${rules.max}; ${symbol}++) ${inner}`,
    `if (${rows.join(' && ')}) found.push({ values: [${symbols.join()}], answer: ${question.join(' ')} });`,
  );
  const body = `const found = []; for (let ${first} = ${rules.min}; ${first} <= ${rules.max}; ${first}++) ${search} return found;`;
  // oxlint-disable-next-line typescript/no-implied-eval
  return new Function(body)() as ReturnType<typeof solve>;
}

test('2,000 riddles have one solution each and can be worked out in the head', () => {
  const rand = rng(2026);
  for (let i = 0; i < 2000; i++) {
    const n = 3 + (i % 2);
    const riddle = makeRiddle({ ...rules, n }, rand);
    const { symbols, values, equations, question, answer, mixed } = riddle;
    const numbers = symbols.map((symbol) => values[symbol] ?? NaN);
    const told = `${equations.map((row) => written(row.terms, values)).join(', ')}: ${written(question, values)}`;
    for (const hidden of [0, 1, 2]) {
      const shown = simplify(riddle, hidden);
      expect(solve(shown), told).toEqual([{ values: numbers.slice(0, shown.hidden), answer }]);
    }

    expect(new Set(numbers).size, told).toBe(n);
    expect(Math.max(...numbers.slice(0, 2)), told).toBeGreaterThan(1);
    expect(Math.min(answer, ...equations.map((row) => row.result)), told).toBeGreaterThanOrEqual(1);
    expect(answer, told).toBeLessThanOrEqual(2000);
    expect(new Set(question.filter((_, at) => at % 2 === 0)), told).toEqual(new Set(symbols));
    expect(question, told).toHaveLength(2 * n - 1);
    expect(question.join(' '), told).not.toMatch(/\* \w+ \*/);
    expect(
      equations.map((row) => row.terms.join()),
      told,
    ).not.toContain(question.join());
    expect(mixed, told).toBe(/\*/.test(question.join()) && /[+-]/.test(question.join()));
    expect(new Set(told.match(/[-+*]/g)).size, told).toBe(3);
  }
});

test('products stay within their bounds where values are large', () => {
  const rand = rng(7);
  const bounds = { n: 4, max: 100, mulMax: 12, productMax: 300 };
  for (let i = 0; i < 300; i++) {
    const { values, equations, question } = makeRiddle({ ...rules, ...bounds }, rand);
    for (const terms of [...equations.map((row) => row.terms), question]) {
      for (const [, a, b] of written(terms, values).matchAll(/(\d+) \* (?=(\d+))/g)) {
        expect(Math.min(Number(a), Number(b))).toBeLessThanOrEqual(bounds.mulMax);
        expect(Number(a) * Number(b)).toBeLessThanOrEqual(bounds.productMax);
      }
    }
  }
});

test.each<[Terms, number]>([
  [['kard', '-', 4, '*', 'hold'], 1],
  [['kard', '-', 'hold', '-', 1], 6],
  [['kard', '-', 'hold', '+', 1], 8],
  [['kard', '*', 'hold', '+', 3, '*', 2], 24],
  [['kard'], 9],
])('%j is %d', (terms, value) => expect(evaluate(terms, { kard: 9, hold: 2 })).toBe(value));

test('a riddle that can’t be made says why', () => {
  expect(() => makeRiddle({ symbols: ['kard', 'hold', 'kard'] })).toThrow('legalább 3 ikon');
  expect(() => makeRiddle({ symbols: rules.symbols, min: 2, max: 3 })).toThrow('túl szűk');
  expect(() => makeRiddle({ ...rules, answerMax: 0 })).toThrow('nem sikerült');
});

test('the levels share out the reward', () => {
  expect([1, 9, 10, 30].map((level) => symbolsFor(level, rules.levels))).toEqual([3, 3, 4, 4]);
  const levels = [3, 4].map((n) => riddleLevels(n).map(({ id, hidden, coins, xp }) => [id, hidden, coins, xp]));
  expect(levels).toEqual([
    [
      ['easy', 1, 2, 6],
      ['medium', 2, 4, 12],
      ['hard', 3, 6, 18],
    ],
    [
      ['easy', 1, 2, 7],
      ['medium', 2, 4, 13],
      ['hard', 4, 6, 20],
    ],
  ]);
});

test('the legend tells what was hidden and solves the question', () => {
  const riddle: SymbolRiddle = {
    symbols: ['kard', 'hold', 'nap'],
    values: { kard: 4, hold: 2, nap: 7 },
    equations: [
      { terms: ['kard', '+', 'kard'], result: 8 },
      { terms: ['hold', '*', 'kard'], result: 8 },
      { terms: ['nap', '-', 'hold'], result: 5 },
    ],
    question: ['nap', '*', 'kard', '-', 'hold'],
    answer: 26,
    mixed: true,
  };
  const sword = { sym: 'kard', src: 'icons/riddle/small/kard.png', alt: 'riddle.sym.kard' };
  expect(riddleLegend(simplify(riddle, 1))).toMatchObject({
    items: [{ ...sword, text: '= 4' }],
    solution: { terms: [{ num: 7 }, { op: '×' }, sword, { op: '−' }, { num: 2 }], numbers: '7 × 4 − 2 = 26' },
  });
});
