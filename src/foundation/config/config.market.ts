import type english from '../../../public/i18n/en.json';
import type { ActivityItem, ItemId } from './config.items';
import type { Range } from './types';

type MarketText = Extract<keyof typeof english, `market.${string}`>;

export interface MarketItem {
  id: 'elixir' | 'food' | 'guard' | 'eagle';
  key: MarketText;
  desc: MarketText;
  /** Shown instead of the market's general sentence when the player can't take more of the item. */
  full?: MarketText;
  icon: 'flask' | 'plate' | 'helm' | 'eagle';
  unit: MarketText;
  /** Coins for one unit. */
  price: number;
  grants: { what: 'elixir' | 'health' | 'guards' | 'eagle'; amount: number };
  /** Adds a second number to choose: the units bought are the count times the days. */
  days?: { max: number };
  max?: number;
}

const items: MarketItem[] = [
  {
    id: 'elixir',
    key: 'market.elixir',
    desc: 'market.elixir.desc',
    icon: 'flask',
    unit: 'market.unit.liter',
    price: 2,
    grants: { what: 'elixir', amount: 1 },
  },
  {
    id: 'food',
    key: 'market.food',
    desc: 'market.food.desc',
    full: 'market.food.full',
    icon: 'plate',
    unit: 'market.unit.portion',
    price: 2,
    grants: { what: 'health', amount: 3 },
    max: 30,
  },
  {
    id: 'guard',
    key: 'market.guard',
    desc: 'market.guard.desc',
    icon: 'helm',
    unit: 'market.unit.guardDay',
    price: 3,
    grants: { what: 'guards', amount: 1 },
    days: { max: 30 },
    max: 10,
  },
  {
    id: 'eagle',
    key: 'market.eagle',
    desc: 'market.eagle.desc',
    icon: 'eagle',
    unit: 'market.unit.hour',
    price: 3,
    grants: { what: 'eagle', amount: 1 },
    max: 24,
  },
];

/** Coins paid for items with a price range of their own. All others sell between `min` and `max`. */
const bands: Record<ActivityItem, Range> & Partial<Record<ItemId, Range>> = {
  keszeg: [1, 3],
  ponty: [2, 5],
  sullo: [4, 7],
  csuka: [6, 10],
  aranyhal: [15, 25],
  compo: [1, 3],
  karasz: [1, 3],
  harcsa: [6, 12],
  lapiPoc: [8, 14],
  tuzifa: [1, 2],
  gyanta: [3, 5],
  tolgyronk: [5, 8],
  madarfeszek: [8, 12],
};

export const MARKET = {
  enabled: true,
  cover: 'icons/market/stall.webp',
  items,
  sell: { enabled: true, min: 1, max: 3, hours: 24, bands },
};
