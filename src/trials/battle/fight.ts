import { CONFIG } from '../../foundation/config/config';
import { roll } from '../../foundation/rng';

/** The shortest time between the end of a flash and the next one. */
const PAUSE_MS = 150;

/** One key that is lit. Times are milliseconds. */
interface Flash {
  key: number;
  at: number;
  /** How long the key stays lit and can be hit. */
  window: number;
}

export interface Fight {
  foeHp: number;
  /** From one flash to the next. */
  interval: number;
  /** How long a key is lit at most. */
  window: number;
  lit: Flash | undefined;
}

export type Blow = { on: 'foe'; damage: number; critical: boolean } | { on: 'me'; damage: number };

export const startFight = (foeHp: number, pace: Pick<Fight, 'interval' | 'window'>): Fight => ({
  ...pace,
  foeHp,
  lit: undefined,
});

/** Lights a random key, which may be the same as before. */
export function flashKey(fight: Fight, at: number, random: () => number): Flash {
  const key = roll([0, CONFIG.enemies.reaction.keys.length - 1], random);
  fight.lit = { key, at, window: Math.min(fight.window, fight.interval - PAUSE_MS) };
  return fight.lit;
}

/** The blow that follows a press at this time: on the enemy for the lit key, on the player for any other. */
export function press(fight: Fight, key: number, at: number, random: () => number): Blow {
  const { lit } = fight;
  if (lit?.key !== key || at < lit.at) return miss(fight, random);
  const { hit, crit, speedUp, minInterval } = CONFIG.enemies.reaction;
  const critical = isCritical(at - lit.at, lit.window);
  const damage = critical ? harderHit(roll(hit, random), crit.mult) : roll(hit, random);
  fight.lit = undefined;
  fight.foeHp -= damage;
  fight.interval = Math.max(minInterval, fight.interval - speedUp);
  return { on: 'foe', damage, critical };
}

/** The lit key, if there is one, fades and the enemy strikes. */
export function miss(fight: Fight, random: () => number): Blow {
  fight.lit = undefined;
  return { on: 'me', damage: roll(CONFIG.enemies.reaction.miss, random) };
}

function isCritical(reaction: number, window: number): boolean {
  const { mult, minMs, frac } = CONFIG.enemies.reaction.crit;
  return mult > 1 && reaction <= Math.max(minMs, window * frac);
}

/** A critical hit does at least one point more damage than it would otherwise. */
export const harderHit = (damage: number, mult: number): number => Math.max(damage + 1, Math.round(damage * mult));
