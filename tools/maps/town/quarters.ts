/*
 * Sets how finely each kind of quarter is divided, what its streets are and what fills its blocks.
 * The plan names quarters by the keys of `QUARTERS`, and `build` looks them up for each place.
 * Most fills pass through `residential`, which now and then swaps the houses of a large block for
 * an amenity.
 */
import type { Block, Land, Quarter } from '../ground/land';
import { ranks, rows, villas, longhouses } from './houses';
import { campus, park, playingField } from './landmarks';

type Fill = Quarter['fill'];

/** What a large block may hold instead of houses, and for which share of such blocks. */
const AMENITIES: [share: number, fill: Fill][] = [
  [0.03, playingField],
  [0.025, park()],
  [0.03, campus({ amenity: 'school' }, { building: 'school', 'building:levels': 2 }, 32)],
  [0.025, campus({ landuse: 'retail' }, { building: 'retail', height: 6 }, 34)],
];
const ROOM_FOR_AMENITIES = 7000;

const residential =
  (build: Fill): Fill =>
  (block, land) => {
    let draw = block.area > ROOM_FOR_AMENITIES ? land.random() : 1;
    // The shares are taken off the draw until it falls below zero. A draw of 0.04 passes the
    // playing field, leaving 0.01, and stops at the park. Small blocks start at 1, which the
    // shares, 0.11 in all, can't use up.
    const amenity = AMENITIES.find(([share]) => (draw -= share) < 0);
    // Amenities lay their own ground.
    if (!amenity) land.area(block.outline, { landuse: 'residential' });
    (amenity?.[1] ?? build)(block, land);
  };

const flats = (block: Block, land: Land): void => {
  // Gives four to seven levels, drawn anew at each call.
  const tags = () => ({ building: 'apartments', 'building:levels': 4 + Math.floor(land.random() * 4) });
  ranks(block, land, { width: 46, depth: 12, apart: 34, tags });
};

/** The ways in which towns and villages are built. */
export const QUARTERS = {
  old: {
    grain: { depth: 46, length: 75, freedom: 1 },
    street: () => 'pedestrian',
    fill: (block, land) => {
      land.area(block.outline, { landuse: 'residential' });
      rows(block, land, 3);
    },
  },
  core: {
    grain: { depth: 78, length: 125, freedom: 0.9 },
    street: () => 'livingStreet',
    fill: residential((block, land) => rows(block, land, 2)),
  },
  inner: {
    grain: { depth: 100, length: 170, freedom: 0.7 },
    street: () => 'residential',
    fill: residential((block, land) => rows(block, land, 1.6)),
  },
  gardens: {
    grain: { depth: 105, length: 220, freedom: 0.7 },
    street: () => 'residential',
    fill: residential((block, land) => villas(block, land, 26)),
  },
  estate: {
    grain: { depth: 150, length: 230, freedom: 0.3 },
    street: () => 'residential',
    fill: residential(flats),
  },
  works: {
    grain: { depth: 190, length: 260, freedom: 0.3 },
    street: () => 'unclassified',
    fill: campus({ landuse: 'industrial' }, { building: 'industrial', height: 9 }, 58),
  },
  village: {
    grain: { depth: 150, length: 280, freedom: 0.6 },
    street: () => 'residential',
    fill: residential(longhouses),
  },
} as const satisfies Record<string, Quarter>;
