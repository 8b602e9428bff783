import { wantsLessMotion } from '../../foundation/device/effects';
import { rezeg } from '../../foundation/device/haptics';
import { button, element } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import { t, type TextKey } from '../../foundation/text/strings';
import { type Card, kep, kod, type Suit } from './kartya';
import { paintMissingCard } from './missing';

/** The most cards in one row: more would leave no room for a finger. */
const IN_ROW = 7;
const SHAKE = { transform: ['none', 'translateX(-6px)', 'translateX(5px)', 'translateX(-3px)', 'none'] };
const SHAKE_MS = 260;
const RISE = { transform: ['none', 'translateY(-60px)'], opacity: [1, 0] };
const RISE_MS = 160;

export const SZIN_JEL: Record<Suit, string> = { S: '♠', H: '♥', D: '♦', C: '♣' };

export const lapNev = ({ r, s }: Card): string => {
  const isNumber = Number(r) > 0;
  return t('mk.card', { rank: isNumber ? r : t(`mk.rank.${r}` as TextKey), suit: t(`mk.suit.${s}`) });
};

export function cardPicture(lap: Card): HTMLImageElement {
  const picture = element('img', { attributes: { src: kep(lap), alt: lapNev(lap) } });
  const paint = async () => void (picture.src = (await paintMissingCard(lap)).toDataURL());
  picture.addEventListener('error', () => void paint(), { once: true });
  return picture;
}

export interface HandView {
  /** Given only on the player's turn: the places of the cards that fit, and the function that plays one. */
  playable?: readonly number[];
  onPlay?: (i: number) => void;
  /** Called after a tap on a card that doesn't fit. */
  onRefuse?: () => void;
}

export interface HandRow {
  node: HTMLElement;
  show: (cards: readonly Card[], view?: HandView) => void;
  /** Loads the pictures of cards that are on their way to the hand. */
  load: (cards: readonly Card[]) => void;
  /** Moves the focus to the first card that fits, if the focused element is gone. */
  takeFocus: () => void;
}

/** The player's cards, fanned under the table. */
export function handRow(): HandRow {
  const node = element('div', { class: 'hand' });
  const shown = new Map<string, HTMLButtonElement>();
  let tap: ((lap: Card) => void) | undefined;

  function cardButton(lap: Card): HTMLButtonElement {
    const known = shown.get(kod(lap));
    if (known) return known;
    const made = button(cardPicture(lap), () => tap?.(lap), { class: 'card' });
    shown.set(kod(lap), made);
    return made;
  }

  return {
    node,
    show(cards, { playable, onPlay, onRefuse } = {}) {
      tap = (lap) => {
        const i = cards.indexOf(lap);
        if (playable?.includes(i)) onPlay?.(i);
        else if (playable) {
          refuse(cardButton(lap));
          onRefuse?.();
        }
      };
      const codes = new Set(cards.map(kod));
      for (const [code, card] of shown) {
        if (codes.has(code) || !card.parentNode) continue;
        shown.delete(code);
        leave(card);
      }
      const buttons = cards.map(cardButton);
      node.append(...buttons.filter((card) => !card.parentNode));
      for (const [i, card] of buttons.entries()) {
        card.classList.toggle('fits', playable?.includes(i) ?? false);
        card.classList.toggle('dim', playable !== undefined && !playable.includes(i));
      }
      spread(node, buttons);
    },
    load: (cards) => cards.forEach(cardButton),
    takeFocus: () => inheritFocus(node.querySelector<HTMLElement>('.fits')),
  };
}

function refuse(card: HTMLElement): void {
  rezeg('sebzes');
  card.animate(SHAKE, SHAKE_MS);
}

/** A played card goes up to the table. */
function leave(card: HTMLButtonElement): void {
  card.disabled = true;
  card.className = 'card';
  card.animate(RISE, wantsLessMotion() ? 0 : RISE_MS).onfinish = () => card.remove();
}

/** Gives each card its place in one row or two: how far it lies from the middle, counted in cards and in rows. */
function spread(node: HTMLElement, cards: HTMLElement[]): void {
  const rows = cards.length > IN_ROW ? 2 : 1;
  const perRow = Math.ceil(cards.length / rows);
  node.style.setProperty('--gaps', String(Math.max(1, perRow - 1)));
  for (const [i, card] of cards.entries()) {
    const row = i < perRow ? 0 : 1;
    const inRow = row === 0 ? perRow : cards.length - perRow;
    card.style.setProperty('--off', String(i - row * perRow - (inRow - 1) / 2));
    card.style.setProperty('--down', String(row - (rows - 1) / 2));
  }
}
