import { CONFIG } from '../../foundation/config/config';

/** A level of difficulty that the player may choose. */
export interface RiddleLevel {
  id: (typeof CONFIG.quests.riddle.difficulties)[number]['id'];
  /** The number of symbols that stay pictures. */
  hidden: number;
  coins: number;
  xp: number;
}

/** The levels of a riddle of `n` symbols, each with its part of the reward. */
export function riddleLevels(n: number): RiddleLevel[] {
  const { difficulties, reward } = CONFIG.quests.riddle;
  const { riddleWin, riddleSymbolXp } = CONFIG.progress.xp;
  return difficulties.map(({ id, hidden, share }) => {
    const partOf = (whole: number) => (whole > 0 ? Math.max(1, Math.round(whole * share)) : 0);
    return {
      id,
      hidden: hidden > 0 ? Math.min(n, hidden) : n,
      coins: partOf(reward),
      xp: partOf(riddleWin + riddleSymbolXp * n),
    };
  });
}
