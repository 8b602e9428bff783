import { element } from '../foundation/page/element';
import { t } from '../foundation/text/strings';
import { above, enter, leave } from './order';
import './window.css';

/** What colours the embers over a window: good news, bad news, trade. Without a mood they glow amber. */
export type Mood = 'zold' | 'piros' | 'kek';

export interface WindowOptions {
  /** Windows of a higher layer stay above those of a lower one, whichever opened first. */
  layer?: number;
  /** False: no close button in the corner. */
  cross?: boolean;
}

export interface WindowView {
  title: string;
  content: (Node | string)[];
  /** Stands over the title. */
  art?: Element;
  mood?: Mood;
  /** Takes the focus in place of the card. */
  focus?: HTMLElement;
  /** False: a tap beside the card and Escape leave the window open. */
  dismissible?: boolean;
}

/** One showing of a window. Its signal aborts when the window closes or shows something else. */
export interface Opening {
  readonly signal: AbortSignal;
  /** Closes the window, unless it shows something else by now. */
  close: () => void;
}

export interface GameWindow {
  readonly block: HTMLElement;
  readonly isOpen: boolean;
  /** Shows the view, in place of an earlier one. The content is dropped when the window closes. */
  open: (view: WindowView) => Opening;
  close: () => void;
}

const MAP_GESTURES = ['pointerdown', 'pointermove', 'pointerup', 'click', 'wheel', 'keydown'];

/** Keeps taps, drags and keys over an element from the map below it. */
export function keepFromMap(shield: HTMLElement): void {
  for (const type of MAP_GESTURES) shield.addEventListener(type, (event) => event.stopPropagation());
}

/**
 * Adds a window to the page, closed. Make it where its module loads: the embers take the windows that they find when
 * the map starts, by the end of their ids.
 */
export function createWindow(
  id: `${string}-popup` | 'menu',
  { layer = 0, cross = true }: WindowOptions = {},
): GameWindow {
  const prefix = id.replace('-popup', '');
  const art = element('div', { id: `${prefix}-art`, class: 'window-art' });
  const title = element('h2', { id: `${prefix}-title`, class: 'window-title' });
  const closer = element('button', { id: `${prefix}-close`, class: 'window-close', attributes: { type: 'button' } });
  const body = element('div', { id: `${prefix}-body`, class: 'window-body' });
  const card = element(
    'section',
    {
      class: 'menu-card',
      attributes: { role: 'dialog', 'aria-modal': 'true', 'aria-labelledby': title.id, tabindex: -1 },
    },
    element('div', { class: 'window-sheet' }, art, element('header', {}, title, ...(cross ? [closer] : [])), body),
  );
  const block = element('div', { id, class: 'window', attributes: { hidden: true } }, card);

  let opening: AbortController | undefined;
  let dismissible = true;
  let before: Element | null = null;
  const place = { block, card, layer, dismiss: () => dismissible && close() };

  function open(view: WindowView): Opening {
    if (!opening) before = document.activeElement;
    opening?.abort();
    const mine = (opening = new AbortController());
    dismissible = view.dismissible ?? true;
    art.replaceChildren(...(view.art ? [view.art] : []));
    title.textContent = view.title;
    closer.title = t('menu.close');
    closer.ariaLabel = closer.title;
    body.replaceChildren(...view.content);
    if (view.mood) block.dataset.parazs = view.mood;
    else delete block.dataset.parazs;
    enter(place);
    block.hidden = false;
    body.scrollTo(0, 0);
    if (above(block).length === 0) (view.focus ?? card).focus({ preventScroll: true });
    return { signal: mine.signal, close: () => mine === opening && close() };
  }

  function close(): void {
    if (!opening) return;
    const held = block.contains(document.activeElement) || document.activeElement === document.body;
    const ended = opening;
    opening = undefined;
    block.hidden = true;
    leave(place);
    // Passwords go with the fields that held them.
    body.replaceChildren();
    if (held && before instanceof HTMLElement) before.focus({ preventScroll: true });
    ended.abort();
  }

  let pressed: EventTarget | null = null;
  block.addEventListener('pointerdown', ({ target }) => (pressed = target));
  block.addEventListener('click', ({ target }) => {
    // Text selected with the pointer may end beside the card.
    if (target === block && pressed === block) place.dismiss();
  });
  closer.addEventListener('click', close);
  keepFromMap(block);
  document.body.append(block);

  return {
    block,
    get isOpen() {
      return opening !== undefined;
    },
    open,
    close,
  };
}
