/** What decides whether a boot is looked for, at one position of the player. Distances in metres. */
export interface BootSituation {
  /** The player has taken a tour. */
  taken: boolean;
  /** The player rests after a tour, or has no use for a boot. */
  unwanted: boolean;
  /** The planner is at work. */
  busy: boolean;
  cardOpen: boolean;
  walking: boolean;
  /** The boot that stands there now. */
  boot?: {
    /** Its distance from the player now, and when it was planned. */
    away: number;
    wasAway: number;
    /** How far the player has moved since. */
    moved: number;
    ofToday: boolean;
    /** A place that can be won has turned up beside the boot. */
    crowded: boolean;
  };
  /** Milliseconds since the last plan was asked for. */
  sinceAsked: number;
}

export interface BootRules {
  /** The boot stays while the player is this near it. */
  keepMeters: number;
  /** A player who has moved less than this gets no other boot. */
  recalcMeters: number;
}

export type BootStep = 'drop' | 'keep' | 'plan';

/** A player this many metres further from the boot than at first has left it behind; less may be a detour. */
const AWAY_M = 15;
const RETRY_MS = 10_000;

type Row = [BootStep, (now: BootSituation, rules: BootRules) => boolean | undefined];

/** The first row whose condition holds decides. No boot comes or jumps while the player walks, or looks at its card. */
const ORDER: Row[] = [
  ['drop', ({ taken, unwanted }) => taken || unwanted],
  ['keep', ({ busy }) => busy],
  ['keep', ({ cardOpen }) => cardOpen],
  [
    'drop',
    ({ walking, boot }, { keepMeters }) => walking && boot && boot.away > Math.max(keepMeters, boot.wasAway + AWAY_M),
  ],
  ['keep', ({ walking }) => walking],
  ['plan', ({ boot }) => boot && (boot.crowded || !boot.ofToday)],
  ['keep', ({ boot }, rules) => boot && (boot.away <= rules.keepMeters || boot.moved < rules.recalcMeters)],
  ['keep', ({ boot, sinceAsked }) => !boot && sinceAsked < RETRY_MS],
  ['plan', () => true],
];

export const nextStep = (now: BootSituation, rules: BootRules): BootStep =>
  ORDER.find(([, holds]) => holds(now, rules))?.[0] ?? 'keep';
