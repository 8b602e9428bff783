import { expect, test } from 'vitest';
import { MARKET, type MarketItem } from '../../foundation/config/config.market';
import { marketMost, marketRoom, marketTotal, type Means } from './rules';

const PLAYER: Means = { coins: 1000, elixir: 45, elixirMax: 50, hp: 28, max: 30 };

const item = (id: MarketItem['id']) => MARKET.items.find((each) => each.id === id) as MarketItem;

test.each<[string, MarketItem['id'], Partial<Means>, number, { room: number; most: number }]>([
  ['elixir fills the flask', 'elixir', {}, 1, { room: 5, most: 5 }],
  ['coins may end before the flask is full', 'elixir', { coins: 7 }, 1, { room: 5, most: 3 }],
  ['the counter shows 1 even without gold', 'elixir', { coins: 0 }, 1, { room: 5, most: 1 }],
  ['a surplus of a higher rank leaves no room', 'elixir', { elixir: 80 }, 1, { room: 0, most: 1 }],
  ['the last portion may heal less', 'food', {}, 1, { room: 1, most: 1 }],
  ['nobody eats more than the stall has', 'food', { hp: 1, max: 200 }, 1, { room: 30, most: 30 }],
  ['the healthy eat nothing', 'food', { hp: 30 }, 1, { room: 0, most: 1 }],
  ['each mercenary is paid for every day', 'guard', { coins: 100 }, 5, { room: 10, most: 6 }],
  ['the eagle flies a day at most', 'eagle', {}, 1, { room: 24, most: 24 }],
])('%s', (_, id, has, days, { room, most }) => {
  const means = { ...PLAYER, ...has };
  expect({ room: marketRoom(item(id), means), most: marketMost(item(id), days, means) }).toEqual({ room, most });
});

test('two mercenaries for five days', () => expect(marketTotal(item('guard'), 2, 5)).toBe(30));
