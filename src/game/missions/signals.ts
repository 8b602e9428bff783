import type { TrialKind } from '../../foundation/config/config.quests';
import type { GameKind, MissionKind } from './kinds';
import type { ActiveMission } from './state';

/** What happened in the game: a trial was won, a find made, items sold, a game of a board or a tour finished. */
export type MissionEvent =
  'won' | 'forage' | 'treasure' | 'sell' | 'guard' | 'chase' | 'target' | 'dice' | 'makao' | 'tour';

/** A game of a board was lost. */
export type MissionFailure = `${GameKind}Fail`;

export interface SignalDetail {
  /** Finds made or items sold. */
  n?: number;
  /** The kind of trial won. */
  kind?: TrialKind;
  placeType?: string;
  /** The win made the place the player's. */
  claimed?: boolean;
  /** Who held the place before. */
  owner?: string | null;
  /** The owner was the player. */
  mine?: boolean;
  /** The first win at a place of this type. */
  firstOfType?: boolean;
}

type Step = (detail: SignalDetail, mission: ActiveMission) => number | boolean;

const once: Step = () => 1;

declare module '../../foundation/events' {
  interface AppEvents {
    /** Something happened that may advance the player's mission, or end it. */
    'kestrine:misszio': SignalDetail & { esemeny: MissionEvent | MissionFailure };
  }
}

/** Which event advances a mission, and by how much. */
const STEPS: Record<MissionKind, [MissionEvent, Step]> = {
  win: ['won', once],
  battle: ['won', ({ kind }) => kind === 'battle'],
  quizPerfect: ['won', ({ kind }) => kind === 'quiz'],
  riddle: ['won', ({ kind }) => kind === 'riddle'],
  type: ['won', ({ placeType }, { type }) => placeType === type],
  claim: ['won', ({ claimed }) => claimed === true],
  siege: ['won', ({ owner, mine }) => Boolean(owner) && !mine],
  newType: ['won', ({ firstOfType }) => firstOfType === true],
  forage: ['forage', ({ n = 1 }) => Math.max(1, Math.round(n))],
  treasure: ['treasure', once],
  sell: ['sell', ({ n = 0 }) => Math.max(0, Math.round(n))],
  guard: ['guard', once],
  chase: ['chase', once],
  target: ['target', once],
  dice: ['dice', once],
  makao: ['makao', once],
  tour: ['tour', once],
};

export function stepOf(mission: ActiveMission, event: MissionEvent, detail: SignalDetail): number {
  const [awaited, step] = STEPS[mission.kind];
  return event === awaited ? Number(step(detail, mission)) : 0;
}
