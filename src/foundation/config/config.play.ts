import type { EnemyId } from './config.enemypool';
import { FORAGE_ITEMS, type ForageItem } from './config.items';
import { PLACE_TYPES, type PlaceType } from './config.placetypes';

export const COINS = { show: true, start: 10 };

/** `max` is the tank size of the lowest rank. Each rank has its own. */
export const ELIXIR = { show: true, max: 50, perKm: 3, warn: 0.5, low: 0.2 };

export const PROFILE = {
  name: 'Wayfarer',
  nameMin: 3,
  nameMax: 20,
  passMin: 8,
  passMax: 200,
  emailMax: 190,
  avatars: {
    dir: 'icons/avatars/',
    ext: '.webp',
    /** Rows of five in the picker, so that each row keeps a theme. */
    // prettier-ignore
    ids: [
      'farkas', 'bagoly', 'hollo', 'medve', 'roka',
      'szarvas', 'vadkan', 'solyom', 'macska', 'kigyo',
      'koponya', 'patko', 'magus', 'runa', 'hold',
      'lang', 'kristaly', 'bajital', 'kodex', 'kard',
      'pajzs', 'korona', 'eletfa', 'szem', 'gomba',
      'ustokos', 'ij', 'szekerce',
    ],
  },
  rows: ['rank', 'level', 'xp', 'quests', 'places', 'owned'] as const,
};

const surfaceTypes: PlaceType[] = ['forest', 'lake', 'wetland', 'park', 'farmland'];
const minGroup: Partial<Record<PlaceType, number>> = { lake: 3, forest: 3 };

/** Places on the map. Their types are recognised by map categories alone, which are the same in every country. */
export const POI = {
  enabled: true,
  minZoom: 16,
  nearMeters: 50,
  detailZoom: 17,
  size: 34,
  maxOnScreen: 60,
  extraOnScreen: 12,
  minDistanceM: 0,
  fallbackIcon: 'default.png',
  cluster: { enabled: true, cellM: 150, max: 40 },
  spotMs: 1000,
  /** Large areas get places at the points of a grid. Sizes that are null are derived from `nearMeters`. */
  surface: {
    enabled: true,
    types: surfaceTypes,
    stepMeters: null as number | null,
    maxPerFeature: 20,
    minGroup,
    groupMeters: null as number | null,
  },
  custom: { enabled: true, kind: 'info' },
  coverDir: 'icons/poi/covers/',
  coverExt: '.webp',
  fallbackCover: 'default.webp',
  story: { typewriter: true, msPerChar: 38, fadeMs: 700, delayMs: 400, stopMs: 240, commaMs: 100 },
  types: PLACE_TYPES,
};

const rare: ForageItem[] = [
  'ritkaLevel',
  'borostyan',
  'szarvasagancs',
  'kulonlegesGyoker',
  'ritkaKagylo',
  'gyongy',
  'ritkaMag',
  'kristaly',
  'dragako',
  'osiEreklye',
  'osiCsont',
  'borostyanko',
  'ritkaVirag',
  'lohere',
];

export const FORAGE = {
  enabled: true,
  perCluster: 3,
  /** The size of a cell in steps of the surface grid. `radiusMeters`, if set, is used instead. */
  cellSteps: 3,
  radiusMeters: null as number | null,
  maxPerCell: 4,
  hours: 24,
  items: FORAGE_ITEMS,
  rare,
  rareWeight: 0.25,
  search: { requireNear: true, maxSeconds: 300, minItems: 2, maxItems: 3, firstSeconds: 6 },
};

export const TREASURE = {
  enabled: true,
  minCoins: 10,
  maxCoins: 100,
  sites: ['poi/monument', 'poi/memorial', 'poi/artwork'],
  sitesZoom: 17,
  clearMeters: 20,
  chance: 0.06,
  spacingMeters: 800,
  hours: 24,
  showMeters: 2000,
};

export const WELL = {
  enabled: true,
  cats: ['poi/drinking-water', 'poi/fountain'],
  /** The fraction of the tank that one visit to a well fills. */
  share: 0.1,
  sitesZoom: 17,
  cellMeters: 200,
  clearMeters: 20,
  maxOnScreen: 6,
};

const blessingTypes: PlaceType[] = ['church'];

export const SUNDAY_BLESSING = {
  enabled: true,
  coins: 30,
  types: blessingTypes,
  weekday: 0,
  fromHour: 8,
  toHour: 12,
  /** For testing only: replaces the clock, and the server honours it only in its test mode. */
  now: null as number | string | null,
};

const chaseModels: EnemyId[] = ['bandit', 'banditLeader', 'pickpocket'];

export const MISSIONS = {
  enabled: true,
  /** The categories where notice boards may stand, in order of priority. */
  cats: ['poi/post-office', 'poi/pub', 'poi/bar', 'poi/cafe', 'poi/restaurant', 'poi/fast-food'],
  townhall: true,
  townhallOffsetMeters: 32,
  sitesZoom: 17,
  cellMeters: 350,
  clearMeters: 20,
  maxOnScreen: 8,
  offers: 3,
  nearbyMeters: 2000,
  /** How many missions pay coins on one day; 0: all of them. */
  dailyRewarded: 0,
  dropCooldownMin: 10,
  coins: { min: 10, max: 20 },
  chase: { enabled: true, models: chaseModels, retryMin: 60 },
  /** The score to reach, by difficulty tier. */
  target: { enabled: true, points: [120, 140, 160], retryMin: 60 },
  dice: { enabled: true, retryMin: 60 },
  makao: { enabled: true, retryMin: 60 },
  tour: {
    enabled: true,
    lengths: [200, 500, 1000, 2000, 5000],
    radiusMeters: 15,
    recalcMeters: 30,
    keepMeters: 80,
    startMaxMeters: 300,
    startMinMeters: 0,
    coinsPerCheckpoint: 2,
    /** Coins at the goal by tour length. */
    bonus: { 200: 6, 500: 10, 1000: 15, 2000: 20, 5000: 40 } as Record<number, number>,
    xpPerKm: 50,
    dailyRewarded: 3,
    maxSpeed: 6,
    lookAhead: 2,
    dropCooldownMin: 10,
    walkKmh: 4.5,
    restMin: 10,
    moveMeters: 25,
    stillSeconds: 15,
    board: true,
    minZoom: 16,
    snapMinMeters: 12,
    snapMaxMeters: 25,
    clearMeters: 35,
  },
};

/**
 * Owned places that a new map no longer holds are released with this compensation. `details`: the detail
 * zooms at which a place is looked for on the new map, in this order; one hit is enough.
 */
export const VANISHED = { enabled: true, coins: 100, details: [17, 16, 18, 19, 15] };

export const FREE_COMPASS = { enabled: true, maxMeters: 1500, refreshMs: 1000, gapPx: 6 };

export const EAGLE = { count: 10 };
