import { expect, test } from 'vitest';
import type { LonLat } from '../file/types';
import { at, way } from './teststreets';
import { trailhead } from './trailhead';
import { buildGraph } from './walkgraph';

interface Wish {
  min?: number;
  avoid?: LonLat[];
}

/** The numbers in the lists say how many metres east of the player the middle of each street lies. */
test.each<[string, number[], Wish, number | null]>([
  ['no street', [], {}, null],
  ['the nearest', [120, -40, 70], {}, -40],
  ['the earlier of two as near', [50, -50], {}, 50],
  ['just out of reach', [300.4], {}, null],
  ['not under the player', [10, 50], { min: 20 }, 50],
  ['under the player when the next is out of reach', [10, 400], { min: 20 }, 10],
  ['clear of a place', [40, 90], { avoid: [at(5.1, 0)] }, 90],
  ['just clear of a place', [40, 90], { avoid: [at(4.9, 0)] }, 40],
  ['places everywhere', [40, 90], { avoid: [at(50, 0), at(80, 0)] }, null],
])('%s: streets at %j, %j', (_, xs, { min, avoid }, expected) => {
  const graph = buildGraph(
    xs.map((x) =>
      way('residential', [
        [x, -40],
        [x, 40],
      ]),
    ),
  );
  const start = trailhead(graph, 0, 0, undefined, avoid, 35, min);
  expect(start && [start.kind, start.lon, start.dist]).toEqual(
    expected && ['mid', expect.closeTo(at(expected, 0)[0], 6), Math.abs(expected)],
  );
});
