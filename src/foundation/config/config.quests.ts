import type { QuizCategory } from './config.enemypool';
import type { PlaceType } from './config.placetypes';

// prettier-ignore
const symbols = [
  'kard', 'korona', 'hold', 'kristaly', 'pajzs', 'nap', 'kulcs', 'serleg', 'tekercs', 'sisak', 'faklya', 'gyuru',
  'bajital', 'konyv', 'harang', 'toll', 'balta', 'homokora', 'ij', 'sarkanytojas',
] as const;

export type RiddleSymbol = (typeof symbols)[number];

/** The trials that win places, in the order in which the game lists what a place costs. `sign`: the trial's picture. */
const defs = {
  quiz: { kind: 'quiz', key: 'quest.quiz', sign: 'konyv' },
  siege: { kind: 'battle', key: 'quest.siege', sign: 'kard' },
  riddle: { kind: 'riddle', key: 'quest.riddle', sign: 'kulcs' },
} as const satisfies Record<string, { kind: string; key: `quest.${string}`; sign: RiddleSymbol }>;

export type TrialId = keyof typeof defs;
export type TrialDefinition = (typeof defs)[TrialId];
/** The kind of win for which a trial counts. */
export type TrialKind = TrialDefinition['kind'];

/** The list under "*" applies to every place type; a type's own list is added after it. */
const byType: Partial<Record<PlaceType, TrialId[]>> & { '*': TrialId[] } = { '*': ['quiz', 'siege', 'riddle'] };

/** A type that is missing here belongs to `culture`. */
const categoryByType: Partial<Record<PlaceType, QuizCategory>> = {
  church: 'faith',
  chapel: 'faith',
  monastery: 'faith',
  cemetery: 'faith',
  forest: 'nature',
  farmland: 'nature',
  park: 'nature',
  peak: 'nature',
  cave: 'nature',
  wetland: 'nature',
  spring: 'nature',
  lake: 'nature',
  castle: 'history',
  ruins: 'history',
  monument: 'history',
  museum: 'history',
  attraction: 'history',
  viewpoint: 'history',
  tower: 'history',
  windmill: 'history',
  lighthouse: 'history',
  school: 'culture',
  kindergarten: 'culture',
  university: 'culture',
  library: 'culture',
  theatre: 'culture',
  townhall: 'culture',
  postOffice: 'culture',
  hospital: 'health',
  pharmacy: 'health',
  police: 'civic',
  fireStation: 'civic',
  bank: 'civic',
  shop: 'civic',
  fuel: 'civic',
  station: 'civic',
  busStop: 'civic',
  airport: 'civic',
  parking: 'civic',
  restaurant: 'civic',
  cafe: 'civic',
  pub: 'civic',
  hotel: 'civic',
  playground: 'civic',
  sports: 'civic',
  bench: 'civic',
  toilets: 'civic',
  recycling: 'civic',
  drinkingWater: 'civic',
};

export const QUESTS = {
  enabled: true,
  quiz: { count: 3, perHour: 2, seconds: 60, reward: 4, rewardMin: 3 },
  riddle: {
    perHour: 2,
    seconds: 120,
    reward: 6,
    /** The number of symbols in a riddle, from each `level` of the player on. */
    levels: [
      { level: 1, n: 3 },
      { level: 10, n: 4 },
    ],
    min: 1,
    max: 9,
    mulMax: 12,
    productMax: 1200,
    symbols,
    /** `hidden`: how many symbols stay symbols in the question (0: all); `share`: the fraction of the reward earned. */
    difficulties: [
      { id: 'easy', hidden: 1, share: 1 / 3 },
      { id: 'medium', hidden: 2, share: 2 / 3 },
      { id: 'hard', hidden: 0, share: 1 },
    ] as const,
  },
  byType,
  categoryByType,
  defs,
};
