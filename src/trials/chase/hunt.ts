import { CONFIG } from '../../foundation/config/config';
import { roll } from '../../foundation/rng';
import { harderHit } from '../battle/fight';

export interface Wound {
  damage: number;
  critical: boolean;
}

/** The wound by an arrow this far from the middle of the runner's body, whose outline is 1; undefined for a miss. */
export function wound(offCentre: number, random: () => number): Wound | undefined {
  const { hit, crit } = CONFIG.enemies.chase;
  if (offCentre > 1) return undefined;
  const damage = roll(hit, random);
  const critical = crit.mult > 1 && offCentre <= crit.center;
  return { damage: critical ? harderHit(damage, crit.mult) : damage, critical };
}

/** A runner's health, which differs from that of the same enemy in a fight. */
export const runnerHp = (random: () => number): number =>
  Math.round(roll(CONFIG.enemies.chase.hp, random) * CONFIG.enemies.pool.hpScale);
