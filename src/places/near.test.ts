import { expect, test } from 'vitest';
import { Projection, R_LON } from '../map/earth/geo';
import { helyKozel, metersAway } from './near';
import { standAt } from './testing';

/** The map of a tall country, true in its middle. */
const proj = new Projection(-36.7, -71);
const at = (lat: number) => ({ x: 0, z: proj.z(lat) });

test.each([
  ['in the middle', -36.7],
  ['in the far south', -53.2],
  ['in the far north', -18.5],
])('%s, the distance to a place is right, even over 2000 km', (_, home) => {
  standAt(at(home), proj);
  const away = [49, 51, 2_000_000].map((metres) => {
    const place = at(home + metres / R_LON);
    return [Math.round((metersAway(place) / metres) * 100), helyKozel(place)];
  });
  expect(away).toEqual([
    [100, true],
    [100, false],
    [100, false],
  ]);
});
