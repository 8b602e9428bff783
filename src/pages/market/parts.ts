import { button, type Child, element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';

/** What a list or page of the market does with the window around it. */
export interface Stall {
  /**
   * Shows the page of one of the goods, from which the arrow leads back to its row in the list. The signal aborts when
   * the page is left.
   */
  showPage: (row: string, title: string, ...content: Child[]) => AbortSignal;
  /** Shows the list anew, with the focus on a row if that is still there. */
  showList: (row?: string) => void;
}

export interface Row {
  id: string;
  icon: Node;
  name: Child[];
  price: string;
  open: () => void;
}

/** The goods with their prices; a tap opens the page of one. */
export const goods = (item: TextKey, price: TextKey, rows: Row[]): HTMLElement =>
  element(
    'div',
    { class: 'goods' },
    element('h3', {}, element('span', {}, t(item)), element('span', {}, t(price))),
    ...rows.map((row) =>
      button([row.icon, element('span', {}, ...row.name), element('b', {}, row.price)], row.open, {
        id: row.id,
        class: 'sheet-choice',
      }),
    ),
  );

/** The item that the player is buying or selling: its picture, and lines about it. */
export const ware = (picture: Node, ...lines: Child[]): HTMLElement =>
  element('div', { class: 'ware' }, picture, element('div', {}, ...lines));
