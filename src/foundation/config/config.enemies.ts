import type { EnemyId } from './config.enemypool';
import type { PlaceType } from './config.placetypes';
import type { Daypart, Range, Season } from './types';

export interface ClipNames {
  idle: string;
  walk: string;
  run: string;
  attack: string;
  death: string;
}

/** Values for a single enemy, in addition to the common ones or instead of them. */
export interface EnemyDefinition {
  key?: string;
  model?: string;
  clips?: ClipNames;
  hp?: number;
  height?: number;
  dayparts?: Daypart[];
  season?: Season | null;
}

export interface BattleKey {
  id: 'strike' | 'guard' | 'dodge' | 'focus';
  icon: 'sword' | 'shield' | 'dodge' | 'spark';
  color: string;
}

const keys: BattleKey[] = [
  { id: 'strike', icon: 'sword', color: '#b8402f' },
  { id: 'guard', icon: 'shield', color: '#2f6f9e' },
  { id: 'dodge', icon: 'dodge', color: '#3f8a4a' },
  { id: 'focus', icon: 'spark', color: '#c08a1e' },
];

const clips: ClipNames = { idle: 'Idle', walk: 'Walk', run: 'Run', attack: 'Attack', death: 'Death' };

/** The heights in metres of the enemies that don't have the common `height`. */
const heights: Partial<Record<EnemyId, number>> = { bear: 2.4, giantSpider: 1.5, wolf: 1.6, giantRat: 1.1 };

export const ENEMIES = {
  enabled: true,
  player: { hp: 30 },
  reward: [6, 12] as Range,
  sparks: { enabled: true, count: [2, 3] as Range, life: [0.2, 0.38] as Range, size: [0.16, 0.42] as Range },
  /** Probability that an attack plays mirrored left to right. */
  attackMirror: 0.5,
  embers: { enabled: true, rate: 20, max: 36 },
  hitFx: {
    enabled: true,
    shakeMs: 360,
    flashMs: 240,
    hitStopMs: 55,
    critStopMs: 120,
    slowMs: 1000,
    slowScale: 0.22,
    slowZoom: 0.16,
    emberMs: 1500,
  },
  /** From the end of the death animation to the victory message. The enemy crumbles within this time. */
  deathPauseMs: 2000,
  pool: {
    hp: [16, 30] as Range,
    hpScale: 1.5,
    modelDir: 'models/enemies/',
    clips,
    stageHeight: 2.2,
    height: 1.8,
    heights,
    clipsBy: {} as Partial<Record<EnemyId, Partial<ClipNames>>>,
  },
  /** The battle: one of four keys lights up at a time and must be hit while it is lit. */
  reaction: {
    interval: 1400,
    window: 1000,
    countdown: 3,
    hit: [2, 3] as Range,
    miss: [1, 3] as Range,
    speedUp: 40,
    minInterval: 700,
    crit: { frac: 0.35, minMs: 240, mult: 1.8 },
    keys,
  },
  chase: {
    seconds: 120,
    countdown: 3,
    reloadMs: 800,
    hp: [34, 44] as Range,
    hit: [3, 4] as Range,
    crit: { center: 0.3, mult: 1.8 },
    orbit: { speed: 2.3, pulse: 1.15, minR: 0.05, maxR: 1.25 },
    distance: { near: 3.2, far: 6.0, period: 11 },
    weave: { amp: 0.35, period: 4.6 },
    escapeMs: 1600,
    runSpeed: 5.4,
    cameraHeight: 1.55,
  },
  target: {
    seconds: 120,
    countdown: 3,
    reloadMs: 800,
    arrows: 10,
    orbit: { speed: 1.4, pulse: 0.9, inner: [0, 0.45] as Range, outer: [0.85, 1.15] as Range },
    /** Radii as shares of the double ring's outer edge. */
    rings: { bull: 0.07, outer: 0.16, tripleIn: 0.54, tripleOut: 0.64, doubleIn: 0.9 },
    fill: 0.86,
  },
  dice: { wins: 2, opponent: { rerollMax: 1 }, forcedRolls: null as number[] | null },
  makao: { hand: 5, makaoPenalty: 2, mistake: 0.15, forget: 0.15, forcedCards: null as string[] | null },
  defs: {} as Record<string, EnemyDefinition>,
  byType: {} as Partial<Record<PlaceType | '*', string[]>>,
};
