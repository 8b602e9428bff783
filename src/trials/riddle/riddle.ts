import type { QUESTS, RiddleSymbol } from '../../foundation/config/config.quests';
import { shuffle } from '../../foundation/rng';

export const OPS = ['+', '-', '*'] as const;

export type Operator = (typeof OPS)[number];
export type Operand = RiddleSymbol | number;
/** Operands and operators in turn, beginning and ending with an operand. */
export type Terms = (Operand | Operator)[];
export type Values = Partial<Record<RiddleSymbol, number>>;

export interface RiddleEquation {
  terms: Terms;
  result: number;
}

/** Equations in which pictures stand for numbers. Each row brings in the next symbol, so there is one solution. */
export interface SymbolRiddle {
  symbols: RiddleSymbol[];
  values: Values;
  equations: RiddleEquation[];
  /** The terms of the question, with every symbol once. */
  question: Terms;
  answer: number;
  /** Whether the question both multiplies and adds or subtracts. */
  mixed: boolean;
}

export interface RiddleOptions {
  /** How many symbols. */
  n?: number;
  /** The range of the symbols' values. */
  min?: number;
  max?: number;
  /** The smaller factor of a product is at most this. */
  mulMax?: number;
  productMax?: number;
  answerMax?: number;
  symbols: readonly RiddleSymbol[];
}

type Rules = Required<RiddleOptions>;
type Random = () => number;

const DEFAULTS = { n: 3, min: 1, max: 100, mulMax: 12, productMax: 1200, answerMax: 2000 };
const ATTEMPTS = 500;
const QUESTION_TRIES = 60;
/** How often `nextRow` picks known symbols to combine with a new one, before it chooses among the equations. */
const PASSES = 4;

const int = (rand: Random, a: number, b: number) => a + Math.floor(rand() * (b - a + 1));
const pick = <T>(rand: Random, list: readonly T[]): T => list[int(rand, 0, list.length - 1)] as T;

/** The value of the terms. Products are computed first. */
export function evaluate(terms: Terms, values: Values): number {
  const worth = (term: Terms[number] | undefined) =>
    typeof term === 'number' ? term : (values[term as RiddleSymbol] ?? NaN);
  let sum = 0;
  let sign = 1;
  let product = worth(terms[0]);
  for (let i = 1; i < terms.length; i += 2) {
    const next = worth(terms[i + 1]);
    if (terms[i] === '*') {
      product *= next;
      continue;
    }
    sum += sign * product;
    sign = terms[i] === '-' ? -1 : 1;
    product = next;
  }
  return sum + sign * product;
}

/** How many symbols a riddle has at the player's level. */
export const symbolsFor = (level: number, tabla: typeof QUESTS.riddle.levels): number =>
  tabla.findLast((row) => row.level <= level)?.n ?? DEFAULTS.n;

const canMultiply = (a: number, b: number, { mulMax, productMax }: Rules) =>
  Math.min(a, b) <= mulMax && a * b <= productMax;

/** Draws different values for all symbols. One of the first two is small, so that there is something to multiply by. */
function drawValues(symbols: RiddleSymbol[], { min, max, mulMax }: Rules, rand: Random): Values {
  const values: Values = {};
  const small = int(rand, 0, Math.min(1, symbols.length - 1));
  for (const [i, symbol] of symbols.entries()) {
    const [low, high] = i === small ? [Math.max(2, min), Math.min(mulMax, max)] : [min, max];
    const taken = Object.values(values);
    let value = int(rand, low, high);
    for (let draws = 1; taken.includes(value) && draws < 500; draws++) value = int(rand, low, high);
    values[symbol] = value;
  }
  return values;
}

function firstRow(x: RiddleSymbol, value: number, { mulMax }: Rules, rand: Random): Terms {
  const rows: Terms[] = [
    [x, '+', x, '+', x],
    [x, '+', x],
  ];
  if (value > 1 && value <= mulMax) rows.push([x, '*', x]);
  return pick(rand, rows);
}

/** A row that fixes the value of `x` by symbols that are `known` already. */
function nextRow(x: RiddleSymbol, known: RiddleSymbol[], values: Values, rules: Rules, rand: Random): Terms {
  const worth = (symbol: RiddleSymbol) => values[symbol] ?? NaN;
  const rows = Array.from({ length: PASSES }, () => {
    const [k, k2] = [pick(rand, known), pick(rand, known)];
    const [a, b, c] = [worth(x), worth(k), worth(k2)];
    const multiplies = canMultiply(a, b, rules);
    const patterns: [fits: boolean, terms: Terms][] = [
      [true, [x, '+', k]],
      [true, [k, '+', x, '+', x]],
      [a > b, [x, '-', k]],
      [b > a, [k, '-', x]],
      [multiplies, [x, '*', k]],
      [multiplies, [k, '*', x]],
      [canMultiply(b, c, rules), [k, '*', k2, '+', x]],
      [multiplies && a * b > c, [x, '*', k, '-', k2]],
      [k !== k2 && a + b > c, [k, '+', x, '-', k2]],
    ];
    return patterns.filter(([fits]) => fits).map(([, terms]) => terms);
  });
  return pick(rand, rows.flat());
}

/** Whether the terms can be worked out in the head: they have only small products of two factors. */
const kiszamolhato = (terms: Terms, values: Values, rules: Rules): boolean =>
  terms.every((term, i) => {
    if (term !== '*') return true;
    const [a, b] = [terms[i - 1], terms[i + 1]].map((factor) => evaluate([factor as Operand], values));
    return terms[i + 2] !== '*' && canMultiply(a as number, b as number, rules);
  });

function drawQuestion(
  { symbols, values, equations }: Pick<SymbolRiddle, 'symbols' | 'values' | 'equations'>,
  rules: Rules,
  rand: Random,
): Terms | undefined {
  const rows = new Set(equations.map(({ terms }) => terms.join()));
  for (let i = 0; i < QUESTION_TRIES; i++) {
    const question = shuffle([...symbols], rand).flatMap((symbol, at): Terms =>
      at ? [pick(rand, OPS), symbol] : [symbol],
    );
    const answer = evaluate(question, values);
    const isFair = answer >= 1 && answer <= rules.answerMax && !rows.has(question.join());
    if (isFair && kiszamolhato(question, values, rules)) return question;
  }
  return undefined;
}

function kiserlet(candidates: RiddleSymbol[], rules: Rules, rand: Random): SymbolRiddle | undefined {
  const symbols = shuffle([...candidates], rand).slice(0, rules.n);
  const values = drawValues(symbols, rules, rand);
  const equations = symbols.map((x, i) => {
    const known = symbols.slice(0, i);
    const terms = i ? nextRow(x, known, values, rules, rand) : firstRow(x, values[x] ?? NaN, rules, rand);
    return { terms, result: evaluate(terms, values) };
  });
  const question = drawQuestion({ symbols, values, equations }, rules, rand);
  if (!question) return undefined;
  const mixed = question.includes('*') && (question.includes('+') || question.includes('-'));
  return { symbols, values, equations, question, answer: evaluate(question, values), mixed };
}

function usesAllOperators({ equations, question }: SymbolRiddle): boolean {
  const terms = [...equations.flatMap((row) => row.terms), ...question];
  return OPS.every((operator) => terms.includes(operator));
}

/** Makes a random riddle, with all three operators where possible. */
export function makeRiddle(opts: RiddleOptions, rand: Random = Math.random): SymbolRiddle {
  const rules = { ...DEFAULTS, ...opts };
  const candidates = [...new Set(rules.symbols)];
  if (candidates.length < rules.n) throw new Error(`a rejtvényhez legalább ${rules.n} ikon kell`);
  if (rules.max - rules.min + 1 < rules.n) throw new Error('az értéktartomány túl szűk');

  let plain: SymbolRiddle | undefined;
  for (let i = 0; i < ATTEMPTS; i++) {
    const riddle = kiserlet(candidates, rules, rand);
    if (riddle && usesAllOperators(riddle)) return riddle;
    plain ??= riddle;
  }
  if (!plain) throw new Error('nem sikerült rejtvényt összeállítani');
  return plain;
}

/** A riddle in which the player has to find some of the symbols, or all. */
export interface HiddenRiddle extends SymbolRiddle {
  hidden: number;
  /** The symbols that the question shows as numbers. */
  known: Values;
}

/** Leaves the first `hidden` symbols as pictures, all of them for 0, and shows the others as their numbers. */
export function simplify(r: SymbolRiddle, hidden = 0): HiddenRiddle {
  const n = r.symbols.length;
  const k = hidden > 0 ? Math.min(n, Math.max(1, Math.round(hidden))) : n;
  const valuesOf = (symbols: RiddleSymbol[]): Values =>
    Object.fromEntries(symbols.map((symbol) => [symbol, r.values[symbol]]));
  const symbols = r.symbols.slice(0, k);
  const known = valuesOf(r.symbols.slice(k));
  return {
    ...r,
    symbols,
    values: valuesOf(symbols),
    equations: r.equations.slice(0, k),
    question: r.question.map((term) => known[term as RiddleSymbol] ?? term),
    hidden: k,
    known,
  };
}
