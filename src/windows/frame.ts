import { button, element } from '../foundation/page/element';

/** How far a key scrolls a page of this height, in pixels. */
const SCROLL_KEYS: Record<string, (height: number) => number> = {
  ArrowDown: () => 40,
  ArrowUp: () => -40,
  PageDown: (height) => height * 0.9,
  PageUp: (height) => height * -0.9,
  End: () => 1e6,
  Home: () => -1e6,
};

/** The browser scrolls only what has the focus, and many long pages contain nothing that can be focused. */
function scrollByKeys(card: HTMLElement, body: HTMLElement): void {
  card.addEventListener('keydown', (event) => {
    const way = SCROLL_KEYS[event.key];
    if (!way || body.contains(document.activeElement)) return;
    event.preventDefault();
    body.scrollTop += way(body.clientHeight);
  });
}

/**
 * The parts that every window has. The ids of its picture, title, arrow and cross begin with the prefix. The content
 * may use other ids with the same prefix, such as `menu-body`.
 */
export function windowFrame(id: string, prefix: string, hasCross: boolean, dismiss: () => void, goBack: () => void) {
  const art = element('div', { id: `${prefix}-art`, class: 'window-art' });
  const arrow = button('', goBack, { id: `${prefix}-back`, class: 'window-back' });
  const title = element('h2', { id: `${prefix}-title`, class: 'window-title' });
  const closer = button('', dismiss, { id: `${prefix}-close`, class: 'window-close' });
  const body = element('div', { class: 'window-body' });
  const card = element(
    'section',
    {
      class: 'menu-card',
      attributes: { role: 'dialog', 'aria-modal': 'true', 'aria-labelledby': title.id, tabindex: -1 },
    },
    element('div', { class: 'window-sheet' }, art, element('header', {}, arrow, title, hasCross && closer), body),
  );
  scrollByKeys(card, body);
  const block = element('div', { id, class: 'window', attributes: { hidden: true } }, card);
  return { block, card, art, arrow, title, closer, body };
}
