import { doors } from '../../windows/doors';
import { openPage } from '../opener';
import { marketItems } from './rules';

/** Opens the market to whoever lacks something. */
export function wireMarket(): void {
  const elixir = marketItems().find(({ grants }) => grants.what === 'elixir');
  if (!elixir) return;
  doors.market = { elixirPrice: elixir.price / elixir.grants.amount, open: () => openPage('openForBuying') };
}
