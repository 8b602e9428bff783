import { shuffle } from '../../foundation/rng';
import { type Card, pakli, type Suit } from './kartya';

/** The player, and the card player across the table. */
export type Side = 'en' | 'ellen';

export interface MakaoRules {
  /** Cards dealt to each side. */
  lap: number;
  /** Cards drawn by a side that forgets to call Makaó when it plays its last card but one. */
  buntetes: number;
  /** How likely the opponent plays its worst card, and how likely it forgets to call. */
  hiba: number;
  felejt: number;
}

/** A whole game, as it is stored. The last card of a pile lies on top; drawn cards come last in a hand. */
export interface MakaoState {
  pakli: Card[];
  dobott: Card[];
  en: Card[];
  ellen: Card[];
  /** Whose turn it is. */
  kov: Side;
  /** The number of cards to draw for the twos played in a row. */
  buntetes: number;
  /** The suit that the jack on top asks for. */
  kertSzin: Suit | null;
  /** Who has called Makaó for the next play. */
  mondta: Record<Side, boolean>;
  /** Whether the side to move has drawn a card that fits: it must play that card, or pass. */
  huzott: boolean;
  /** Who has won. */
  vege: Side | null;
}

export interface MakaoPlay {
  lap: Card;
  hatas: 'ketto' | 'asz' | 'bubi' | null;
  szin: Suit | null;
  nyert: boolean;
  /** Whether the side has one card left, and forgot to call. */
  elfelejtett: boolean;
  buntetoLapok: Card[];
  /** Whether the played cards were shuffled into a new deck. */
  ujrakevert: boolean;
}

export interface MakaoDraw {
  lapok: Card[];
  /** Whether the cards were the penalty for the twos. */
  buntetes: boolean;
  /** Whether the drawn card may be played. */
  letehet: boolean;
  ujrakevert: boolean;
}

export type MakaoMove =
  { mit: 'lerak'; i: number; szin: Suit | null; mond: boolean } | { mit: 'huz' } | { mit: 'passz' };

const EFFECTS: Partial<Record<Card['r'], MakaoPlay['hatas']>> = { 2: 'ketto', A: 'asz', J: 'bubi' };

const within = (value: unknown, usual: number, low: number, high: number): number => {
  const number = Number(value ?? Number.NaN);
  return Number.isFinite(number) ? Math.min(high, Math.max(low, number)) : usual;
};

export const szabaly = ({ hand, makaoPenalty, mistake, forget }: Record<string, unknown> = {}): MakaoRules => ({
  lap: Math.round(within(hand, 5, 3, 8)),
  buntetes: Math.round(within(makaoPenalty, 2, 0, 5)),
  hiba: within(mistake, 0.15, 0, 1),
  felejt: within(forget, 0.15, 0, 1),
});

const masik = (side: Side): Side => (side === 'en' ? 'ellen' : 'en');

const isSame = (a: Card, b: Card) => a.r === b.r && a.s === b.s;

/** Deals a game. Cards named in `forced` come first, whatever the shuffle gave. */
export function uj({ lap }: MakaoRules, random = Math.random, forced: readonly Card[] = []): MakaoState {
  const rest = pakli(random).filter((card) => !forced.some((first) => isSame(card, first)));
  const state: MakaoState = {
    pakli: [...rest, ...forced.toReversed()],
    dobott: [],
    en: [],
    ellen: [],
    kov: 'en',
    buntetes: 0,
    kertSzin: null,
    mondta: { en: false, ellen: false },
    huzott: false,
    vege: null,
  };
  for (let i = 0; i < lap; i++) {
    state.en.push(...state.pakli.splice(-1));
    state.ellen.push(...state.pakli.splice(-1));
  }
  state.dobott.push(...state.pakli.splice(-1));
  return state;
}

export const felso = ({ dobott }: MakaoState): Card | undefined => dobott.at(-1);

/** Whether a card fits now. */
export function letehet(state: MakaoState, card: Card): boolean {
  if (state.buntetes > 0) return card.r === '2';
  if (card.r === 'J') return true;
  if (state.kertSzin) return card.s === state.kertSzin;
  const top = felso(state);
  return !top || card.s === top.s || card.r === top.r;
}

/** The places in its hand of the cards that a side may play now. */
export function lehetsegesek(state: MakaoState, side: Side): number[] {
  if (state.vege || state.kov !== side) return [];
  const hand = state[side];
  const from = state.huzott ? hand.length - 1 : 0;
  return [...hand.keys()].filter((i) => i >= from && letehet(state, hand[i] as Card));
}

export function mond(state: MakaoState, side: Side): void {
  if (!state.vege) state.mondta[side] = true;
}

/** Draws up to `count` cards; there may be fewer on the table. */
function huzN(state: MakaoState, side: Side, count: number, random: () => number) {
  const lapok: Card[] = [];
  let ujrakevert = false;
  while (lapok.length < count) {
    if (state.pakli.length === 0 && state.dobott.length > 1) {
      state.pakli = shuffle(state.dobott.splice(0, state.dobott.length - 1), random);
      ujrakevert = true;
    }
    const card = state.pakli.pop();
    if (!card) break;
    lapok.push(card);
  }
  state[side].push(...lapok);
  return { lapok, ujrakevert };
}

/** Plays a card; `suit` is what a jack asks for. Returns null, and changes nothing, if the card may not be played. */
export function lerak(
  state: MakaoState,
  side: Side,
  i: number,
  suit: Suit | null = null,
  { buntetes }: Pick<MakaoRules, 'buntetes'> = { buntetes: 2 },
  random = Math.random,
): MakaoPlay | null {
  if (!lehetsegesek(state, side).includes(i)) return null;
  const hand = state[side];
  const [lap] = hand.splice(i, 1) as [Card];
  const hatas = EFFECTS[lap.r] ?? null;
  state.dobott.push(lap);
  state.huzott = false;
  state.kertSzin = hatas === 'bubi' ? (suit ?? lap.s) : null;
  if (hatas === 'ketto') state.buntetes += 2;

  const nyert = hand.length === 0;
  const elfelejtett = hand.length === 1 && !state.mondta[side];
  const play = { lap, hatas, szin: state.kertSzin, nyert, elfelejtett, buntetoLapok: [], ujrakevert: false };
  if (nyert) {
    state.vege = side;
    return play;
  }
  const drawn = huzN(state, side, elfelejtett ? buntetes : 0, random);
  // A call counts for one play only.
  state.mondta[side] = false;
  if (hatas !== 'asz') state.kov = masik(side);
  return { ...play, buntetoLapok: drawn.lapok, ujrakevert: drawn.ujrakevert };
}

/** Draws the penalty for the twos, or one card. Returns null if the side may not draw now. */
export function huz(state: MakaoState, side: Side, random = Math.random): MakaoDraw | null {
  if (state.vege || state.kov !== side || state.huzott) return null;
  const buntetes = state.buntetes > 0;
  const drawn = huzN(state, side, state.buntetes || 1, random);
  state.buntetes = 0;
  const [card] = drawn.lapok;
  state.huzott = !buntetes && card !== undefined && letehet(state, card);
  if (!state.huzott) state.kov = masik(side);
  return { ...drawn, buntetes, letehet: state.huzott };
}

/** Keeps the card that was drawn and would have fitted. */
export function passz(state: MakaoState, side: Side): boolean {
  if (state.vege || state.kov !== side || !state.huzott) return false;
  state.huzott = false;
  state.kov = masik(side);
  return true;
}
