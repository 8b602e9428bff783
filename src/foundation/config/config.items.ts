import type { PlaceType } from './config.placetypes';

/** What each habitat yields to a searching player. */
// prettier-ignore
export const FORAGE_ITEMS = {
  forest: [
    'erdeiGomba', 'vadvirag', 'gyogynoveny', 'makk', 'fenyotoboz', 'ritkaLevel', 'borostyan', 'mez', 'toll',
    'szarvasagancs',
  ],
  wetland: [
    'mocsariGomba', 'bekalencse', 'nadszal', 'mocsariGyogynoveny', 'pioca', 'bekatojas', 'kulonlegesGyoker',
    'mergezoVirag', 'alga',
  ],
  lake: ['halpikkely', 'kagylo', 'folyamiKavics', 'uszadekfa', 'hinar', 'vizinoveny', 'ritkaKagylo', 'gyongy'],
  farmland: ['buza', 'arpa', 'kukorica', 'napraforgomag', 'gyogynoveny', 'len', 'gabonamag', 'ritkaMag', 'szena'],
  cave: [
    'asvany', 'kristaly', 'ercko', 'deneverszarny', 'barlangiGomba', 'osiCsont', 'borostyanko', 'dragako', 'osiEreklye',
  ],
  park: ['virag', 'gyogynoveny', 'makk', 'gesztenye', 'toll', 'gomba', 'mez', 'ritkaVirag', 'lohere'],
} as const satisfies Partial<Record<PlaceType, readonly string[]>>;

/** Items that no habitat yields, by the activity that yields them. */
export const ACTIVITY_ITEMS = {
  fishing: ['keszeg', 'ponty', 'sullo', 'csuka', 'aranyhal', 'compo', 'karasz', 'harcsa', 'lapiPoc'],
  woodcut: ['tuzifa', 'gyanta', 'tolgyronk', 'madarfeszek'],
} as const;

/** All items that a bag can hold. If a new one is incomplete, the compiler or a test says what is missing. */
export const ITEMS: readonly ItemId[] = [
  ...new Set([FORAGE_ITEMS, ACTIVITY_ITEMS].flatMap((groups) => Object.values(groups).flat())),
];

export type Habitat = keyof typeof FORAGE_ITEMS;
export type ForageItem = (typeof FORAGE_ITEMS)[Habitat][number];
export type ActivityItem = (typeof ACTIVITY_ITEMS)[keyof typeof ACTIVITY_ITEMS][number];
export type FishItem = (typeof ACTIVITY_ITEMS.fishing)[number];
export type ItemId = ForageItem | ActivityItem;
