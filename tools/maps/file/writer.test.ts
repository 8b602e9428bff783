/*
 * Encodes a tiny made-up country in memory and reads it back through the game's own `MapFile`, so
 * writer and reader are checked against each other. The fixtures serve both as input to the writer
 * and as the expected result. One test compares the header, one the full detail at zoom 17, and
 * one what remains at zoom 9.
 */
import { expect, test } from 'vitest';
import { MapFile } from '../../../src/map/file/mapsforge';
import type { LonLat } from '../../../src/map/file/types';
import type { Country, PointFeature, WayFeature } from '../country';
import { encodeCountry } from './writer';

const start: LonLat = [17.62, 47.05];
/**
 * Sums of decimals carry floating-point noise, so each is rounded to the millionths that the file
 * stores.
 */
const place = (east: number, north: number): LonLat => [
  Math.round((start[0] + east) * 1e6) / 1e6,
  Math.round((start[1] + north) * 1e6) / 1e6,
];

/**
 * The height 24.5 is no small whole number, so it takes the float path; a 32-bit float holds it
 * exactly, as it does 41.25 below.
 */
const points: PointFeature[] = [
  { at: place(0.001, 0.002), tags: { place: 'town' }, name: 'Vércsevár' },
  { at: place(-0.0301234, -0.02), tags: { man_made: 'tower', height: 24.5 } },
];
const ways: WayFeature[] = [
  { rings: [[place(-0.06, 0), place(0, 0.01), place(0.06, 0)]], area: false, tags: { highway: 'primary' }, ref: '86' },
  {
    rings: [[place(0, 0), place(0.002, 0), place(0.002, 0.002), place(0, 0)]],
    area: true,
    tags: { building: 'church', 'building:levels': 3, height: 41.25 },
    name: 'Szent Mihály-templom',
  },
  { rings: [[place(0.01, 0), place(0.02, 0)]], area: false, tags: { highway: 'path', bridge: 'yes' }, layer: 1 },
];

const country: Country = {
  code: 'hu',
  language: 'hu',
  start,
  bounds: { minLat: 46.98, maxLat: 47.12, minLon: 17.55, maxLon: 17.69 },
  points,
  ways,
  isSea: () => false,
};

function open(): MapFile {
  const bytes = encodeCountry(country, { comment: 'kestrine/1 v:7', createdBy: 'test', created: 12_345 });
  return new MapFile({ size: bytes.length, readSync: (from, length) => bytes.subarray(from, from + length) });
}

const decimals = (line: LonLat[]) => line.map((corner) => corner.map((degrees) => degrees.toFixed(6)));
/**
 * The reader gives tag values back as text, so 3 is expected as '3'.
 */
const texts = (tags: object) => Object.fromEntries(Object.entries(tags).map(([key, value]) => [key, String(value)]));

test('the header says what the country is', () => {
  const map = open();
  expect(map.info).toMatchObject({
    comment: 'kestrine/1 v:7',
    creationDate: 12_345,
    startPosition: { lat: 47.05, lon: 17.62 },
    bbox: country.bounds,
  });
});

test('every record comes back whole, to the millionth of a degree, from every tile that it touches', () => {
  const found = open().collect(country.bounds, 17, 1000);
  for (const { at, tags, name } of points) {
    const same = found.pois.filter((poi) => poi.lon.toFixed(6) === at[0].toFixed(6) && poi.name === name);
    expect(same.map((poi) => [poi.lat.toFixed(6), poi.tags])).toEqual([[at[1].toFixed(6), texts(tags)]]);
  }
  for (const { rings, tags, name, ref, layer = 0 } of ways) {
    // This comparison depends on key order, which the writer keeps.
    const same = found.ways.filter((way) => JSON.stringify(way.tags) === JSON.stringify(texts(tags)));
    // The road with a ref spans 0.12 degrees; a zoom 14 tile is about 0.022 wide, so at least five
    // tiles hold a copy.
    expect(same.length).toBeGreaterThan(ref ? 4 : 0);
    for (const way of same) {
      expect([way.name, way.ref, way.layer]).toEqual([name, ref, layer]);
      expect(way.geometry.map((block) => block.map(decimals))).toEqual([rings.map(decimals)]);
    }
  }
});

test('far zooms hold the towns and the main roads only', () => {
  const { pois, ways: roads } = open().collect(country.bounds, 9);
  expect(pois.map(({ name }) => name)).toEqual(['Vércsevár']);
  // The set merges the copies of the road from neighbouring tiles.
  expect(new Set(roads.map(({ tags }) => tags.highway))).toEqual(new Set(['primary']));
});
