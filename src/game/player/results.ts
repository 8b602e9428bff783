import type { ProgressBundle } from '../../foundation/client/wire';

export interface RewardDetail {
  kind: 'xp' | 'coins';
  n: number;
}

export interface RankUpDetail {
  level: number;
  rank: string;
  /** Coins for the new rank. */
  gift: number;
}

declare module '../../foundation/events' {
  interface AppEvents {
    /** The player has earned or been given coins or experience. */
    'kestrine:jutalom': RewardDetail;
    /** The player has reached a higher rank through experience. */
    'kestrine:rang': RankUpDetail;
  }
}

export interface XpGain {
  gained: number;
  leveled: boolean;
  level: number;
  ranked: boolean;
  /** Coins for the new rank. */
  gift: number;
  reason: string;
}

export interface LevelChange {
  changed: boolean;
  from: number;
  level: number;
  up: boolean;
  ranked: boolean;
}

export interface DeathResult {
  level: { from: number; to: number };
  rank: { from: string; to: string };
  /** Coins lost. */
  coins: number;
}

/** The saved game without what other modules add to it, and without what only the sync sends. */
export type PlayerSnapshot = Omit<
  ProgressBundle,
  'streak' | 'guards' | 'eagle' | 'missions' | 'agreed' | 'wipes' | 'change'
>;
