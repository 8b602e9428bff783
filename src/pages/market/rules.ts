import { CONFIG } from '../../foundation/config/config';
import type { MarketItem } from '../../foundation/config/config.market';

export const marketItems = (): MarketItem[] => (CONFIG.market.enabled ? CONFIG.market.items : []);

/** What the player has, as far as it limits a purchase. */
export interface Means {
  coins: number;
  elixir: number;
  elixirMax: number;
  hp: number;
  max: number;
}

/** How many units still make sense to buy. The last portion of food may heal less than it could. */
export function marketRoom({ grants: { what, amount }, max }: MarketItem, has: Means): number {
  const free = {
    elixir: Math.floor((has.elixirMax - has.elixir) / amount),
    health: Math.ceil((has.max - has.hp) / amount),
    guards: 99,
    eagle: 24,
  }[what];
  return Math.max(0, Math.min(free, max ?? free));
}

/** Coins for so many units, each for so many days. */
export const marketTotal = ({ price }: MarketItem, count: number, days: number): number => price * count * days;

/** How many units fit and can be paid, but at least one. */
export const marketMost = (item: MarketItem, days: number, has: Means): number =>
  Math.max(1, Math.min(marketRoom(item, has), Math.floor(has.coins / marketTotal(item, 1, days))));
