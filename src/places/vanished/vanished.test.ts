import { afterEach, expect, test, vi } from 'vitest';
import { fakeServer } from '../../foundation/testing/fakeserver';
import { conquer, MILL, mill, startChronicle } from '../../game/chronicle/testing';
import { lat2ty, lon2tx } from '../../map/earth/geo';
import type { TileFeature } from '../../map/tiles/types';
import type { DisplayTile } from '../../map/worker/messages';

const device = vi.hoisted(() => ({
  /** What the map has by detail. */
  mill: {} as Record<number, object>,
  /** Tiles that can't be read or lie outside every map, by their way from the mill's. */
  failed: '',
  empty: '',
  published: ['hu'],
  near: ['hu'],
}));

const ZOOM = 15;
const HOME = [lon2tx(mill.lon, ZOOM), lat2ty(mill.lat, ZOOM)] as const;

function tile(z: number, x: number, y: number, dz: number): Promise<DisplayTile> {
  const way = [x - HOME[0], y - HOME[1]].join();
  if (way === device.failed) return Promise.reject(new Error('unreadable'));
  const { lon, lat, name } = { ...mill, ...device.mill[dz] };
  const features: TileFeature[] = [
    {
      type: 'Feature',
      geometry: { type: 'Point', coordinates: [lon, lat] },
      properties: { g: 'poi', s: 'windmill', name, area: false },
    },
  ];
  const isHere = way === '0,0' && dz in device.mill;
  const maps = way === device.empty ? [] : ['hu'];
  return Promise.resolve({
    type: 'FeatureCollection',
    meta: { z, x, y, dz, maps, ms: 0 },
    features: isHere ? features : [],
  });
}

vi.mock('../../maps/openmaps', () => ({
  maps: () => [{ code: 'hu', size: 1, comment: 'v:1' }],
  mapClient: { tile },
  getCountries: () => Promise.resolve({ codeAt: () => 'hu', codesNear: () => device.near }),
  isCovered: (code: string) => code === 'hu',
}));
vi.mock('../../maps/published', () => ({ publishedHere: () => Promise.resolve(new Set(device.published)) }));
vi.mock('../../sync/sync', () => ({ settled: () => true, hasAccountState: () => true }));

afterEach(() => void vi.unstubAllGlobals());

const here = {};
const near = { lon: mill.lon + 3e-4 };
const far = { lon: mill.lon + 5e-4 };

test.each<[string, Partial<typeof device>, { held: string; paid?: number; done?: boolean }]>([
  ['still there', { mill: { 17: here } }, { held: 'here' }],
  ['there at the last detail only', { mill: { 15: here } }, { held: 'here' }],
  ['gone', {}, { held: '', paid: 100 }],
  ['gone, beside a tile outside the map', { empty: '1,0' }, { held: '', paid: 100 }],
  ['drawn 23 m away', { mill: { 17: near } }, { held: 'there' }],
  ['another one 38 m away', { mill: { 17: far } }, { held: '', paid: 100 }],
  ['one of another name close by', { mill: { 17: { ...near, name: 'New Mill' } } }, { held: '', paid: 100 }],
  ['a neighbour that can’t be read', { failed: '1,1' }, { held: 'here', done: false }],
  ['outside every map', { empty: '0,0' }, { held: 'here', done: false }],
  ['not the newest map', { published: [] }, { held: 'here', done: false }],
  ['close to a country without a map', { near: ['hu', 'sk'] }, { held: 'here' }],
])('%s', async (_, state, { held, paid = 0, done = true }) => {
  Object.assign(device, { mill: {}, failed: '', empty: '', published: ['hu'], near: ['hu'] }, state);
  const game = await startChronicle();
  fakeServer(() => null);
  const { initPoiTypes } = await import('../list/placetypes');
  initPoiTypes();
  conquer(game, mill, Date.now() - 60_000);
  const { coins } = game.player;
  const { checkVanishedPlaces } = await import('./vanished');
  await checkVanishedPlaces(ZOOM);
  const [place] = game.chronicle.myPlaces();
  const where = place?.key === MILL ? 'here' : 'there';
  expect([place ? where : '', game.player.coins - coins]).toEqual([held, paid]);
  expect(game.stored('placecheck') !== undefined).toBe(done);
});
