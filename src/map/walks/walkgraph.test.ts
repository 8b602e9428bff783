/*
 * Feeds small hand-drawn streets to `buildGraph` and checks which ways get in, how copies fuse,
 * and where corners and middles are marked. Assertions address nodes by number, so the order in
 * which points are first met decides which index they use. Apart from `shiftedBy`, which sets raw
 * degrees, points are given in metres near latitude 0.
 */
import { expect, test } from 'vitest';
import type { MapWay, Tags } from '../file/types';
import { way } from './teststreets';
import { buildGraph } from './walkgraph';

// A layer other than 0 wins over the `layer` tag, while 0 lets the tag speak: layer 1 with tag -1
// is above ground, layer 0 with tag -1 below. `foot` wins over `access` in the same way.
test.each<[string, Tags, number, boolean]>([
  ['a motorway', { highway: 'motorway' }, 0, false],
  ['a footway', { highway: 'footway' }, 0, true],
  ['a footway in a tunnel', { highway: 'footway' }, -1, false],
  ['a footway on a bridge', { highway: 'footway' }, 1, true],
  ['a bridge that an old tag puts below', { highway: 'footway', layer: '-1' }, 1, true],
  ['a tunnel by its tag alone', { highway: 'footway', layer: '-1' }, 0, false],
  ['a railway platform', { highway: 'footway', railway: 'platform' }, 0, false],
  ['a road tunnel', { highway: 'tertiary', tunnel: 'yes' }, 0, false],
  ['an underpass for walkers', { highway: 'path', tunnel: 'yes' }, 0, true],
  ['a private drive', { highway: 'service', access: 'private' }, 0, false],
  ['a closed road that walkers may take', { highway: 'track', access: 'no', foot: 'permissive' }, 0, true],
  ['a road that walkers may not take', { highway: 'secondary', foot: 'no' }, 0, false],
])('%s: %j on layer %i is walkable: %s', (_, tags, layer, walkable) => {
  const points: [number, number][] = [
    [0, 0],
    [50, 0],
  ];
  expect(buildGraph([way(tags, points, layer)]).lon).toHaveLength(walkable ? 2 : 0);
});

test('without a walkable way the graph is empty', () => {
  // Without a walkable way `lat0` has no effect on `kx`; at 47 degrees it would otherwise be about
  // 75,900.
  expect(buildGraph([], { lat0: 47 })).toMatchObject({ lon: [], adj: [], cand: [], kx: 111_320 });
});

/** A way whose first two points lie close to a rounding limit, one below it and one above. */
const shiftedBy = (shift: number): MapWay => {
  // At six decimals 1.4e-6 rounds down, but 2e-7 more makes 1.6e-6, which rounds up. Comparing
  // rounded coordinates alone would split points shifted by less than 2 cm.
  const line: [number, number][] = [1.4e-6, 1.0006e-3, 2e-3].map((lon) => [lon + shift, 47]);
  return { ...way('footway', []), geometry: [[line]] };
};

test('copies of a way that differ by a rounding are one way', () => {
  const { lon, adj } = buildGraph([0, 2e-7, -2e-7].map(shiftedBy));
  expect(lon).toEqual([1.4e-6, 1.0006e-3, 2e-3]);
  expect(adj.map((edges) => edges.length)).toEqual([1, 2, 1]);
});

// The smaller cost wins, 1.1 out of 1.3 and 1.1. A street that comes second replaces a path's
// name, whereas a path that comes second just fills in a missing one.
test.each<[string, Tags[], object]>([
  ['a service road over a footway', [{ highway: 'footway' }, { highway: 'service' }], { mult: 1, street: false }],
  [
    'a street over a named path',
    [
      { highway: 'path', name: 'Mill Path' },
      { highway: 'residential', name: 'Mill Street' },
    ],
    { mult: 1, street: true, name: 'Mill Street' },
  ],
  [
    'a path over a nameless street',
    [{ highway: 'tertiary' }, { highway: 'path', name: 'Mill Path' }],
    { mult: 1.1, street: true, name: 'Mill Path' },
  ],
])('%s makes one edge', (_, ways, edge) => {
  const graph = buildGraph(
    ways.map((tags) =>
      way(tags, [
        [0, 0],
        [30, 0],
      ]),
    ),
  );
  expect(graph.adj[0]).toEqual([expect.objectContaining(edge)]);
});

/** Streets of 25 m that start at one place, in directions given in degrees from the east. */
const leaving = (...streets: [degrees: number, highway: string, name?: string][]): MapWay[] =>
  streets.map(([degrees, highway, name = '']) => {
    const angle = (degrees * Math.PI) / 180;
    return way({ highway, name }, [
      [0, 0],
      [25 * Math.cos(angle), 25 * Math.sin(angle)],
    ]);
  });

// Going on from 180 to 60 degrees is a turn of 60, over the 50 of `turnDeg`; going on to 40 is a
// turn of 40. The loop is about 7.6 m round, shorter than the 8 m of `dirMeters`. Directions 170
// and -170 lie 20 degrees apart, under `dirDeg`, and count as one.
test.each<[string, MapWay[], boolean]>([
  ['a T-junction', leaving([0, 'residential'], [90, 'residential'], [180, 'residential']), true],
  [
    'a turn of 60 degrees into another street',
    leaving([180, 'residential', 'Elm Row'], [60, 'residential', 'Oak Row']),
    true,
  ],
  [
    'a turn of 40 degrees into another street',
    leaving([180, 'residential', 'Elm Row'], [40, 'residential', 'Oak Row']),
    false,
  ],
  ['a bend of one street', leaving([180, 'residential', 'Elm Row'], [60, 'residential', 'Elm Row']), false],
  ['a street that a footway continues', leaving([180, 'residential'], [0, 'footway'], [90, 'footway']), false],
  [
    'a turn into a loop of a few metres',
    [
      ...leaving([0, 'residential', 'Elm Row']),
      way({ highway: 'residential', name: 'Oak Row' }, [
        [0, 0],
        [0.4, 3.4],
        [-0.4, 3.4],
        [0, 0],
      ]),
    ],
    true,
  ],
  [
    'a street that parts at a narrow angle',
    leaving([0, 'residential'], [170, 'residential'], [-170, 'residential']),
    false,
  ],
])('%s', (_, ways, isCorner) => {
  expect(buildGraph(ways).kind[0]).toBe(isCorner ? 'corner' : undefined);
});

test('kinks of the first metres before a corner do not hide a turn', () => {
  // The first 3 m run straight on from Elm Row and look like no turn. The point 8 m along is (3,
  // 5), about 59 degrees off, which is over the limit of 50.
  const kinked = way({ highway: 'residential', name: 'Oak Row' }, [
    [0, 0],
    [3, 0],
    [3, 40],
  ]);
  const graph = buildGraph([...leaving([180, 'residential', 'Elm Row']), kinked]);
  expect(graph.kind[0]).toBe('corner');
});

test.each<[string, number[], number[]]>([
  ['too short for a middle', [0, 59.9], []],
  ['just long enough', [0, 60.1], [30.05]],
  ['the middle of a section of several edges', [0, 10, 100], [50]],
  ['a node within a metre serves as the middle', [0, 50.5, 100], [50.5]],
])('%s: a street through %j', (_, xs, middles) => {
  const street = way(
    { highway: 'tertiary', name: 'Long Lane' },
    xs.map((x) => [x, 0]),
  );
  const { cand, kind, lon, adj } = buildGraph([street]);
  expect(cand.map((node) => (lon[node] ?? 0) * 111_320)).toEqual(middles.map((x) => expect.closeTo(x, 6)));
  expect(cand.map((node) => kind[node])).toEqual(middles.map(() => 'mid'));
  // The street's own points take the first numbers, so a middle with a higher one was inserted and
  // split an edge in two.
  const cut = cand.some((node) => node >= xs.length);
  const edges = new Set(adj.flat());
  expect(edges.size).toBe(xs.length - 1 + Number(cut));
  for (const edge of edges) expect(edge).toMatchObject({ mult: 1.3, street: true, name: 'Long Lane' });
});

test('a cut edge leads on in both directions', () => {
  // From the street's west end, the edge to cut is entered at its second node.
  const { adj } = buildGraph([
    way('residential', [
      [10, 0],
      [0, 0],
    ]),
    way('residential', [
      [100, 0],
      [10, 0],
    ]),
  ]);
  // Nodes 0, 1 and 2 stand at 10, 0 and 100 m, the new node 3 at 50. The cut edge ran from 2 to 0,
  // so its halves measure 50 and 40 m.
  const [first, second] = adj[3] ?? [];
  expect(first).toMatchObject({ a: 2, b: 3, len: expect.closeTo(50, 6) });
  expect(second).toMatchObject({ a: 3, b: 0, len: expect.closeTo(40, 6) });
  expect(adj[2]).toEqual([first]);
  expect(adj[0]?.[1]).toBe(second);
});
