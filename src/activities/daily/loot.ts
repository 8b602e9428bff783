import type { ItemId } from '../../foundation/config/config.items';
import { t } from '../../foundation/text/strings';
import { add, itemName } from '../../game/bag/inventory';
import { player } from '../../game/player/player';
import { levelLines } from '../../quests/win';
import { push } from '../../sync/sync';

/** The reward for one day's work at a place. */
export interface Loot {
  targyak: Partial<Record<ItemId, number>>;
  xp: number;
  /** Whether the work was done without a single fault. */
  hibatlan: boolean;
}

/** The reason passed to `addXp`, by the prefix of the work's text keys. */
const REASONS = { wood: 'woodcut', harvest: 'harvest', handcar: 'handcar' };

/** Gives the loot to the player, and returns the lines that describe it. `found` is a line about a rare item in it. */
export function takeLoot(work: keyof typeof REASONS, { targyak, xp, hibatlan }: Loot, found = ''): string[] {
  const taken = (Object.entries(targyak) as [ItemId, number][]).filter(([item, n]) => add(item, n) > 0);
  const list = taken.map(([item, n]) => `${n} × ${itemName(item)}`).join(', ');
  const level = player.addXp(xp, REASONS[work]);
  void push();
  return [
    list && t(`${work}.loot`, { list }),
    t(`${work}.xp`, { xp }),
    hibatlan ? t(`${work}.perfect`) : '',
    found,
    ...levelLines(level),
  ].filter(Boolean);
}
