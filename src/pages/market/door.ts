import { doors } from '../../windows/doors';
import { openPage } from '../opener';
import { marketItems } from './rules';

/** Lets other windows lead a player who lacks something to the market. */
export function wireMarket(): void {
  const elixir = marketItems().find(({ grants }) => grants.what === 'elixir');
  if (!elixir) return;
  doors.market = { elixirPrice: elixir.price / elixir.grants.amount, open: () => openPage('openForBuying') };
}
