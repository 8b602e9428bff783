/*
 * Two sets of maps are made before the tests: one with the normal `Math`, one with a `Math` whose
 * last digits differ. Most tests open files of the first set through `open`, which measures in
 * metres from a fixed start, and check what the map reader and the place code find there. The
 * second set serves for the comparison of bytes, and later for the test that damages and replaces
 * maps. That comparison therefore has to run before the damage is done.
 */
import { mkdtempSync, readFileSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { nodeSource } from '../../server/maps/source-node';
import { PLACE_TYPES, type PlaceTypeRow } from '../../src/foundation/config/config.placetypes';
import type { GeoPoint } from '../../src/map/earth/geo';
import { seaPolygons } from '../../src/map/file/coast';
import { MapFile } from '../../src/map/file/mapsforge';
import type { GeoBBox, LonLat } from '../../src/map/file/types';
import { classifyPoi } from '../../src/map/tiles/categorize';
import * as forage from '../../src/places/made/forage';
import { at, distance, isInside, type Point } from './ground/plane';
import { makeMaps } from './make';
import { placesOf, strongholds } from './places';

const folder = mkdtempSync(join(tmpdir(), 'maps-'));
const again = mkdtempSync(join(tmpdir(), 'maps-'));
// `otherMath()` runs before the stub is in place, so it wraps the real functions. The stub must be
// gone before the tests start, or their own measuring would use the altered digits too.
beforeAll(() => {
  makeMaps(folder);
  vi.stubGlobal('Math', otherMath());
  makeMaps(again);
  vi.unstubAllGlobals();
}, 120_000);
afterAll(() => {
  for (const made of [folder, again]) rmSync(made, { recursive: true });
});

/**
 * JavaScript leaves the precision of these functions to the engine, so their last digits may
 * differ between versions.
 */
const INEXACT = ['sin', 'cos', 'tan', 'atan', 'atan2', 'sinh', 'exp', 'log', 'hypot', 'pow'] as const;

/** `Math` as another version of Node may have it, with other last digits. */
function otherMath(): Math {
  // Keeps hold of the real object. A wrapper that looked up the global `Math` when called would
  // find the stub, and so call itself without end.
  const math = Math;
  const functions = INEXACT.map((name) => {
    return [name, (...values: [number, number]) => math[name](...values) * (1 + Number.EPSILON)] as const;
  });
  // The properties of `Math` aren't enumerable, so a spread would lose them. As the prototype, it
  // still supplies `PI`, `floor` and whatever else isn't replaced.
  return Object.assign(Object.create(math) as Math, Object.fromEntries(functions));
}

/** Metres to walk: a quarter of an hour in Hungary, where the demo begins, more in the town along Croatia's shore. */
const WALK = { hu: 1200, hr: 2500 };

const START = { hu: { lon: 17.62, lat: 47.05 }, hr: { lon: 13.95, lat: 45.2 } };

/** Opens a map. `around` gives a box about its start, `metres` turns coordinates into metres from there. */
function open(code: keyof typeof START) {
  const { lon, lat } = START[code];
  // A degree of longitude shrinks with the cosine of the latitude: at 47.05° it is about 75,850
  // metres, so 1200 metres are about 0.016°.
  const perLon = 111_320 * Math.cos((lat * Math.PI) / 180);
  const around = (metres: number): GeoBBox => ({
    minLon: lon - metres / perLon,
    maxLon: lon + metres / perLon,
    minLat: lat - metres / 110_540,
    maxLat: lat + metres / 110_540,
  });
  const metres = (place: LonLat) => at((place[0] - lon) * perLon, (place[1] - lat) * 110_540);
  const source = nodeSource(join(folder, `${code}.map`));
  // Vitest accepts this hook only while a test runs, so `open` can't be called from `describe` or
  // `beforeAll`.
  onTestFinished(() => source.close());
  return { map: new MapFile(source), around, metres };
}

describe.each(['hu', 'hr'] as const)('%s.map', (code) => {
  test('is small, and the same at every run, whatever the last digits of Math', () => {
    const file = join(folder, `${code}.map`);
    expect(statSync(file).size).toBeLessThan(1_000_000);
    expect(readFileSync(file).equals(readFileSync(join(again, `${code}.map`)))).toBe(true);
  });

  test('has every kind of place within a walk, and all that the game puts between them', () => {
    const { map, around, metres } = open(code);
    const isNear = ({ lon, lat }: GeoPoint) => distance(metres([lon, lat]), at(0, 0)) < WALK[code];
    const near = placesOf(join(folder, `${code}.map`)).filter(isNear);
    const types: [string, PlaceTypeRow][] = Object.entries(PLACE_TYPES);
    // Types that are switched off or virtual needn't be on the map. The rest stay as pairs, so a
    // failure shows which types are missing.
    const missing = types.filter(
      ([type, { on, virtual }]) => on && !virtual && !near.some((place) => place.type === type),
    );
    expect(missing).toEqual([]);

    const habitats = forage.points(near).map(({ place }) => place);
    expect(habitats).toEqual(expect.arrayContaining(['forest', 'farmland', 'park', 'lake']));
    // Chests and wells stand at such places.
    const sites = map.collect(around(WALK[code]), 17, 1000).pois.map(({ tags }) => classifyPoi(tags).subtype);
    expect(sites).toEqual(expect.arrayContaining(['memorial', 'artwork', 'fountain', 'drinking-water']));
  });
});

test('a rival finds two strongholds in the town', () => {
  expect(strongholds(join(folder, 'hu.map')).map(({ type }) => type)).toEqual(['castle', 'theatre']);
});

test('maps that are there and current are left alone', () => {
  expect(makeMaps(folder)).toEqual([]);
});

test('a real country’s map is never replaced, even out of reach, a broken one is', () => {
  const [hu, hr] = [join(again, 'hu.map'), join(again, 'hr.map')];
  const real = readFileSync(hu);
  // Both names have eight letters, so no later byte moves. The header's comment also begins with
  // the maker's name; searching from `name:hu`, near that comment's end, skips it and finds the
  // maker's own field.
  real.write('surveyor', real.indexOf('kestrine', real.indexOf('name:hu')));
  writeFileSync(hu, real);
  writeFileSync(hr, '');
  expect(makeMaps(again)).toEqual([hr]);
  expect(readFileSync(hu).equals(real)).toBe(true);
  rmSync(hr);
  // On Windows, every user may create a junction, but not a symbolic link.
  symlinkSync(join(again, 'disk/hr.map'), hr, 'junction');
  // The link's target doesn't exist, so opening it fails with an error code, yet `lstat` still
  // sees the link itself. That counts as a map to keep.
  expect(makeMaps(again)).toEqual([]);
});

test('the coast goes on without a gap until far beyond the map', () => {
  const { map, around, metres } = open('hr');
  const coast = map.collect(around(6000), 5).ways.filter(({ tags }) => tags.natural === 'coastline');
  const shores = coast.flatMap(({ geometry }) => geometry.flat().map((shore) => shore.map(metres)));
  const startsAt = (end: Point) => shores.some(([start]) => start && distance(start, end) < 0.01);
  // An end is loose if no piece starts within a centimetre of it. An island's closed ring meets
  // its own start, so it has none.
  const looseEnds = shores.flatMap((shore) => shore.at(-1) ?? []).filter((end) => !startsAt(end));
  expect(shores.length).toBeGreaterThan(10);
  // Exactly one end may be loose, and it must lie over 30 km from the start.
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
  // A place within both an outline and a hole in it lies in two rings, so that polygon doesn't
  // hold it.
  const holds = (rings: LonLat[][]) => rings.filter((ring) => isInside(ring.map(metres), place)).length === 1;
  expect(sea.some(holds)).toBe(isSea);
});
