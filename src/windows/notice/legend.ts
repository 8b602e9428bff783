import { element } from '../../foundation/page/element';

interface RiddleSymbol {
  /** Address of the picture. */
  src: string;
  alt: string;
  sym: string;
}

type Term = RiddleSymbol | { op: string } | { num: number };

/** What the symbols of a failed riddle stood for. */
export interface RiddleLegend {
  title?: string;
  items: (RiddleSymbol & { text: string })[];
  solution?: {
    title?: string;
    terms: Term[];
    answer: number | string;
    /** The same equation in numbers. */
    numbers?: string;
  };
}

const picture = ({ src, alt }: RiddleSymbol) => element('img', { attributes: { src, alt, title: alt } });

function drawn(term: Term): Node | string {
  if ('op' in term) return ` ${term.op} `;
  return 'num' in term ? String(term.num) : picture(term);
}

const heading = (text?: string) => (text ? [element('h3', {}, text)] : []);

export function noticeLegend({ title, items, solution }: RiddleLegend): HTMLElement | undefined {
  if (items.length === 0) return undefined;
  const chips = items.map((item) => element('li', {}, picture(item), item.text));
  const legend = element('div', { class: 'legend' }, ...heading(title), element('ul', {}, ...chips));
  if (solution?.terms.length) {
    const equation = element('p', { class: 'equation' }, ...solution.terms.map(drawn), ` = ${solution.answer}`);
    legend.append(...heading(solution.title), equation);
    if (solution.numbers) legend.append(element('p', {}, solution.numbers));
  }
  return legend;
}
