import { afterAll, expect, test } from 'vitest';
import { signUp, testServer } from '../testing';

const server = testServer();
afterAll(() => server.app.close());

interface Counts {
  coins?: number;
  elixir?: number;
  hired?: number;
  posted?: number;
  acorns?: number;
  sold?: number;
}

const BEGIN = { coins: 100, elixir: 30, hired: 4, posted: 0, acorns: 3, sold: 1 };

function sums(counts: Counts) {
  const { coins, elixir, hired, posted, acorns, sold } = { ...BEGIN, ...counts };
  return { purse: { coins, elixir, hired, spent: posted }, items: { makk: acorns }, spent: { makk: sold } };
}

/** A change from what both devices began with. */
const change = (ledger: string, id: string, to: Counts, gifts = {}) => ({
  id,
  ledger,
  from: sums({}),
  to: sums(to),
  gifts,
});

let players = 0;

async function newPlayer() {
  const { headers } = await signUp(server, `Ilka${(players += 1)}`);
  const state = { xp: 0, hp: 30, deaths: 0, coins: 7, elixir: 7 };
  return async (members: object) => {
    const payload = { ...state, ...members };
    const answer = await server.app.inject({ method: 'PUT', url: '/me/progress', headers, payload });
    return answer.json<{ sums: object }>().sums;
  };
}

const gift = { 'daily 2026-06-01': 5 };
const manyGifts = Object.fromEntries(Array.from({ length: 1000 }, (_, n) => [`place ${n}`, 1]));

test.each<[string, ReturnType<typeof change>[], Counts]>([
  [
    'what two devices changed adds up',
    [
      change('phone', 'a', { coins: 105, elixir: 20, hired: 6, acorns: 5 }),
      change('tablet', 'b', { coins: 400, elixir: 29, posted: 4, sold: 2 }),
    ],
    { coins: 405, elixir: 19, hired: 6, posted: 4, acorns: 5, sold: 2 },
  ],
  [
    'a change that comes again counts once',
    [change('phone', 'a', { coins: 105 }), change('phone', 'a', {})],
    { coins: 105 },
  ],
  [
    'also when later ones have come since',
    [change('phone', 'a', { coins: 105 }), change('phone', 'b', { coins: 101 }), change('phone', 'a', { coins: 105 })],
    { coins: 106 },
  ],
  [
    'also after weeks offline, with a thousand of them',
    [...Array.from({ length: 1000 }, (_, n) => change('phone', String(n), { coins: 101 })), change('phone', '0', {})],
    { coins: 1100 },
  ],
  [
    'gifts for a thousand places that a new map lacks count once',
    [change('phone', 'a', { coins: 1100 }, manyGifts), change('tablet', 'b', { coins: 1100 }, manyGifts)],
    { coins: 1100 },
  ],
  [
    'a gift that a killed browser forgot and gave again counts once',
    [change('phone', 'a', { coins: 105 }, gift), change('phone', 'b', { coins: 105 }, gift)],
    { coins: 105 },
  ],
  [
    'a gift that both devices gave counts once, whatever else they earned',
    [change('phone', 'a', { coins: 105 }, gift), change('tablet', 'b', { coins: 116 }, { ...gift, 'rank 1 0': 10 })],
    { coins: 116 },
  ],
  [
    'nothing is spent that isn’t there, and nothing owed afterwards',
    [
      change('phone', 'a', { coins: 10, posted: 4, sold: 3 }),
      change('tablet', 'b', { coins: 10, posted: 4, sold: 3 }),
      change('tablet', 'c', { coins: 101, hired: 5, acorns: 4 }),
    ],
    { coins: 1, hired: 5, posted: 4, acorns: 4, sold: 3 },
  ],
  [
    'a full tank takes no more',
    [change('phone', 'a', { elixir: 45 }), change('tablet', 'b', { elixir: 45 })],
    { elixir: 50 },
  ],
])('%s', async (_, changes, total) => {
  const save = await newPlayer();
  await save({ change: change('phone', 'first', {}) });
  let saved;
  for (const sent of changes) saved = await save({ change: sent });
  expect(saved).toEqual(sums(total));
});

test('beside an older device, whose last word counts', async () => {
  const save = await newPlayer();
  await save({ change: change('phone', 'a', {}) });
  await save({ coins: 90, elixir: 30, guards: { pool: 4, hired: 4, spent: 0 } });
  expect(await save({ change: change('phone', 'b', { coins: 105 }) })).toEqual(sums({ coins: 95 }));
});
