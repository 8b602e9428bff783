import { CONFIG } from '../../foundation/config/config';
import type { EnemyId } from '../../foundation/config/config.enemypool';
import { rankIndex } from '../player/levels';
import { player } from '../player/player';
import { type GameKind, isGame, type Tier } from './kinds';

const CHASE_MODELS: EnemyId[] = ['bandit', 'banditLeader', 'pickpocket'];
const TARGET_POINTS = [120, 140, 160];
const TOUR_LENGTHS = [200, 500, 1000, 2000, 5000];

const filled = <T>(list: T[], otherwise: T[]): T[] => (list.length > 0 ? list : otherwise);

export const enabled = (): boolean => CONFIG.missions.enabled;

export function cfg() {
  const { missions } = CONFIG;
  const min = Math.max(0, missions.coins.min);
  return {
    ...missions,
    cellMeters: Math.max(50, missions.cellMeters),
    offers: Math.max(1, missions.offers),
    dailyRewarded: Math.max(0, missions.dailyRewarded),
    dropCooldownMin: Math.max(0, missions.dropCooldownMin),
    coins: { min, max: Math.max(min, missions.coins.max) },
  };
}

export function tourCfg() {
  const { tour } = CONFIG.missions;
  return {
    enabled: enabled() && tour.enabled,
    lengths: filled(tour.lengths, TOUR_LENGTHS),
    /** A point counts as reached within this many metres. */
    radius: Math.max(1, tour.radiusMeters),
    perCheckpoint: Math.max(0, tour.coinsPerCheckpoint),
    /** Coins at the finish by route length. */
    bonus: tour.bonus,
    xpPerKm: Math.max(0, tour.xpPerKm),
    /** How many tours pay coins on one day. */
    daily: Math.max(0, tour.dailyRewarded),
    /** Metres a second; a checkpoint reached faster pays nothing. */
    maxSpeed: Math.max(0.5, tour.maxSpeed),
    /** How many checkpoints beyond the next one count too. */
    lookAhead: Math.max(0, Math.round(tour.lookAhead)),
    dropCooldownMin: Math.max(0, tour.dropCooldownMin),
    restMin: Math.max(0, tour.restMin),
    moveMeters: Math.max(1, tour.moveMeters),
    stillSeconds: Math.max(0, tour.stillSeconds),
    keepMeters: Math.max(0, tour.keepMeters),
    walkKmh: Math.max(1, tour.walkKmh),
    minZoom: Math.max(0, tour.minZoom),
    clearMeters: Math.max(0, tour.clearMeters),
  };
}

/** Minutes until a lost game is offered again. Any other stored kind waits as long as the chase. */
export function retryMin(kind: string): number {
  const games: Record<GameKind, { retryMin: number }> = cfg();
  const minutes = games[isGame(kind) ? kind : 'chase'].retryMin;
  return minutes >= 0 ? minutes : 60;
}

/** Whether the notice boards offer tours as missions. */
export const tourOnBoard = (): boolean => tourCfg().enabled && CONFIG.missions.tour.board;

/** Who may be chased. */
export const chaseModels = (): EnemyId[] => filled(CONFIG.missions.chase.models, CHASE_MODELS);

export function fok(level: number): Tier {
  const rank = rankIndex(level);
  if (rank < 2) return 0;
  return rank < 5 ? 1 : 2;
}

/** The score that a player of this level must reach at the target. */
export function targetPoints(level = player.level): number {
  const points = filled(CONFIG.missions.target.points, TARGET_POINTS);
  const score = points[Math.min(points.length - 1, fok(level))] ?? 0;
  return Number.isFinite(score) && score > 0 ? Math.round(score) : 120;
}
