import { CONFIG } from '../../foundation/config/config';
import type { ItemId } from '../../foundation/config/config.items';
import { hash, period, rng } from '../../foundation/rng';

/** Whether the market buys anything. */
export const enabled = (): boolean => CONFIG.market.sell.enabled;

/** The number of the price period. Each period has its own prices. */
export const day = (now = Date.now()): number => period(CONFIG.market.sell.hours, now);

/** Coins for one piece: the same all period long, on every device. */
export function price(key: ItemId, now = Date.now()): number {
  const { min, max, bands } = CONFIG.market.sell;
  const [first, second] = bands[key] ?? [min, max];
  const low = Math.max(0, Math.round(first));
  const high = Math.max(low, Math.round(second));
  const draw = rng(hash(`ar|${key}|${day(now)}`));
  return low + Math.floor(draw() * (high - low + 1));
}
