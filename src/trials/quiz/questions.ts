import type { QuizQuestion } from '../../foundation/config/config';
import type { QuizCategory } from '../../foundation/config/config.enemypool';
import { shuffle } from '../../foundation/rng';
import { bank } from './banks';

/** The questions of one round, none of them twice; fewer than `count` only when the bank holds fewer. */
export const drawQuestions = (category: QuizCategory, count: number, random: () => number): QuizQuestion[] =>
  shuffle([...bank(category)], random)
    .slice(0, Math.max(1, count))
    .map((question) => withMixedAnswers(question, random));

function withMixedAnswers({ q, a, c }: QuizQuestion, random: () => number): QuizQuestion {
  const mixed: QuizQuestion['a'] = [...a];
  shuffle(mixed, random);
  return { q, a: mixed, c: mixed.indexOf(a[c] ?? '') };
}
