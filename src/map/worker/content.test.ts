import { expect, test, vi } from 'vitest';
import type { CollectResult, GeoBBox, LonLat, MapPoi, MapWay } from '../file/types';
import { tileBBox } from '../tiles/tilebuild';
import type { MapSource, MapSources } from './area';
import { handleTile } from './displaytile';
import { handlePlace } from './settlement';
import { WalkTours } from './walktours';

const [Z, X, Y] = [14, 8800, 5700];
const BOX = tileBBox(Z, X, Y);
const LON = BOX.minLon + 0.002;
const LAT = BOX.minLat + 0.002;

const poi = (tags: MapPoi['tags'], name?: string, at: LonLat = [LON, LAT]): MapPoi => ({
  lon: at[0],
  lat: at[1],
  layer: 0,
  tags,
  minZ: 0,
  ...(name && { name }),
});
const street = (name: string, line: LonLat[]): MapWay => ({
  layer: 0,
  tags: { highway: 'residential' },
  name,
  geometry: [[line]],
  minZ: 0,
});

/** Open maps; each gives the same parts wherever it is read. */
function open(maps: Record<string, Partial<CollectResult> | Error>, bbox: GeoBBox = BOX) {
  const collect = vi.fn();
  const sources = Object.entries(maps).map(([code, parts]): [string, MapSource] => {
    const map: MapSource['map'] = {
      collect(...area) {
        collect(...area);
        if (parts instanceof Error) throw parts;
        return { pois: [], ways: [], bases: [], baseZoom: 14, ziIndex: 0, tileCount: 1, truncated: false, ...parts };
      },
    };
    return [code, { map, info: { code, bbox } }];
  });
  return { maps: new Map(sources) as MapSources, collect };
}

const tile = { id: 1, type: 'tile', z: Z, x: X, y: Y, dz: 17 } as const;

test('overlapping maps give each feature once, in the order of opening', () => {
  const lane: LonLat[] = [
    [LON, LAT],
    [LON + 0.001, LAT],
    [LON + 0.002, LAT],
  ];
  const detour = lane.map(([lon, lat], i): LonLat => [lon, lat + (i === 1 ? 0.001 : 0)]);
  const { maps } = open({
    hu: { ways: [street('Fő utca', lane), street('Fő utca', lane)], pois: [poi({ amenity: 'pub' })] },
    at: { ways: [street('Fő utca', lane), street('Fő utca', detour)], pois: [poi({ amenity: 'pub' })] },
  });
  const { meta, features, sites, poiFeatures } = handleTile(maps, tile);
  expect(meta.maps).toEqual(['hu', 'at']);
  expect(features.map(({ geometry }) => geometry.type)).toEqual(['LineString', 'Point', 'LineString']);
  expect([sites, poiFeatures]).toEqual([[], null]);
});

test('a tile beyond every map is empty, and without maps there is none', () => {
  const { maps } = open({ hu: {} }, { minLon: 0, maxLon: 1, minLat: 0, maxLat: 1 });
  const empty = { type: 'FeatureCollection', meta: { z: Z, x: X, y: Y, dz: 17, maps: [], ms: 0 }, features: [] };
  expect(handleTile(maps, tile)).toEqual(empty);
  expect(() => handleTile(new Map(), tile)).toThrow('a térkép nincs megnyitva');
});

test.each([17, 15])('places and sites are the same at detail %i, also of a group that isn’t drawn', (dz) => {
  const pois = [
    poi({ amenity: 'pub' }, 'Kocsma'),
    poi({ amenity: 'pub', name: 'Másik' }, undefined, [LON + 4e-7, LAT]),
    poi({ amenity: 'bench' }),
  ];
  const { maps } = open({ hu: { pois } });
  const cats = ['poi/pub' as const];
  const hidden = new Set(['poi']);
  const { features, sites, poiFeatures } = handleTile(maps, { ...tile, dz, poi: { cats }, sites: { cats }, hidden });
  expect(features.map(({ properties }) => properties.s)).not.toContain('bench');
  expect(sites).toEqual([{ cat: 'poi/pub', name: 'Kocsma', lon: LON, lat: LAT }]);
  expect(poiFeatures?.map(({ properties }) => properties.name)).toEqual(['Kocsma', 'Másik']);
});

const kmNorth = (km: number): LonLat => [LON, LAT + km / 110.54];
const weights = { city: 4, hamlet: 0.8 };

test.each<[string, MapPoi[], object | null]>([
  [
    'a near hamlet beats a far city',
    [poi({ place: 'city' }, 'Nagyváros', kmNorth(6)), poi({ place: 'hamlet' }, 'Tanya', kmNorth(1))],
    { name: 'Tanya', place: 'hamlet', distance: 1000 },
  ],
  [
    'a city close by beats a nearer hamlet',
    [poi({ place: 'city', name: 'Nagyváros' }, undefined, kmNorth(4)), poi({ place: 'hamlet' }, 'Tanya', kmNorth(1))],
    { name: 'Nagyváros', place: 'city', distance: 4000 },
  ],
  ['nothing without a name or a weight', [poi({ place: 'city' }), poi({ place: 'farm' }, 'Major')], null],
])('settlement: %s', (_, pois, answer) => {
  const { maps, collect } = open({ at: new Error('unreadable'), hu: { pois } });
  expect(handlePlace(maps, { lon: LON, lat: LAT, opts: { weights } })).toEqual(answer);
  // Large places farther away are searched for only if no village nearby was found.
  expect(collect.mock.calls.map(([, zoom]) => zoom as number)).toEqual(answer ? [12, 12] : [12, 12, 9, 9]);
});

/** Streets every 100 m, 1.2 km to each side. */
function grid(): MapWay[] {
  const step = 0.0009;
  const steps = Array.from({ length: 25 }, (_, i) => (i - 12) * step);
  const lines = steps.flatMap((across) => [
    steps.map((along): LonLat => [LON + along, LAT + across]),
    steps.map((along): LonLat => [LON + across, LAT + along]),
  ]);
  return lines.map((line, i) => street(`${i}. utca`, line));
}

test('tours start near the player and keep their start; the graph is built again only after 250 m', () => {
  const { maps, collect } = open({ hu: { ways: grid() } });
  const tours = new WalkTours(maps);
  const first = tours.handleWalk({ lon: LON, lat: LAT, lengths: [], day: '2026-05-01' });
  expect(Object.keys(first.routes)).toEqual(['200', '500', '1000', '2000', '5000']);
  expect(first.routes[500]?.dist).toBeCloseTo(500, -2);
  expect(first.start).not.toHaveProperty('id');

  const { lon = 0, lat = 0 } = first.start ?? {};
  const again = tours.handleWalk({ lon: LON, lat: LAT + 0.0018, day: '2026-05-01', start: { lon, lat } });
  expect(again.routes).toEqual(first.routes);
  expect(collect).toHaveBeenCalledTimes(1);
  const offTheGrid = { lon: LON + 0.0002, lat: LAT + 0.0002 };
  expect(tours.handleWalk({ lon: LON, lat: LAT + 0.0027, start: offTheGrid })).toMatchObject({
    start: null,
    routes: {},
  });
  expect(collect).toHaveBeenCalledTimes(2);
});
