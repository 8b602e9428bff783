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

/** The browser scrolls only what holds the focus, and many a long page has nothing in it that could. */
function scrollByKeys(card: HTMLElement, body: HTMLElement): void {
  card.addEventListener('keydown', (event) => {
    const way = SCROLL_KEYS[event.key];
    if (!way || body.contains(document.activeElement)) return;
    event.preventDefault();
    body.scrollTop += way(body.clientHeight);
  });
}

/**
 * The parts that every window has. Picture, title, arrow and cross carry its prefix in their ids; all other ids,
 * as that of a body, are free for the content.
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
