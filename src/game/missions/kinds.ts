/** The difficulty of the boards' missions: the index into every list that has one value for each difficulty. */
export type Tier = 0 | 1 | 2;

/** What lies within reach of a board, and what the player brings along. */
export interface BoardSurroundings {
  /** The types of the map places. */
  tipusok: readonly string[];
  /** The types of map places at which the player has never won. */
  ujfajta: readonly string[];
  /** Map places that nobody owns. */
  szabad: number;
  /** Map places of other players. */
  idegen: number;
  /** Forage points. */
  gyujto: number;
  /** Treasure chests. */
  lada: number;
  /** Items in the player's bag. */
  zsak: number;
  /** Places that the player owns anywhere. */
  birtok: number;
}

interface MissionRow {
  /** How many wins, finds or the like complete the mission, by difficulty. */
  n: Readonly<Record<Tier, number>>;
  /** The value of a mission that asks for `n`, before rank and the coin range change it. */
  base: (n: number) => number;
  xp: (n: number) => number;
  /** Whether the mission suits a board; absent if it suits every board. */
  need?: (around: BoardSurroundings, n: number) => boolean;
}

const ROWS = {
  win: { n: [2, 3, 4], base: (n) => 3 + 2 * n, xp: (n) => 15 * n },
  battle: { n: [1, 2, 3], base: (n) => 4 + 3 * n, xp: (n) => 25 * n },
  quizPerfect: { n: [1, 1, 2], base: (n) => 6 + 3 * n, xp: (n) => 30 * n },
  riddle: { n: [1, 2, 2], base: (n) => 4 + 3 * n, xp: (n) => 25 * n },
  type: { n: [1, 1, 1], base: () => 9, xp: () => 30, need: ({ tipusok }) => tipusok.length > 0 },
  claim: { n: [1, 1, 2], base: (n) => 8 + 4 * n, xp: (n) => 45 * n, need: ({ szabad }) => szabad > 0 },
  siege: { n: [1, 1, 1], base: () => 12, xp: () => 40, need: ({ idegen }) => idegen > 0 },
  forage: { n: [2, 3, 4], base: (n) => 3 + 2 * n, xp: (n) => 8 * n, need: ({ gyujto }) => gyujto > 0 },
  treasure: { n: [1, 1, 1], base: () => 6, xp: () => 20, need: ({ lada }) => lada > 0 },
  sell: { n: [3, 4, 5], base: () => 6, xp: () => 15, need: ({ zsak }, n) => zsak >= n },
  guard: { n: [1, 1, 1], base: () => 7, xp: () => 20, need: ({ birtok }) => birtok > 0 },
  newType: { n: [1, 1, 1], base: () => 10, xp: () => 40, need: ({ ujfajta }) => ujfajta.length > 0 },
  chase: { n: [1, 1, 1], base: () => 7, xp: () => 25 },
  target: { n: [1, 1, 1], base: () => 8, xp: () => 30 },
  dice: { n: [1, 1, 1], base: () => 7, xp: () => 25 },
  makao: { n: [1, 1, 1], base: () => 7, xp: () => 25 },
  tour: { n: [1, 1, 1], base: () => 8, xp: () => 30 },
} satisfies Record<string, MissionRow>;

export type MissionKind = keyof typeof ROWS;

export const FAJTAK: Readonly<Record<MissionKind, MissionRow>> = ROWS;

/** The order from which each board shuffles its missions: changing it would change every board. */
export const KINDS = Object.keys(ROWS) as MissionKind[];

export const isKind = (value: unknown): value is MissionKind => (KINDS as unknown[]).includes(value);

/** The missions that are games, played on the board's own card. */
const GAME_KINDS = ['chase', 'target', 'dice', 'makao'] as const satisfies MissionKind[];

export type GameKind = (typeof GAME_KINDS)[number];

export const isGame = (kind: string): kind is GameKind => (GAME_KINDS as string[]).includes(kind);

/** The missions that every board offers, listed above the randomly drawn ones. */
export const FIXED_KINDS = [...GAME_KINDS, 'tour'] as const satisfies MissionKind[];

export type FixedKind = (typeof FIXED_KINDS)[number];

export const isFixed = (kind: MissionKind): kind is FixedKind => (FIXED_KINDS as MissionKind[]).includes(kind);
