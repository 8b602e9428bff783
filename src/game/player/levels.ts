import { CONFIG } from '../../foundation/config/config';
import type { DifficultyStep } from '../../foundation/config/config.progress';

export interface LevelProgress {
  /** The level that experience alone reaches. */
  level: number;
  /** Experience gathered since that level began. */
  inLevel: number;
  /** Experience needed from this level to the next; 0 at the highest level. */
  next: number;
  byXp: number;
}

/** What a level requires besides experience. */
export interface LevelNeeds {
  owned: number;
  coins: number;
}

/** Experience needed from level n − 1 to level n. */
export function xpForLevel(n: number): number {
  const { base, ratio } = CONFIG.progress.level;
  return Math.round((base * ratio ** (n - 2)) / 10) * 10;
}

/** The total experience at which a level begins. */
export function levelStart(level: number): number {
  let total = 0;
  for (let n = 2; n <= level; n++) total += xpForLevel(n);
  return total;
}

export function levelFor(total: number): LevelProgress {
  const { max } = CONFIG.progress.level;
  let level = 1;
  let used = 0;
  while (level < max && total - used >= xpForLevel(level + 1)) {
    level += 1;
    used += xpForLevel(level);
  }
  return { level, inLevel: total - used, next: level < max ? xpForLevel(level + 1) : 0, byXp: level };
}

export function requireFor(level: number): LevelNeeds {
  const row = CONFIG.progress.require.findLast((milestone) => milestone.level <= level);
  return { owned: row?.owned ?? 0, coins: row?.coins ?? 0 };
}

/** The highest level for which the experience, places and coins suffice. */
export function effectiveLevel(xp: number, { owned, coins }: LevelNeeds): number {
  const { level: opened } = levelFor(xp);
  let held = 1;
  while (held < opened) {
    const needs = requireFor(held + 1);
    if (owned < needs.owned || coins < needs.coins) break;
    held += 1;
  }
  return held;
}

/** The rank's number, from 0. */
export function rankIndex(level: number): number {
  return Math.max(
    0,
    CONFIG.progress.ranks.findLastIndex((rank) => rank.from <= level),
  );
}

export const rankKey = (level: number) => CONFIG.progress.ranks[rankIndex(level)]?.key ?? '';

export const maxHp = (level: number): number =>
  CONFIG.enemies.player.hp + (level - 1) * CONFIG.progress.bonus.hpPerLevel;

/** How much elixir a player of this level can carry. */
export const elixirMaxFor = (level: number): number =>
  CONFIG.progress.ranks.findLast((rank) => rank.from <= level)?.elixirMax ?? CONFIG.elixir.max;

/** How many more quizzes and riddles an hour a place allows to a player of this level. */
export function extraRounds(level: number): number {
  const every = CONFIG.progress.bonus.quizPerHourEvery;
  return every > 0 ? Math.floor((level - 1) / every) : 0;
}

/** The most elixir that any rank can carry. */
export const elixirPlafon = (): number =>
  Math.max(CONFIG.elixir.max, ...CONFIG.progress.ranks.map((rank) => rank.elixirMax));

/** The next rank that can carry more elixir. */
export function elixirNextRank(level: number) {
  const rank = CONFIG.progress.ranks.find(({ from, elixirMax }) => from > level && elixirMax > elixirMaxFor(level));
  return rank && { key: rank.key, from: rank.from, max: rank.elixirMax };
}

export type Hardened = keyof typeof CONFIG.progress.difficulty;

/** A trial's timing or speed, stricter with each rank. */
export function hardened(key: Hardened, base: number, level: number): number {
  const row: DifficultyStep | undefined = CONFIG.progress.difficulty[key];
  if (!row) return base;
  const value = base - row.step * rankIndex(level);
  return row.min === undefined ? value : Math.max(value, Math.min(row.min, base));
}
