import { expect, test } from 'vitest';
import { oldal, orajarasi, seaPolygons, vagd, vizbenPont, type SeaPolygon } from './coast';
import { mendCoast } from './coastmend';
import { bennVan } from './coastside';
import type { GeoBBox, LonLat } from './types';

const R: GeoBBox = { minLon: 10, minLat: 40, maxLon: 12, maxLat: 42 };
const NORTH: LonLat = [11.3, 41.8];
const SOUTH: LonLat = [11.3, 40.2];
const MIDDLE: LonLat = [11.01, 41.02];
const EASTWARD: LonLat[] = [
  [9, 41],
  [13, 41],
];

/** A square around the middle, counter-clockwise: land inside. */
function island(half = 0.2): LonLat[] {
  return [
    [11 - half, 41 - half],
    [11 + half, 41 - half],
    [11 + half, 41 + half],
    [11 - half, 41 + half],
    [11 - half, 41 - half],
  ];
}
const lagoon = island().toReversed();

function isWater(sea: SeaPolygon[], p: LonLat): boolean {
  return sea.some(([outer = [], ...holes]) => bennVan(p, outer) && !holes.some((hole) => bennVan(p, hole)));
}

test.each<[string, LonLat[][], boolean, { north: boolean; middle: boolean; south: boolean }]>([
  ['no coast, flagged as water', [], true, { north: true, middle: true, south: true }],
  ['no coast, flagged as land', [], false, { north: false, middle: false, south: false }],
  ['a coast running east', [EASTWARD], false, { north: false, middle: false, south: true }],
  ['the same coast running west', [EASTWARD.toReversed()], false, { north: true, middle: true, south: false }],
  ['an island alone', [island()], false, { north: true, middle: false, south: true }],
  ['a lagoon alone', [lagoon], true, { north: false, middle: true, south: false }],
  ['a lagoon with an island', [island(0.1), lagoon], false, { north: false, middle: false, south: false }],
  ['an island around the rectangle', [island(3)], true, { north: false, middle: false, south: false }],
  [
    'an island off a coast that lies north',
    [
      [
        [9, 41.6],
        [13, 41.6],
      ],
      island(),
    ],
    false,
    { north: false, middle: false, south: true },
  ],
  [
    'a coast that breaks off, beside a whole one',
    [
      [
        [9, 40.5],
        [11, 40.5],
      ],
      EASTWARD,
    ],
    false,
    { north: false, middle: false, south: true },
  ],
  [
    'a strait between two coasts',
    [
      [
        [9, 41.5],
        [13, 41.5],
      ],
      [
        [13, 40.5],
        [9, 40.5],
      ],
    ],
    false,
    { north: false, middle: true, south: false },
  ],
  [
    'a coast that starts and ends at one point of the border',
    [
      [
        [10, 41],
        [10.5, 40.9],
        [10.5, 41.1],
        [10, 41],
      ],
    ],
    false,
    { north: true, middle: true, south: true },
  ],
  [
    'a coast beyond the rectangle',
    [
      [
        [9, 43],
        [13, 43],
      ],
    ],
    false,
    { north: true, middle: true, south: true },
  ],
])('%s', (_, coast, flag, water) => {
  const sea = seaPolygons(R, coast, flag);
  expect({ north: isWater(sea, NORTH), middle: isWater(sea, MIDDLE), south: isWater(sea, SOUTH) }).toEqual(water);
  for (const [outer = [], ...holes] of sea) {
    expect(orajarasi(outer)).toBe(true);
    expect(holes.some(orajarasi)).toBe(false);
    for (const ring of [outer, ...holes]) expect(ring.at(-1)).toEqual(ring[0]);
  }
});

test.each([
  ['a centimetre apart are one coast', 5e-8, true],
  ['further apart are two broken ones', 2e-7, false],
])('two ways %s', (_, gap, joined) => {
  const west: LonLat[] = [
    [9, 41],
    [11, 41],
  ];
  const east: LonLat[] = [
    [11 + gap, 41],
    [13, 41],
  ];
  const other: LonLat[] = [
    [13, 41.5],
    [9, 41.5],
  ];
  expect(isWater(seaPolygons(R, [other, east, west], false), SOUTH)).toBe(joined);
});

test('an island in many pieces, in any order, is one hole', () => {
  const ring = island();
  const sides = [2, 0, 3, 1].map((i) => ring.slice(i, i + 2));
  const [sea, ...more] = seaPolygons(R, sides, true);
  expect(more).toEqual([]);
  expect(sea).toHaveLength(2);
  expect(sea?.[1]).toHaveLength(5);
});

test('lines are cut exactly to the rectangle and keep their direction', () => {
  const line: LonLat[] = [
    [13, 41],
    [11, 41],
    [11, 43],
    [10.5, 43],
    [10.5, 41.5],
  ];
  expect(vagd(R, [line])).toEqual([
    [
      [12, 41],
      [11, 41],
      [11, 42],
    ],
    [
      [10.5, 42],
      [10.5, 41.5],
    ],
  ]);
});

test.each<[string, LonLat, LonLat[][], boolean | null]>([
  ['nothing around', MIDDLE, [], null],
  ['on an island, whatever runs nearby', MIDDLE, [[...EASTWARD].toReversed(), island()], false],
  ['in a lagoon', MIDDLE, [EASTWARD.toReversed(), lagoon], true],
  ['beside an island', NORTH, [island()], true],
  ['beside a lagoon', NORTH, [lagoon], false],
  ['left of a coast', NORTH, [EASTWARD], false],
  ['right of a coast', SOUTH, [EASTWARD], true],
])('a point %s', (_, p, lines, water) => expect(vizbenPont(p, lines, 41)).toBe(water));

test.each([41.03, 40.97])('the sea off a sharp headland counts as water, at latitude %f', (lat) => {
  const headland: LonLat[] = [
    [10, 40.98],
    [11, 41],
    [10, 41.02],
  ];
  expect(oldal([11.1, lat], [headland], 41)).toBe(true);
});

test('a bay whose shores a coarse map has swapped does not turn the land behind it into water', () => {
  const folded: LonLat[] = [
    [10, 41],
    [11.05, 41],
    [11, 41.5],
    [10.95, 41],
    [12, 41],
  ];
  expect([oldal(NORTH, [folded], 41), oldal([11, 41.6], [folded], 41), oldal(SOUTH, [folded], 41)]).toEqual([
    false,
    false,
    true,
  ]);
});

test('where the map ends, a broken coast is extended to the border', () => {
  const broken: LonLat[] = [
    [10.2, 41],
    [10.4, 41],
  ];
  const sea = seaPolygons(R, mendCoast(R, [broken]), false);
  expect([isWater(sea, NORTH), isWater(sea, SOUTH)]).toEqual([false, true]);

  const besideWhole = [broken.toReversed(), EASTWARD];
  expect(mendCoast(R, besideWhole)).toBe(besideWhole);
});
