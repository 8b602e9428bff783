import { expect, test } from 'vitest';
import type { LonLat } from '../../map/file/types';
import { csoportSzures, type Judged } from './csoport';

/** The position so many metres east and north of a fixed point. */
const at = (x: number, y: number): LonLat => [
  9.5 + x / (111_320 * Math.cos((47.1 * Math.PI) / 180)),
  47.1 + y / 110_574,
];

/** A place in a patch that reaches from `west` to `east` and is ten metres wide, with so many grid points. */
function place(type: string, x: number, [west, east]: [number, number], n: number): Judged {
  const [lon, lat] = at(x, 5);
  const ring = [at(west, 0), at(east, 0), at(east, 10), at(west, 10), at(west, 0)];
  return { type, lon, lat, folt: { rings: [ring], n, pts: [] } };
}

const pond = (x: number, type = 'lake') => place(type, x, [x - 5, x + 5], 0);
const lake = place('lake', 0, [0, 500], 3);

test.each<[string, Judged[], string]>([
  ['a lake, though one point of it is left', [lake], '+'],
  ['a pond', [pond(0)], '-'],
  ['three ponds in a row', [pond(0), pond(60), pond(120)], '+++'],
  ['ponds just close enough', [pond(0), pond(104.9), pond(209.8)], '+++'],
  ['ponds too far apart', [pond(0), pond(105.1), pond(210.2)], '---'],
  ['ponds too close together', [pond(0), pond(34), pond(68)], '---'],
  ['ponds just far enough apart', [pond(0), pond(36), pond(72)], '+++'],
  ['one pond from three tiles', [pond(0), pond(0), pond(0)], '---'],
  ['the halves of a pond', [place('lake', 0, [-40, 40], 1), place('lake', 70, [40, 100], 1)], '--'],
  ['a strip that touches the lake', [place('lake', 700, [514, 900], 0), lake], '++'],
  ['a strip beside the lake', [place('lake', 700, [516, 900], 0), lake], '-+'],
  ['an island of the lake', [place('lake', 300, [290, 310], 1), lake], '++'],
  ['a pond beyond the strip', [lake, place('lake', 700, [510, 900], 1), pond(800)], '+++'],
  ['woods and water never join', [pond(0), pond(60, 'forest'), pond(120), lake], '+-++'],
  ['a pond beyond the reach of the lake', [pond(-106), pond(0, 'forest'), lake], '--+'],
  ['types without a rule', [pond(0, 'park'), { type: 'church', lon: 9.5, lat: 47.1 }], '++'],
])('which places stay: %s', (_, places, stays) => {
  const kept = csoportSzures(places, { lake: 3, forest: 3, park: 1 }, 105);
  expect(places.map((item) => (kept.includes(item) ? '+' : '-')).join('')).toBe(stays);
});
