import { expect, test } from 'vitest';
import { rng } from '../../foundation/rng';
import { type Card, kod, lapKodbol, pakli } from './kartya';
import { huz, lehetsegesek, lerak, type MakaoState, mond, passz, type Side, szabaly, uj } from './makao';
import { gepLep, joLepes } from './opponent';

const rules = szabaly();
const cards = (codes: string) => codes.split(' ').flatMap((code) => lapKodbol(code) ?? []);
const codes = (hand: readonly Card[]) => hand.map(kod).join(' ');

/** A game in the middle; the last card of each pile lies on top. */
const game = (
  hands: { en: string; ellen?: string; dobott?: string; pakli?: string },
  more: Partial<MakaoState> = {},
) => ({
  ...uj(rules),
  en: cards(hands.en),
  ellen: cards(hands.ellen ?? '3C 4C 5C'),
  dobott: cards(hands.dobott ?? '9H'),
  pakli: cards(hands.pakli ?? '6D 7D 8D 9D 10D KD'),
  ...more,
});

test('a code names one card, and anything else none', () => {
  expect(['as', '10H', 'KD'].map(lapKodbol)).toEqual([
    { r: 'A', s: 'S' },
    { r: '10', s: 'H' },
    { r: 'K', s: 'D' },
  ]);
  expect(['1S', '11S', 'TS', 'AX', ' AS', '', null, undefined].map(lapKodbol)).toEqual(Array(8).fill(null));
});

test('forced cards are dealt first, and the same random numbers give the same game', () => {
  const state = uj(szabaly({ hand: 3 }), () => 0.01, cards('AS KD 2H 3C 4C 5C JH'));
  expect([codes(state.en), codes(state.ellen), codes(state.dobott), state.kov]).toEqual([
    'AS 2H 4C',
    'KD 3C 5C',
    'JH',
    'en',
  ]);
  expect(codes(pakli(() => 0))).toMatch(/^2S 3S .* KC AS$/);
  expect(uj(rules, rng(5))).toEqual(uj(rules, rng(5)));
});

test.each([
  [{}, { lap: 5, buntetes: 2, hiba: 0.15, felejt: 0.15 }],
  [
    { hand: 9, makaoPenalty: -1, mistake: 1.5, forget: 'no' },
    { lap: 8, buntetes: 0, hiba: 1, felejt: 0.15 },
  ],
  [{ hand: 2.4 }, { lap: 3, buntetes: 2, hiba: 0.15, felejt: 0.15 }],
])('settings %j are held within what can be played', (settings, expected) =>
  expect(szabaly(settings)).toEqual(expected),
);

test.each([
  ['the suit or the rank', {}, '9H', '9C 4H JS'],
  ['only a two on a two', { buntetes: 2 }, '2H', '2C'],
  ['the suit that was asked for, or a jack', { kertSzin: 'C' as const }, 'JH', '9C 2C JS'],
  ['only the card that was drawn', { huzott: true }, '9H', 'JS'],
])('what fits is %s', (_, more, dobott, fitting) => {
  const state = game({ en: '9C 4H 2C 5D JS', dobott }, more);
  expect(codes(lehetsegesek(state, 'en').map((i) => state.en[i] as Card))).toBe(fitting);
  expect(lehetsegesek(state, 'ellen')).toEqual([]);
});

test('twos add up, and who draws them loses the turn; the two on top then counts as any card', () => {
  const state = game({ en: '2H 4S 5S', ellen: '2C 7S 8S' });
  lerak(state, 'en', 0);
  lerak(state, 'ellen', 0);
  expect(huz(state, 'en')).toMatchObject({ buntetes: true, letehet: false, lapok: cards('KD 10D 9D 8D') });
  expect(state).toMatchObject({ buntetes: 0, kov: 'ellen' });
  expect(lehetsegesek(state, 'ellen')).toEqual([]);
});

test('an ace keeps the turn, and a jack’s wish outlasts a pass', () => {
  const state = game({ en: 'AH JS 4S 5S', ellen: '3C 4C 5C', pakli: '7D 6H' });
  expect(lerak(state, 'en', 0)).toMatchObject({ hatas: 'asz' });
  expect(lerak(state, 'en', 0, 'H')).toMatchObject({ hatas: 'bubi', szin: 'H' });
  expect(huz(state, 'ellen')).toMatchObject({ letehet: true });
  expect(huz(state, 'ellen')).toBeNull();
  expect(passz(state, 'ellen')).toBe(true);
  expect(state).toMatchObject({ kov: 'en', kertSzin: 'H', huzott: false });
});

test.each([
  ['no call', 0, 'KD 10D'],
  ['a call', 1, ''],
])('the last card but one with %s', (_, calls, penalty) => {
  const state = game({ en: '4H 5S' });
  if (calls) mond(state, 'en');
  const play = lerak(state, 'en', 0);
  expect([play?.elfelejtett, codes(play?.buntetoLapok ?? [])]).toEqual([!calls, penalty]);
  expect(state.mondta.en).toBe(false);
});

test('a call made too early is used up', () => {
  const state = game({ en: '4H AH 5S' });
  mond(state, 'en');
  lerak(state, 'en', 1);
  expect(lerak(state, 'en', 0)).toMatchObject({ elfelejtett: true });
});

test('an empty hand wins with any card, and ends all moves', () => {
  const state = game({ en: '2H' });
  expect(lerak(state, 'en', 0)).toMatchObject({ nyert: true });
  expect([state.vege, huz(state, 'ellen'), lerak(state, 'ellen', 0), passz(state, 'ellen')]).toEqual([
    'en',
    null,
    null,
    false,
  ]);
});

test('the played cards but the top one are drawn from again; with none left a draw only passes the turn', () => {
  const state = game({ en: '4S', dobott: 'AS 2S 3S 4S 5S 6S 7S 8S 9S 9H', pakli: '' });
  expect(huz(state, 'en')?.ujrakevert).toBe(true);
  expect([state.pakli.length, codes(state.dobott)]).toEqual([8, '9H']);
  const bare = game({ en: '4S', pakli: '' });
  expect(huz(bare, 'en')).toMatchObject({ lapok: [], letehet: false });
  expect(bare.kov).toBe('ellen');
});

type Player = (state: MakaoState, random: () => number) => ReturnType<typeof joLepes>;

const sensible: Player = (state, random) => joLepes(state, 'en', random);
const careless: Player = (state, random) => {
  const can = lehetsegesek(state, 'en');
  const i = can[Math.floor(random() * can.length)];
  if (i === undefined) return { mit: 'huz' };
  return { mit: 'lerak', i, szin: null, mond: state.en.length === 2 };
};

function move(state: MakaoState, side: Side, chosen: ReturnType<Player>, random: () => number): boolean {
  if (chosen.mit === 'huz') return huz(state, side, random) !== null;
  if (chosen.mit === 'passz') return passz(state, side);
  if (chosen.mond) mond(state, side);
  return lerak(state, side, chosen.i, chosen.szin, rules, random) !== null;
}

/** The share of games that the player wins. Every one must come to its end with all its cards. */
function share(player: Player, games: number): number {
  let won = 0;
  for (let seed = 1; seed <= games; seed++) {
    const random = rng(seed);
    const state = uj(rules, random);
    for (let moves = 0; !state.vege; moves++) {
      const chosen = state.kov === 'en' ? player(state, random) : gepLep(state, rules, random);
      if (!move(state, state.kov, chosen, random))
        throw new Error(`game ${seed}: ${JSON.stringify(chosen)} is refused`);
      if (moves > 2000) throw new Error(`game ${seed} finds no end`);
      const all = [...state.pakli, ...state.dobott, ...state.en, ...state.ellen];
      if (all.length !== 52 || new Set(all.map(kod)).size !== 52) throw new Error(`game ${seed} lost a card`);
    }
    if (state.vege === 'en') won += 1;
  }
  return won / games;
}

test('thousands of games come to their end with all 52 cards, and the opponent is fair', () => {
  const shares = [share(sensible, 4000), share(careless, 4000)];
  expect(shares[0]).toBeCloseTo(0.575, 1);
  expect(shares[1]).toBeCloseTo(0.48, 1);
});
