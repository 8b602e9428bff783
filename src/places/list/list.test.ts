import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServer, type Answer } from '../../foundation/testing/fakeserver';
import { conquer, mill, startChronicle } from '../../game/chronicle/testing';
import { Projection } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import type { FeatureGroup, TileFeature } from '../../map/tiles/types';
import type { SiteRecord } from '../../map/worker/messages';
import type { TileRecord, Viewer } from '../../view/live';

const NOW = Date.parse('2026-10-20T12:00:00Z');

beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const point = (g: FeatureGroup, s: string, name: string, lon = mill.lon, lat = mill.lat): TileFeature => ({
  type: 'Feature',
  geometry: { type: 'Point', coordinates: [lon, lat] },
  properties: { g, s, area: false, name },
});
const oldMill = point('poi', 'windmill', mill.name);

/** A notice in another country. */
const notice = { key: 'far', title: { en: 'Far' }, coordinates: [{ lon: mill.lon + 1, lat: mill.lat + 1 }] };

/** The game on a map of these tiles, with a server that tells of these owners. */
async function start(tiles: Partial<TileRecord>[], owners: () => object[] = () => []) {
  const device = await startChronicle();
  const answer = () => ({ places: owners(), pois: [notice] });
  const sent = fakeServer(({ url }): Answer => (/\/(area|poi)/.test(url) ? [200, answer()] : null));
  const { setViewer } = await import('../../view/live');
  const list = await import('./list');
  const proj = new Projection(mill.lat, mill.lon);
  const blank = { features: [], poiFeatures: null, sites: [], stale: false };
  const records = new Map(tiles.map((tile, i) => [String(i), { key: String(i), ...blank, ...tile }]));
  setViewer({ proj, tiles: { records }, cam: { focus: { x: 0, z: 0 } } } as unknown as Viewer);
  list.startPlaces();
  const shown = () => {
    list.rebuildPoiList();
    return list.poiItems().map((item) => [item.type, item.name, item.owned, 'siege' in item && item.siege]);
  };
  return { ...device, list, records, shown, asked: () => sent.filter(({ url }) => url.includes('/area')).length, sent };
}

test('a place shows once, and only while a current tile tells of it', async () => {
  const chapel = point('buildings', 'chapel', mill.name);
  const { shown, records } = await start([
    { features: [oldMill, chapel] },
    { features: [oldMill] },
    { features: [point('poi', 'castle', 'Gone')], stale: true },
  ]);
  const both = [
    ['windmill', 'Old Mill', null, false],
    ['chapel', 'Old Mill', null, false],
  ];
  expect(shown()).toEqual(both);
  records.delete('0');
  expect(shown()).toEqual(both.slice(0, 1));
});

test('the flag follows the siege, the claim and the server', async () => {
  let owners = [{ ...mill, key: 'Old Mill|windmill|-35366,-37665', owner: 'Bors', owned_since: '2026-10-01' }];
  const device = await start([{ features: [oldMill] }], () => owners);
  const { list, chronicle, shown, asked } = device;
  expect(shown()).toEqual([['windmill', 'Old Mill', null, false]]);
  await vi.advanceTimersByTimeAsync(1000);
  shown();
  await vi.advanceTimersByTimeAsync(1400);
  expect([asked(), list.poiDirty()]).toEqual([0, false]);
  await vi.advanceTimersByTimeAsync(200);
  expect([asked(), list.poiDirty()]).toEqual([1, true]);
  expect(shown()).toEqual([['windmill', 'Old Mill', 'other', false]]);

  chronicle.record(mill, { kind: 'quiz' });
  expect(shown()).toEqual([['windmill', 'Old Mill', 'other', true]]);

  // The same area is asked for once a minute; what the answer lacks is free again.
  owners = [];
  await vi.advanceTimersByTimeAsync(50_000);
  expect(asked()).toBe(1);
  await vi.advanceTimersByTimeAsync(10_000);
  shown();
  await vi.advanceTimersByTimeAsync(1600);
  expect([asked(), list.poiDirty()]).toEqual([2, true]);
  expect(shown()).toEqual([['windmill', 'Old Mill', null, true]]);

  conquer(device, mill, Date.now());
  expect(list.poiDirty()).toBe(true);
  expect(shown()).toEqual([['windmill', 'Old Mill', 'mine', false]]);
});

test('wells keep off the water and away from places that can be won', async () => {
  const metre = 1 / 111_195;
  const well = (name: string, north: number): SiteRecord => {
    return { cat: 'poi/fountain', name, lon: mill.lon, lat: mill.lat + north * metre };
  };
  const pool = [
    [0, 900],
    [9, 900],
    [9, 1100],
    [0, 900],
  ].map(([east = 0, north = 0]): LonLat => [mill.lon + (east - 3) * metre, mill.lat + north * metre]);
  const water: TileFeature = {
    type: 'Feature',
    geometry: { type: 'Polygon', coordinates: [pool] },
    properties: { g: 'water', s: 'river', area: true },
  };
  const { shown } = await start([
    {
      features: [oldMill, water],
      sites: [well('close', 19.5), well('beside', 20.5), well('wet', 930), well('far', -520)],
    },
    { sites: [well('clear', 420)] },
  ]);
  expect(shown().map(([, name]) => name)).toEqual(['Old Mill', 'far', 'beside', 'clear']);
});

test('on railway tracks there is no well, nor another instead; the notice board stays', async () => {
  const { lon, lat } = mill;
  const tracks: TileFeature = {
    type: 'Feature',
    geometry: {
      type: 'LineString',
      coordinates: [
        [lon, lat - 0.01],
        [lon, lat + 0.01],
      ],
    },
    properties: { g: 'railway', s: 'rail', area: false },
  };
  const sites: SiteRecord[] = [
    { cat: 'poi/fountain', name: 'On the tracks', lon, lat },
    { cat: 'poi/fountain', name: '', lon: lon + 0.0004, lat },
    { cat: 'poi/pub', name: 'The Signalman', lon, lat },
  ];
  const onMap = async (...poiFeatures: TileFeature[]) =>
    (await start([{ sites, poiFeatures }])).shown().map(([type, name]) => `${type}: ${name}`);
  expect(await onMap()).toEqual(['well: On the tracks', 'board: The Signalman']);
  expect(await onMap(tracks)).toEqual(['board: The Signalman']);
});

test('a distant notice doesn’t widen the area for which owners are requested', async () => {
  const { shown, sent } = await start([{ features: [oldMill] }]);
  await (await import('../made/custompoi')).load();
  expect(shown().map(([, name]) => name)).toEqual(['Old Mill', 'Far']);
  await vi.advanceTimersByTimeAsync(1600);
  const [west = NaN, , east = NaN] = sent.at(-1)?.url.split('=')[1]?.split(',').map(Number) ?? [];
  expect([west < mill.lon, east > mill.lon, east - west < 0.01]).toEqual([true, true, true]);
});
