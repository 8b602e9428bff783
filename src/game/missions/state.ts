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
  /** How many to reach. */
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
  /** Where it was taken. */
  board: MissionBoard;
  at: number;
}

export interface TourState {
  id: string;
  /** The length asked for, in metres; the finish pays by it. */
  len: number;
  /** The route's real length, in metres. */
  dist: number;
  at: number;
  start: WalkPoint;
  path: LonLat[];
  /** The last one is the finish. */
  cps: WalkCheckpoint[];
  started: boolean;
  startAt: number;
  /** The index of the next checkpoint. */
  next: number;
  got: number;
  missed: number;
  /** Checkpoints reached too fast. */
  fast: number;
  /** Paid so far. */
  coins: number;
  /** Metres along the route and time of the checkpoint reached last, or of the start. */
  cpAt: number;
  cpTime: number;
  /** Whether this tour pays coins; null until its first checkpoint. */
  paid: boolean | null;
}

/** What the player has taken on, with what the day has used up. Times are in milliseconds since 1970. */
export interface MissionsState {
  /** Of two devices' states the one with the larger revision is kept. */
  rev: number;
  active: ActiveMission | null;
  /** The local date that the day's counters and lists belong to. */
  day: string;
  done: number;
  /** Offers dropped and completed on this day. */
  dropped: string[];
  finished: string[];
  /** No mission may be taken before. */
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
