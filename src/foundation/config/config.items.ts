/** What each habitat yields to a searching player. The game server knows the same items. */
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
} as const;

export const FISH_ITEMS = [
  'keszeg',
  'ponty',
  'sullo',
  'csuka',
  'aranyhal',
  'compo',
  'karasz',
  'harcsa',
  'lapiPoc',
] as const;

export const WOOD_ITEMS = ['tuzifa', 'gyanta', 'tolgyronk', 'madarfeszek'] as const;

export type Habitat = keyof typeof FORAGE_ITEMS;
export type ForageItem = (typeof FORAGE_ITEMS)[Habitat][number];
export type FishItem = (typeof FISH_ITEMS)[number];
export type WoodItem = (typeof WOOD_ITEMS)[number];
export type ItemId = ForageItem | FishItem | WoodItem;
