import type { RiddleSymbol } from '../../foundation/config/config.quests';
import { t } from '../../foundation/text/strings';
import type { RiddleLegend } from '../../windows/notice/legend';
import type { HiddenRiddle, Operator, Terms } from './riddle';

/** The operators as people write them. */
export const OP_JEL: Record<Operator, string> = { '+': '+', '-': '−', '*': '×' };

/** The picture of a symbol and its name. */
const symbolPicture = (sym: RiddleSymbol) => ({
  sym,
  src: `icons/riddle/small/${sym}.png`,
  alt: t(`riddle.sym.${sym}`),
});

const isOperator = (term: Terms[number]): term is Operator => term in OP_JEL;

/** The terms of a row, as numbers, signs and pictures to show. */
export const drawnTerms = (terms: Terms) =>
  terms.map((term) => {
    if (typeof term === 'number') return { num: term };
    return isOperator(term) ? { op: OP_JEL[term] } : symbolPicture(term);
  });

/** The numbers that the hidden symbols stood for, and the solved question. */
export function riddleLegend({ symbols, values, question, answer }: HiddenRiddle): RiddleLegend {
  const inNumbers = question.map((term) => OP_JEL[term as Operator] ?? values[term as RiddleSymbol] ?? term);
  return {
    title: t('riddle.legend'),
    items: symbols.map((sym) => ({ ...symbolPicture(sym), text: `= ${values[sym]}` })),
    solution: {
      title: t('riddle.solution'),
      terms: drawnTerms(question),
      answer,
      numbers: `${inNumbers.join(' ')} = ${answer}`,
    },
  };
}
