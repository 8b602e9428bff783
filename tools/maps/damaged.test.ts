import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';
import type { Country, WayFeature } from './country';
import { encodeCountry } from './file/writer';
import { rng, roll } from '../../src/foundation/rng';
import { lat2tileY, lon2tileX, MapFile } from '../../src/map/file/mapsforge';
import type { LonLat } from '../../src/map/file/types';
import type { MapSources } from '../../src/map/worker/area';
import { handleTile } from '../../src/map/worker/displaytile';
import { handlePlace } from '../../src/map/worker/settlement';
import { WalkTours } from '../../src/map/worker/walktours';

/** The first seed. Seed 812 gives a line coordinates beyond the largest safe integer, which could hang the worker. */
const FIRST = 800;
const FILES = 300;
const LONGEST_MS = 5000;

const [lon, lat] = [17.62, 47.05];
const at = (east: number, north: number): LonLat => [lon + east / 1e5, lat + north / 1e5].map(sixDecimals) as LonLat;
const sixDecimals = (degrees: number) => Math.round(degrees * 1e6) / 1e6;

const line = (tags: WayFeature['tags'], ...ring: LonLat[]): WayFeature => ({ tags, rings: [ring], area: false });
const square = (tags: WayFeature['tags'], x: number, y: number, size: number): WayFeature => ({
  ...line(tags, at(x, y), at(x + size, y), at(x + size, y + size), at(x, y + size), at(x, y)),
  area: true,
});

/** A village with crossing streets, houses, a pond and a shore. */
const village: Country = {
  code: 'hu',
  language: 'hu',
  start: [lon, lat],
  bounds: { minLat: 47.045, maxLat: 47.055, minLon: 17.615, maxLon: 17.625 },
  points: [{ at: at(10, 10), tags: { place: 'village' }, name: 'Falu' }],
  ways: [
    ...[-300, -150, 0, 150, 300].flatMap((to) => [
      { ...line({ highway: 'residential' }, at(to, -400), at(to, 0), at(to, 400)), name: `${to}` },
      line({ highway: 'footway' }, at(-400, to), at(0, to), at(400, to)),
      square({ building: 'yes', height: 7 }, to + 20, 20, 30),
    ]),
    square({ natural: 'water' }, -120, -120, 90),
    line({ natural: 'coastline' }, at(450, -600), at(440, 0), at(450, 600)),
  ],
  isSea: () => false,
};

const whole = encodeCountry(village, { comment: '', createdBy: 'test', created: 0 });

/** The same damage for the same seed: changed bytes, huge numbers, a file cut short. */
function damaged(seed: number): Uint8Array {
  const random = rng(seed);
  const bytes = Uint8Array.from(whole);
  for (let n = roll([1, 12], random); n > 0; n--) {
    const place = roll([24, bytes.length - 1], random);
    bytes[place] = roll([0, 0xff], random);
    if (random() < 0.6) continue;
    // If a line's points are stored here, the line now has two points, the first of them very far away.
    bytes[place] = 2;
    bytes.fill(roll([0x80, 0xff], random), place + 1, place + roll([2, 9], random));
  }
  return random() < 0.1 ? bytes.slice(0, roll([0, bytes.length], random)) : bytes;
}

/** Runs `work`, which may also refuse a damaged file by throwing an error. */
function tries<T>(work: () => T): T | undefined {
  try {
    return work();
  } catch (error) {
    expect(error).toBeInstanceOf(Error);
    return undefined;
  }
}

/** What the worker does for a player who stands in the village. */
function play(bytes: Uint8Array): void {
  const map = tries(() => new MapFile({ size: bytes.length, readSync: (from, n) => bytes.slice(from, from + n) }));
  if (!map) return;
  const maps: MapSources = new Map([['hu', { map, info: { code: 'hu', bbox: village.bounds } }]]);
  for (const z of [14, 9]) {
    const [x, y] = [lon2tileX(lon, z), lat2tileY(lat, z)];
    tries(() => handleTile(maps, { id: 1, type: 'tile', z, x, y, dz: z === 14 ? 17 : z }));
  }
  tries(() => handlePlace(maps, { lon, lat }));
  tries(() => new WalkTours(maps).handleWalk({ lon, lat }));
}

test('no damage to a map file keeps the worker busy for ever', () => {
  const hung: number[] = [];
  for (let seed = FIRST; seed < FIRST + FILES; seed++) {
    const bytes = damaged(seed);
    // Code that never returns can only be ended by the time-out of `vm`, which needs a script of its own.
    try {
      runInNewContext('play()', { play: () => play(bytes) }, { timeout: LONGEST_MS });
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ERR_SCRIPT_EXECUTION_TIMEOUT') throw error;
      hung.push(seed);
    }
  }
  expect(hung).toEqual([]);
});
