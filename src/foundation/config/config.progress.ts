import type { PlaceType } from './config.placetypes';
import type { Range } from './types';

/** A setting that makes a trial harder with the rank: base − step × rank index, never below `min`. */
export interface DifficultyStep {
  step: number;
  min?: number;
}

const difficulty: Record<
  'quizSeconds' | 'riddleSeconds' | 'battleInterval' | 'battleWindow' | 'chaseOrbit' | 'targetOrbit',
  DifficultyStep
> = {
  quizSeconds: { step: 5, min: 30 },
  riddleSeconds: { step: 10, min: 60 },
  battleInterval: { step: 50, min: 1000 },
  battleWindow: { step: 50, min: 600 },
  chaseOrbit: { step: -0.12 },
  targetOrbit: { step: -0.1 },
};

const healTypes: PlaceType[] = ['hospital', 'pharmacy'];

export const PROGRESS = {
  enabled: true,
  xp: {
    quizPerfect: 10,
    battleWin: 15,
    /** The fraction of the enemy's full health that a won battle adds to the experience. */
    battleFoeShare: 0.5,
    riddleWin: 12,
    riddleSymbolXp: 2,
    newPoiType: 25,
    newPlace: 0,
    perMeters: 0,
  },
  level: { base: 100, ratio: 1.35, max: 30 },
  bonus: { hpPerLevel: 2, quizPerHourEvery: 5, rankGift: 20 },
  difficulty,
  /** What a level requires besides experience. A level without a row of its own uses the last row before it. */
  require: [
    { level: 1, owned: 0, coins: 0 },
    { level: 3, owned: 1, coins: 0 },
    { level: 7, owned: 3, coins: 20 },
    { level: 11, owned: 6, coins: 40 },
    { level: 15, owned: 9, coins: 60 },
    { level: 19, owned: 13, coins: 90 },
    { level: 23, owned: 17, coins: 130 },
    { level: 27, owned: 22, coins: 180 },
    { level: 30, owned: 28, coins: 250 },
  ],
  /** The price of a lost quiz or riddle; a battle is lost only by death. */
  penalty: { coins: 2, level: 0, place: 0, hp: 2 },
  death: { hp: 1, levels: 1, maxCoins: 10, place: 1 },
  daily: {
    coins: 5,
    perPlace: 1,
    streak: { days: 7, step: 1, lastMultiplier: 2, chest: [15, 30] as Range },
  },
  heal: { enabled: true, types: healTypes, fullMs: 300_000, stepMs: 2000, requireNear: true },
  ranks: [
    { from: 1, key: 'rank.vagrant', elixirMax: 50 },
    { from: 3, key: 'rank.wanderer', elixirMax: 100 },
    { from: 7, key: 'rank.pilgrim', elixirMax: 200 },
    { from: 11, key: 'rank.squire', elixirMax: 500 },
    { from: 15, key: 'rank.knight', elixirMax: 650 },
    { from: 19, key: 'rank.champion', elixirMax: 850 },
    { from: 23, key: 'rank.castellan', elixirMax: 1150 },
    { from: 27, key: 'rank.crested', elixirMax: 1500 },
    { from: 30, key: 'rank.pettyKing', elixirMax: 2000 },
  ] as const,
};

export const CHRONICLE = {
  enabled: true,
  /** How many wins of each kind claim a place. Guards raise this number. */
  claimWins: 1,
  maxEntriesPerPlace: 30,
  page: 20,
  maxPlaces: 400,
};

export const MESSAGES = { max: 100, page: 20 };

export const GUARDS = { winsPerGuard: 1, maxBonus: 8, maxAtOnce: 10, maxDays: 30 };
