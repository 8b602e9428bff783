import type { GeoPoint } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import type { WalkCheckpoint, WalkPoint } from '../../map/walks/types';
import type { MissionKind } from './kinds';

export interface MissionBoard extends GeoPoint {
  key: string;
  name: string;
  cat: string;
}

export interface ActiveMission {
  /** The offer's id. */
  id: string;
  kind: MissionKind;
  /** How many wins, finds or the like complete the mission. */
  n: number;
  /** The type of place where a `type` mission is won. */
  type: string | null;
  have: number;
  coins: number;
  xp: number;
  /** Who is chased. */
  model?: string;
  /** The score to reach at the target. */
  points?: number;
  /** The board where the mission was taken. */
  board: MissionBoard;
  at: number;
}

export interface TourState {
  id: string;
  /** The length that the player asked for, in metres. The coins at the finish depend on it. */
  len: number;
  /** The route's real length, in metres. */
  dist: number;
  at: number;
  start: WalkPoint;
  path: LonLat[];
  /** The checkpoints. The last one is the finish. */
  cps: WalkCheckpoint[];
  started: boolean;
  startAt: number;
  /** The index of the next checkpoint. */
  next: number;
  got: number;
  missed: number;
  /** Checkpoints reached too fast. */
  fast: number;
  /** Coins paid so far. */
  coins: number;
  /**
   * `cpAt`: metres along the route to the checkpoint reached last, or 0 at the start; `cpTime`: when it was reached.
   */
  cpAt: number;
  cpTime: number;
  /** Whether this tour pays coins; null until its first checkpoint. */
  paid: boolean | null;
}

/** The player's mission and tour, and what the player has used up today. Times are in milliseconds since 1970. */
export interface MissionsState {
  /** Of two devices' states the one with the larger revision is kept. */
  rev: number;
  active: ActiveMission | null;
  /** The local date that the day's counters and lists belong to. */
  day: string;
  /** How many missions were completed on this day. */
  done: number;
  /** Offers dropped and completed on this day. */
  dropped: string[];
  finished: string[];
  /** When a mission may be taken again after a drop. */
  cooldownUntil: number;
  /** When failed offers come back, by id. */
  chaseBack: Record<string, number>;
  tour: TourState | null;
  /** Tours that paid coins on this day. */
  tourPaid: number;
  tourCooldownUntil: number;
  tourRestUntil: number;
}

export const URES: Readonly<MissionsState> = {
  rev: 0,
  active: null,
  day: '',
  done: 0,
  dropped: [],
  finished: [],
  cooldownUntil: 0,
  chaseBack: {},
  tour: null,
  tourPaid: 0,
  tourCooldownUntil: 0,
  tourRestUntil: 0,
};

export type AcceptResult<Reason extends string> = { ok: true } | { ok: false; reason: Reason };

export const refused = <Reason extends string>(reason: Reason) => ({ ok: false, reason }) as const;

export const MINUTE_MS = 60_000;

export const minutesLeft = (until: number, now: number): number => Math.max(0, Math.ceil((until - now) / MINUTE_MS));
