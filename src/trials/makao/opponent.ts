import { type Card, type Suit, SZINEK } from './kartya';
import { lehetsegesek, type MakaoMove, type MakaoRules, type MakaoState, type Side } from './makao';

const without = (hand: readonly Card[], i: number) => hand.filter((_, other) => other !== i);

/** How good it is to play a card now. `rival` is the number of cards that the other side has left. */
function score(hand: readonly Card[], i: number, rival: number): number {
  const { r, s } = hand[i] as Card;
  const others = without(hand, i);
  const follows = 3 * others.filter((card) => card.s === s).length;
  if (r === 'J') return hand.length <= 2 ? 40 : -100;
  if (r === '2') return follows + (rival <= 3 ? 50 : -4);
  if (r !== 'A') return follows;
  const goesOn = others.some((card) => card.s === s || card.r === 'A' || card.r === 'J');
  return follows + (goesOn ? 20 : -2);
}

/** The suit that the hand has most of, apart from jacks. */
function kedvencSzin(hand: readonly Card[], random: () => number): Suit {
  const count = (suit: Suit) => hand.filter(({ r, s }) => r !== 'J' && s === suit).length;
  const most = Math.max(...SZINEK.map(count));
  const best = SZINEK.filter((suit) => count(suit) === most);
  // Uses a random number even where only one suit leads: the same numbers must give the same game.
  return best[Math.floor(random() * best.length)] ?? 'S';
}

/** The best move of a side that knows its hand and the number of the other side's cards, or the `worst` one. */
export function joLepes(state: MakaoState, side: Side, random: () => number, worst = false): MakaoMove {
  const hand = state[side];
  const rival = state[side === 'en' ? 'ellen' : 'en'].length;
  const sign = worst ? -1 : 1;
  let best: { i: number; worth: number } | undefined;
  for (const i of lehetsegesek(state, side)) {
    const worth = sign * score(hand, i, rival);
    if (!best || worth > best.worth) best = { i, worth };
  }
  if (!best) return { mit: state.huzott ? 'passz' : 'huz' };
  const { i } = best;
  const szin = hand[i]?.r === 'J' ? kedvencSzin(without(hand, i), random) : null;
  return { mit: 'lerak', i, szin, mond: hand.length === 2 };
}

/** The move of the card player across the table, who errs and forgets now and then. */
export function gepLep(state: MakaoState, { hiba, felejt }: MakaoRules, random = Math.random): MakaoMove {
  const errs = random() < hiba;
  const move = joLepes(state, 'ellen', random, errs);
  if (move.mit === 'lerak' && move.mond) move.mond = random() >= felejt;
  return move;
}
