import { CONFIG } from '../../foundation/config/config';
import type { FishItem } from '../../foundation/config/config.items';
import { LOCALE, t } from '../../foundation/text/strings';
import { add, itemName } from '../../game/bag/inventory';
import { player } from '../../game/player/player';
import { levelLines } from '../../quests/win';
import { push } from '../../sync/sync';
import { jegyez, rekord, rekordJegyez } from './horgaszat';

export function kgSzoveg(kg: number): string {
  const digits = kg < 1 ? 2 : 1;
  return `${kg.toLocaleString(LOCALE, { minimumFractionDigits: digits, maximumFractionDigits: digits })} kg`;
}

/** Puts the fish into the bag, counts it for the place, and returns the lines that describe the reward. */
export function takeFish(place: string, hal: FishItem, kg: number): string[] {
  const { xp } = CONFIG.fishing.fish[hal];
  const best = rekord(hal);
  const isBest = rekordJegyez(hal, kg);
  jegyez(place);
  add(hal);
  const level = player.addXp(xp, 'fishing');
  void push();
  const lines = [t('fish.reward', { xp })];
  // The first fish of its kind has no record to be compared with.
  if (isBest && best > 0) lines.push(t('fish.newRecord'));
  else if (!isBest) lines.push(t('fish.best', { hal: itemName(hal), kg: kgSzoveg(best) }));
  return [...lines, ...levelLines(level)];
}
