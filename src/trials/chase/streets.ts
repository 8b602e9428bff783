import type { Range } from '../../foundation/config/types';

/** The kind of things that stand along one side of a street. */
export type SideKind = 'houses' | 'shops' | 'walls' | 'quay';

export type LampKind = 'posts' | 'lanterns' | 'lampions' | 'quayside';

export interface StreetPlan {
  /** Metres from the middle to each side. */
  half: number;
  /** The sides, as seen in the chase. */
  left: SideKind;
  right: SideKind;
  lamps: LampKind;
  /** Metres from the middle to the lamps, where they don't stand at the side. */
  lampX?: number;
  /** Metres up to the roofs. */
  eaves: Range;
  road: string;
  plaster: readonly string[];
}

/** The street of each scenery in `CATEGORIES.chase`, in the same order. Colours are those of daylight. */
export const STREETS: readonly StreetPlan[] = [
  {
    half: 4.6,
    left: 'houses',
    right: 'houses',
    lamps: 'posts',
    eaves: [5.2, 7.4],
    road: '#9a8f7d',
    plaster: ['#d8bd8c', '#c9a07a', '#cbb9a0', '#b98f72', '#a9a98c'],
  },
  {
    half: 2.4,
    left: 'walls',
    right: 'walls',
    lamps: 'lanterns',
    eaves: [7.6, 9.6],
    road: '#827d74',
    plaster: ['#a79880', '#97907f', '#a58a70'],
  },
  {
    half: 10,
    left: 'houses',
    right: 'houses',
    lamps: 'posts',
    lampX: 5.2,
    eaves: [6.8, 8.8],
    road: '#a8997f',
    plaster: ['#dcc79b', '#d0a884', '#bdb7a0', '#c9b07a', '#b9897a'],
  },
  {
    half: 4.2,
    left: 'shops',
    right: 'shops',
    lamps: 'lampions',
    eaves: [5.4, 7.2],
    road: '#94826c',
    plaster: ['#cfa878', '#d9c294', '#b98a6a', '#a99a7c'],
  },
  {
    half: 4.4,
    left: 'houses',
    right: 'quay',
    lamps: 'quayside',
    eaves: [5.6, 7.8],
    road: '#8f8c85',
    plaster: ['#c9bba0', '#a9b0a8', '#cda988', '#b5a58c'],
  },
];
