import { expect, test } from 'vitest';
import type { TileRecord } from '../../../view/live';
import type { TileJob } from './choice';
import { approach, CoverageFog, coverageOf } from './coverage';

const square = { z: 15, y: 0, half: { x: 50, z: 50 } };
const job = (x: number, d: number, dSel = d): TileJob => ({
  ...square,
  key: `15/${x}/0`,
  x,
  center: { x: 100 * x, z: 0 },
  dz: 17,
  d,
  dSel,
});
const drawn = (...tiles: Partial<TileRecord>[]) =>
  new Map(
    tiles.map((tile) => [
      tile.key ?? 'old',
      { ...square, dz: 15, features: [], poiFeatures: null, sites: [], stale: false, ...tile } as TileRecord,
    ]),
  );

const near = job(0, 0);
const far = job(5, 450);
const ahead = job(3, 250, 100);
const reach = { radius: 900, near: 200 };

test.each([
  ['all is drawn', [near, far], undefined, drawn(near, far), 900, true],
  ['some had no room', [near], 700, drawn(near), 700, true],
  ['a far tile is missing', [near, far], undefined, drawn(near), 450, true],
  ['one is missing ahead, where the view leans', [near, ahead], undefined, drawn(near), 100, true],
  ['the tile underfoot is missing', [near, far], undefined, drawn(far), 0, false],
  [
    'an old grid still fills the place',
    [near],
    undefined,
    drawn({ z: 14, center: { x: 30, z: 20 }, half: { x: 100, z: 100 }, stale: true }),
    900,
    true,
  ],
])('coverage if %s', (_, jobs, leftOut, records, radius, nearReady) => {
  expect(coverageOf({ jobs, leftOut }, records, reach)).toEqual({ radius, nearReady });
});

const pace = { inMs: 300, outMs: 900 };

test('the fog closes in fast and draws back slowly', () => {
  expect(approach(600, 300, 0.9, pace)).toBeCloseTo(315, 0);
  expect(approach(300, 600, 2.7, pace)).toBeCloseTo(585, 0);
});

test('the fog starts where the tiles end, and not before anything is known of them', () => {
  const fog = new CoverageFog(pace);
  const view = { dist: 500, pitch: 0.7, tanHalf: 0.5, camera: { aspect: 0.5 } };
  expect(fog.step(0.016, view)).toBeNull();
  fog.target = 600;
  fog.targetAhead = 200;
  expect(fog.step(0.016, view)).toMatchObject({ cover: 600, dist: 500, aspect: 0.5 });
  fog.target = 300;
  expect(fog.step(0.05, view)?.cover).toBeCloseTo(554, 0);
});
