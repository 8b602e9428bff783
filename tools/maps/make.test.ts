import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { PLACE_TYPES, type PlaceTypeRow } from '../../src/foundation/config/config.placetypes';
import { poiKey } from '../../src/game/chronicle/key';
import { seaPolygons } from '../../src/map/file/coast';
import { MapFile } from '../../src/map/file/mapsforge';
import { lat2tileY, lon2tileX } from '../../src/map/file/tilemath';
import type { GeoBBox, LonLat } from '../../src/map/file/types';
import { classifyPoi, classifyWay } from '../../src/map/tiles/categorize';
import { buildPoiTile } from '../../src/map/tiles/tilebuild';
import { at, distance, isInside, type Point } from './ground/plane';
import { makeMaps } from './make';
import { nodeSource } from './source-node';
import { strongholds } from './strongholds';

const folder = mkdtempSync(join(tmpdir(), 'maps-'));
const again = mkdtempSync(join(tmpdir(), 'maps-'));
beforeAll(() => {
  makeMaps(folder);
  makeMaps(again);
}, 120_000);
afterAll(() => {
  for (const made of [folder, again]) rmSync(made, { recursive: true });
});

/** A quarter of an hour on foot, where the demo begins; the other town lies along its shore. */
const WALK = { hu: 1200, hr: 2500 };

const START = { hu: { lon: 17.62, lat: 47.05 }, hr: { lon: 13.95, lat: 45.2 } };

/** An open map and its places in metres from the start. */
function open(code: keyof typeof START) {
  const { lon, lat } = START[code];
  const perLon = 111_320 * Math.cos((lat * Math.PI) / 180);
  const around = (metres: number): GeoBBox => ({
    minLon: lon - metres / perLon,
    maxLon: lon + metres / perLon,
    minLat: lat - metres / 110_540,
    maxLat: lat + metres / 110_540,
  });
  const metres = (place: LonLat) => at((place[0] - lon) * perLon, (place[1] - lat) * 110_540);
  return { map: new MapFile(nodeSource(join(folder, `${code}.map`))), around, metres };
}

describe.each(['hu', 'hr'] as const)('%s.map', (code) => {
  test('is small, and the same at every run', () => {
    const file = join(folder, `${code}.map`);
    expect(statSync(file).size).toBeLessThan(1_000_000);
    expect(readFileSync(file).equals(readFileSync(join(again, `${code}.map`)))).toBe(true);
  });

  test('has every kind of place within a walk', () => {
    const { map, around, metres } = open(code);
    const { pois, ways } = map.collect(around(WALK[code]), 17, 1000);
    const near = new Set<string>();
    const note = ({ group, subtype }: { group: string; subtype: string }, places: Point[]) => {
      if (places.some((place) => distance(place, at(0, 0)) < WALK[code])) near.add(`${group}/${subtype}`);
    };
    for (const poi of pois) note(classifyPoi(poi.tags), [metres([poi.lon, poi.lat])]);
    for (const way of ways) note(classifyWay(way.tags), way.geometry.flat(2).map(metres));

    const types: [string, PlaceTypeRow][] = Object.entries(PLACE_TYPES);
    const missing = types.filter(([, { on, match }]) => on && match.length && !match.some((kind) => near.has(kind)));
    expect(missing.map(([type]) => type)).toEqual([]);
    // Chests and wells stand at these.
    const sites = ['poi/memorial', 'poi/artwork', 'poi/fountain', 'poi/drinking-water'];
    expect([...near]).toEqual(expect.arrayContaining(sites));
  });
});

test('the rival’s places bear the keys that every device gives them', () => {
  const { map } = open('hu');
  const held = strongholds(join(folder, 'hu.map'));
  const keys = held.flatMap(({ type, name, lon, lat }) => {
    const { match } = PLACE_TYPES[type as keyof typeof PLACE_TYPES];
    const features = buildPoiTile(map, 16, lon2tileX(lon, 16), lat2tileY(lat, 16), 17, new Set(match));
    const points = features.filter(({ properties }) => properties.name === name);
    return points.map(({ geometry }) => {
      const [x, y] = geometry.coordinates as LonLat;
      return poiKey({ type, name, lon: x, lat: y });
    });
  });
  expect(keys).toHaveLength(2);
  expect(held.map(({ key }) => key)).toEqual(keys);
});

test('maps that are there and current are left alone', () => {
  expect(makeMaps(folder)).toEqual([]);
});

test('a real country’s map is never replaced, a broken one is', () => {
  const [hu, hr] = [join(again, 'hu.map'), join(again, 'hr.map')];
  const real = readFileSync(hu);
  real.write('surveyor', real.indexOf('kestrine', real.indexOf('name:hu')));
  writeFileSync(hu, real);
  writeFileSync(hr, '');
  expect(makeMaps(again)).toEqual([hr]);
  expect(readFileSync(hu).equals(real)).toBe(true);
});

test('the coast goes on without a gap until far beyond the map', () => {
  const { map, around, metres } = open('hr');
  const coast = map.collect(around(6000), 5).ways.filter(({ tags }) => tags.natural === 'coastline');
  const shores = coast.flatMap(({ geometry }) => geometry.flat().map((shore) => shore.map(metres)));
  const startsAt = (end: Point) => shores.some(([start]) => start && distance(start, end) < 0.01);
  const looseEnds = shores.flatMap((shore) => shore.at(-1) ?? []).filter((end) => !startsAt(end));
  expect(shores.length).toBeGreaterThan(10);
  expect(looseEnds.map((end) => distance(end, at(0, 0)) > 30_000)).toEqual([true]);
});

test.each([
  ['the market', at(0, 0), false],
  ['the harbour', at(-600, -600), true],
  ['an island village', at(-3350, -2520), false],
  ['the open sea', at(-6500, -5500), true],
  ['the olive groves', at(5000, 3000), false],
])('%s is on the right side of the coast', (_, place, isSea) => {
  const { map, around, metres } = open('hr');
  const sea = map
    .collect(around(7000), 17, 1000)
    .bases.flatMap(({ bbox, coast, water }) => seaPolygons(bbox, coast, water));
  const holds = (rings: LonLat[][]) => rings.filter((ring) => isInside(ring.map(metres), place)).length === 1;
  expect(sea.some(holds)).toBe(isSea);
});
