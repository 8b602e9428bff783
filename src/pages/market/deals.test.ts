import { expect, test } from 'vitest';
import { MARKET, type MarketItem } from '../../foundation/config/config.market';
import { startPlayer } from '../../game/player/testing';

async function market(content: Record<string, unknown>) {
  const { player } = await startPlayer(content);
  const { buy, sell } = await import('./deals');
  const { pool } = await import('../../game/guards/guards');
  const { remainMs } = await import('../../game/eagle/eagle');
  const has = () => ({
    coins: player.coins,
    elixir: player.elixir,
    hp: player.hp,
    pool: pool(),
    hours: Math.ceil(remainMs() / 3_600_000),
  });
  const order = (id: MarketItem['id'], count: number, days?: number) =>
    buy(MARKET.items.find((item) => item.id === id) as MarketItem, count, days);
  return { order, sell, has };
}

const CONTENT = { coins: 50, elixir: { n: 45 }, hp: { n: 28 } };
const BEFORE = { coins: 50, elixir: 45, hp: 28, pool: 0, hours: 0 };

test.each<[MarketItem['id'], number, number, Partial<typeof BEFORE>]>([
  ['elixir', 5, 1, { coins: 40, elixir: 50 }],
  ['food', 1, 1, { coins: 48, hp: 30 }],
  ['guard', 2, 5, { coins: 20, pool: 10 }],
  ['eagle', 2, 1, { coins: 44, hours: 2 }],
])('%s: %d for %d days are handed over and paid', async (id, count, days, after) => {
  const { order, has } = await market(CONTENT);
  expect(order(id, count, days)).toBe(true);
  expect(has()).toEqual({ ...BEFORE, ...after });
});

test.each<[MarketItem['id'], number, number]>([
  ['elixir', 6, 1],
  ['food', 2, 1],
  ['guard', 4, 5],
])('%s: %d for %d days are more than fits or can be paid, and nothing changes', async (id, count, days) => {
  const { order, has } = await market(CONTENT);
  expect(order(id, count, days)).toBe(false);
  expect(has()).toEqual(BEFORE);
});

test('only what the bag really held is paid for', async () => {
  const { sell, has } = await market({ ...CONTENT, inventory: { v: 2, got: { tuzifa: 5 }, sold: { tuzifa: 2 } } });
  expect([sell('tuzifa', 10, 2), has().coins, sell('tuzifa', 1, 2), has().coins]).toEqual([3, 56, 0, 56]);
});
