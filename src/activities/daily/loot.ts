import type { ItemId } from '../../foundation/config/config.items';
import { add, itemName } from '../../game/bag/inventory';
import { player } from '../../game/player/player';

/** What a day's work brings. */
export interface Loot {
  targyak: Partial<Record<ItemId, number>>;
  xp: number;
  /** Without a single fault. */
  hibatlan: boolean;
}

/** Puts it into the bag, and gives in words what the bag took. */
export function takeLoot({ targyak, xp }: Loot, reason: string): string {
  const taken = (Object.entries(targyak) as [ItemId, number][]).filter(([item, n]) => add(item, n) > 0);
  if (xp > 0) player.addXp(xp, reason);
  return taken.map(([item, n]) => `${n} × ${itemName(item)}`).join(', ');
}
