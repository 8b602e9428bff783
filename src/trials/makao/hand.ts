import { rezeg } from '../../foundation/device/haptics';
import { button, element } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import { t, type TextKey } from '../../foundation/text/strings';
import { type Card, kep, kod, type Suit } from './kartya';
import { paintedFace } from './missing';

/** More would leave no room for a finger. */
const IN_ROW = 8;
const SHAKE = { translate: ['0', '-6px', '5px', '-3px', '0'] };
const SHAKE_MS = 260;

export const SZIN_JEL: Record<Suit, string> = { S: '♠', H: '♥', D: '♦', C: '♣' };

export const lapNev = ({ r, s }: Card): string => {
  const isNumber = Number(r) > 0;
  return t('mk.card', { rank: isNumber ? r : t(`mk.rank.${r}` as TextKey), suit: t(`mk.suit.${s}`) });
};

export function cardPicture(lap: Card): HTMLImageElement {
  const picture = element('img', { attributes: { src: kep(lap), alt: lapNev(lap), draggable: 'false' } });
  const paint = async () => void (picture.src = (await paintedFace(lap)).toDataURL());
  picture.addEventListener('error', () => void paint(), { once: true });
  return picture;
}

export interface HandView {
  /** How many of the last cards have just come. */
  fresh?: number;
  /** On the player's turn: the places of the cards that fit, and what to do with one. */
  playable?: readonly number[];
  onPlay?: (i: number) => void;
  /** Hears of a tap on a card that doesn't fit. */
  onRefuse?: () => void;
}

export interface HandRow {
  node: HTMLElement;
  show: (cards: readonly Card[], view?: HandView) => void;
  /** Gives the focus that went with the last card to the first one that fits. */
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
    show(cards, { fresh = 0, playable, onPlay, onRefuse } = {}) {
      tap = (lap) => {
        const i = cards.indexOf(lap);
        if (playable?.includes(i)) onPlay?.(i);
        else if (playable) {
          refuse(cardButton(lap));
          onRefuse?.();
        }
      };
      const codes = new Set(cards.map(kod));
      for (const code of shown.keys()) if (!codes.has(code)) shown.delete(code);
      const buttons = cards.map(cardButton);
      for (const [i, card] of buttons.entries()) {
        card.classList.toggle('fits', playable?.includes(i) ?? false);
        card.classList.toggle('dim', playable !== undefined && !playable.includes(i));
        card.classList.toggle('fresh', i >= cards.length - fresh);
      }
      deal(node, buttons);
    },
    takeFocus: () => inheritFocus(node.querySelector<HTMLElement>('.fits')),
  };
}

function refuse(card: HTMLElement): void {
  rezeg('sebzes');
  card.animate(SHAKE, SHAKE_MS);
}

/** Spreads the cards over as many rows as they need. What lies right already isn't touched: it keeps the focus. */
function deal(node: HTMLElement, cards: HTMLElement[]): void {
  const rows = Math.max(1, Math.ceil(cards.length / IN_ROW));
  const perRow = Math.ceil(cards.length / rows);
  const lies = [...node.children].map(({ children }) => [...children]);
  const wanted = Array.from({ length: rows }, (_, row) => cards.slice(row * perRow, (row + 1) * perRow));
  const isSame =
    wanted.length === lies.length &&
    wanted.every((row, i) => row.length === lies[i]?.length && row.every((card, k) => card === lies[i]?.[k]));
  if (isSame) return;
  node.replaceChildren(
    ...wanted.map((row) => {
      for (const [i, card] of row.entries()) card.style.setProperty('--off', String(i - (row.length - 1) / 2));
      return element('div', {}, ...row);
    }),
  );
}
