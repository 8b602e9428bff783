import { element } from '../../foundation/page/element';

interface SymbolPicture {
  src: string;
  alt: string;
  sym: string;
}

type Term = SymbolPicture | { op: string } | { num: number };

/** What the symbols of a failed riddle stood for. */
export interface RiddleLegend {
  title?: string;
  items: (SymbolPicture & { text: string })[];
  solution?: {
    title?: string;
    terms: Term[];
    answer: number | string;
    /** The equation with numbers in place of the symbols. */
    numbers?: string;
  };
}

const symbol = ({ src, alt }: SymbolPicture) => element('img', { attributes: { src, alt, title: alt } });

function drawn(term: Term): Node | string {
  if ('op' in term) return ` ${term.op} `;
  return 'num' in term ? String(term.num) : symbol(term);
}

const heading = (text?: string) => text && element('h3', {}, text);

const equation = ({ title, terms, answer, numbers }: NonNullable<RiddleLegend['solution']>) => [
  heading(title),
  element('p', { class: 'equation' }, ...terms.map(drawn), ` = ${answer}`),
  numbers && element('p', {}, numbers),
];

export function noticeLegend({ title, items, solution }: RiddleLegend): HTMLElement | undefined {
  if (items.length === 0) return undefined;
  const chips = items.map((item) => element('li', {}, symbol(item), item.text));
  return element(
    'div',
    { class: 'legend' },
    heading(title),
    element('ul', {}, ...chips),
    ...(solution?.terms.length ? equation(solution) : []),
  );
}
