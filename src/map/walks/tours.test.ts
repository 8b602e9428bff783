import { expect, test } from 'vitest';
import { at, laneStreet, way } from './teststreets';
import { graphRadiusKm, plan } from './tours';
import type { WalkingGraph, WalkRoute } from './types';
import { buildGraph } from './walkgraph';

const DAYS = Array.from({ length: 40 }, (_, i) => `2025-05-${i}`);

/** Plans tours that start at 0° N, 0° E. */
const planned = (graph: WalkingGraph, lengths: number[], day = '2025-06-01', ...avoid: [number, number][]) => {
  const start = graph.lon.findIndex((lon, node) => lon === 0 && graph.lat[node] === 0);
  return plan(
    graph,
    start,
    lengths,
    day,
    avoid.map(([x, y]) => at(x, y)),
    35,
  );
};

test.each<[string, number[], number, string[]]>([
  ['on corners and middles near their aims', [0, 70, 200], 200, ['corner 70', 'mid 135', 'corner 200']],
  ['on the way where none is near', [0, 200], 200, ['path 67', 'path 133', 'corner 200']],
  ['one at least', [0, 58], 58, ['path 29', 'corner 58']],
])('checkpoints lie %s', (_, lanes, length, expected) => {
  const route = planned(buildGraph(laneStreet(...lanes)), [length])[length];
  expect(route?.checkpoints.map(({ kind, at }) => `${kind} ${at}`)).toEqual(expected);
  expect(route?.checkpoints.map(({ lon }) => lon * 111_320)).toEqual(
    expected.map((text) => expect.closeTo(Number(text.split(' ')[1]), 0)),
  );
  expect(route).toMatchObject({ length, dist: length });
});

const found = (routes: Record<number, WalkRoute | null>) => Object.values(routes).map((route) => route?.dist);

test('a length without a target has no route, and the others keep theirs', () => {
  const graph = buildGraph(laneStreet(0, 200, 500));
  expect(found(planned(graph, [200, 500, 1000]))).toEqual([200, 500, undefined]);
  expect(found(planned(graph, [200, 500], '', [210, 0]))).toEqual([undefined, 500]);
  expect(planned(graph, [])).toEqual({});
});

test('a tour does not come back to its start', () => {
  const loop = way('residential', [
    [0, 0],
    [480, 0],
    [480, 40],
    [0, 40],
    [-20, 40],
  ]);
  const ways = [
    ...laneStreet(0),
    loop,
    way('residential', [
      [0, 40],
      [0, 60],
    ]),
  ];
  expect(planned(buildGraph(ways), [1000])[1000]).toBeNull();
  expect(planned(buildGraph(ways, { minStraight: 0 }), [1000])[1000]?.dist).toBe(1000);
});

test('a quiet way is worth a detour', () => {
  const detour = way('footway', [
    [0, 0],
    [100, 80],
    [200, 0],
  ]);
  const main = way('primary', [
    [0, 0],
    [200, 0],
    [230, 0],
  ]);
  const lane = way('residential', [
    [200, 0],
    [200, -20],
  ]);
  const route = planned(buildGraph([main, detour, lane]), [250])[250];
  expect(route?.dist).toBe(256);
});

/** Streets from one place to corners 200 m away. */
const star = (highways: string[], lat0 = 0) =>
  buildGraph(
    highways.flatMap((highway, i) => {
      const angle = (i * 2 * Math.PI) / highways.length;
      const [x, y] = [Math.cos(angle), Math.sin(angle)];
      const end: [number, number] = [200 * x, 200 * y];
      return [
        way({ highway, name: highway }, [[0, 0], end, [210 * x, 210 * y]]),
        way('residential', [end, [200 * x - 10 * y, 200 * y + 10 * x]]),
      ];
    }),
    { lat0 },
  );

/** For each day, the street to whose end the tour leads. */
const drawn = (highways: string[], ...avoid: [number, number][]) =>
  DAYS.map((day) => planned(star(highways), [200], day, ...avoid)[200]?.checkpoints.at(-1)?.names[0]);

test('each day draws one of the quieter targets, whatever places a phone knows elsewhere', () => {
  const streets = ['primary', 'unclassified', 'secondary', 'residential', 'tertiary'];
  const names = drawn(streets);
  expect(new Set(names)).toEqual(new Set(['residential', 'unclassified', 'tertiary']));
  expect(drawn(streets, [200, 0])).toEqual(names);
});

test('a busy way is better than no tour', () => {
  expect(new Set(drawn(['residential', 'primary'], [200, 0]))).toEqual(new Set(['primary']));
});

test('players a few streets apart draw the same target', () => {
  const village = Array.from({ length: 9 }, () => 'unclassified');
  const targets = (lat0: number) =>
    DAYS.map((day) => planned(star(village, lat0), [200], day)[200]?.checkpoints.at(-1));
  expect(targets(0.5)).toEqual(targets(0.501));
});

test('a long route is drawn with few points, its corners among them', () => {
  const street = way(
    'residential',
    Array.from({ length: 511 }, (_, i) => [2 * i - 10, 0]),
  );
  const lanes = laneStreet(0, 332, 1000).slice(1);
  const path = planned(buildGraph([street, ...lanes]), [1000])[1000]?.path;
  expect(path?.map(([lon]) => Math.round(lon * 111_320))).toEqual([0, 332, 666, 1000]);
});

test.each<[unknown, number]>([
  [[200, 500, 1000, 2000], 1.5],
  [[200, 5000], 2.5],
  [[8000], 3],
  [['far', 4000, Infinity], 2],
  [[], 1.5],
  [undefined, 1.5],
])('tours of %j need %f km around', (lengths, km) => {
  expect(graphRadiusKm(lengths)).toBe(km);
});
