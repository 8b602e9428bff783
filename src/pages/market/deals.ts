import type { MarketItem } from '../../foundation/config/config.market';
import type { ItemId } from '../../foundation/config/config.items';
import * as bag from '../../game/bag/inventory';
import * as eagle from '../../game/eagle/eagle';
import { addPool } from '../../game/guards/guards';
import { player } from '../../game/player/player';
import { marketRoom, marketTotal } from './rules';

const GRANTS: Record<MarketItem['grants']['what'], (n: number) => unknown> = {
  elixir: (n) => player.setElixir(player.elixir + n),
  health: (n) => player.heal(n),
  guards: addPool,
  eagle: (n) => eagle.add(n),
};

/** Hands the goods over, then takes the coins. False when they don't fit or can't be paid: then nothing changes. */
export function buy(item: MarketItem, count: number, days = 1): boolean {
  const total = marketTotal(item, count, days);
  if (count > marketRoom(item, player) || total > player.coins) return false;
  GRANTS[item.grants.what](item.grants.amount * count * days);
  return player.spendCoins(total);
}

/** Sells no more than the bag really holds, pays for that, and returns the number sold. */
export function sell(key: ItemId, count: number, price: number): number {
  const sold = bag.sell(key, count);
  player.addCoins(sold * price);
  return sold;
}
