/** Both dice of a side, the left one first. */
export type Dice = readonly number[];

/** The rounds won by the player and by the opponent. */
export interface Score {
  en: number;
  ellen: number;
}

/** What the opponent rolls again: every die of at most this value. */
export interface Opponent {
  rerollMax?: unknown;
}

export const dob = (random = Math.random): number => 1 + Math.min(5, Math.floor(random() * 6));

/** Rolls one die after the other: first the values `forced` in a test of the game, then random ones. */
export function dieRoller(forced: readonly number[] | null, random = Math.random): () => number {
  const left = [...(forced ?? [])];
  return () => {
    const next = left.shift();
    return next === undefined ? dob(random) : Math.min(6, Math.max(1, Math.round(next)));
  };
}

export const osszeg = ([left = 0, right = 0]: Dice): number => left + right;

/** Which dice the opponent rolls again. The player's dice don't influence that. */
export function ellenfelUjra(dice: Dice, { rerollMax }: Opponent = {}): number[] {
  const limit = typeof rerollMax === 'number' ? rerollMax : 1;
  return [...dice.keys()].filter((i) => Number(dice[i]) <= limit);
}

/** 1: the player takes the round, -1: the opponent does, 0: it is played again. */
export const fordulo = (en: Dice, ellen: Dice): number => Math.sign(osszeg(en) - osszeg(ellen));

/** The rounds that win a duel. */
export const kell = (wins: number): number => Math.max(1, Math.round(wins || 2));

export function vege({ en, ellen }: Score, wins = 2): 'won' | 'lost' | null {
  if (en >= wins) return 'won';
  return ellen >= wins ? 'lost' : null;
}
