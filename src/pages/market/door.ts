import { CONFIG } from '../../foundation/config/config';
import type { MarketItem } from '../../foundation/config/config.market';
import { doors } from '../../windows/doors';
import { openPage } from '../opener';

export const marketItems = (): MarketItem[] => (CONFIG.market.enabled ? CONFIG.market.items : []);

/** Opens the market to whoever lacks something. */
export function wireMarket(): void {
  const elixir = marketItems().find(({ grants }) => grants.what === 'elixir');
  if (!elixir) return;
  doors.market = { elixirPrice: elixir.price / elixir.grants.amount, open: () => openPage('openForBuying') };
}
