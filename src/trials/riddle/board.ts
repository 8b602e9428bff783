import { element } from '../../foundation/page/element';
import { drawnTerms } from './legend';
import type { Terms } from './riddle';

/** The terms as pictures, numbers and signs. */
export const riddleRow = (terms: Terms): HTMLElement[] =>
  drawnTerms(terms).map((term) => {
    if ('op' in term) return element('span', { class: 'op' }, term.op);
    if ('num' in term) return element('b', {}, String(term.num));
    const { src, alt } = term;
    return element('img', { attributes: { src, alt, title: alt } });
  });
