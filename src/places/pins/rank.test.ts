/*
 * Feeds `rankPoi` rows of places along the x axis with the focus at 0, so the size of a place's x
 * is also its distance from the focus. The player stands there too unless a test moves the marker.
 */
import { expect, test } from 'vitest';
import { rankPoi, type Ranked } from './rank';

const RULES = { claimable: 60, boards: 8, wells: 6, extras: 12, near: 50, chests: 2000 };
/**
 * Only these types get an `id`, which puts them in the claimable budget.
 */
const MAP_TYPES = ['church', 'forest'];

/** Places in a row, a metre apart, so many metres to the east. */
const row = (type: string, n: number, from: number): Ranked[] =>
  Array.from({ length: n }, (_, i) => ({
    type,
    x: from + i,
    z: 0,
    [MAP_TYPES.includes(type) ? 'id' : 'key']: `${type}${from + i}`,
  }));

const rank = (places: Ranked[], marker = 0) => rankPoi(places, { x: 0, z: 0 }, { x: marker, z: 0 }, RULES);

// In the second row the churches from -10 to 50 are all in reach, so 61 get pins despite the
// budget of 60, and 51 is refused. In the third, 51 are in reach and nine more fit, up to 108.
test.each<[string, Ranked[], [type: string, n: number, furthest?: number]]>([
  ['sixty places of the map', row('church', 70, 100), ['church', 60, 159]],
  ['as many as are in reach', row('church', 70, -10), ['church', 61, 50]],
  ['those in reach count too', [...row('church', 51, 0), ...row('church', 20, 100)], ['church', 60, 108]],
  ['six wells', row('well', 9, 100), ['well', 6, 105]],
  ['eight boards', row('board', 9, 100), ['board', 8, 107]],
  ['twelve others together', [...row('forage', 8, 100), ...row('custom', 8, 110)], ['custom', 4, 113]],
  ['others take no pin from map places', [...row('forage', 99, 51), ...row('church', 70, 200)], ['church', 60, 259]],
  ['a board among the places', [...row('church', 59, 100), ...row('board', 1, 900)], ['board', 1, 900]],
  ['no board beyond the places', [...row('church', 60, 100), ...row('board', 1, 900)], ['board', 0, undefined]],
  ['no well beyond the places', [...row('church', 60, 100), ...row('well', 1, 160)], ['well', 0, undefined]],
  ['a chest from afar', [...row('forage', 12, 100), ...row('treasure', 1, 2000)], ['treasure', 1, 2000]],
  ['no chest from further', [...row('forage', 12, 100), ...row('treasure', 1, 2001)], ['treasure', 0, undefined]],
])('pins: %s', (_, places, [type, n, furthest]) => {
  // The input is reversed, so the nearest places can't win merely by coming first.
  const shown = rank(places.toReversed()).filter((place) => place.type === type);
  expect([shown.length, shown.at(-1)?.x]).toEqual([n, furthest]);
});

test('what is around the player shows, wherever the view is', () => {
  const places = [...row('church', 60, 100), ...row('board', 1, 5000), ...row('forest', 2, 5049)];
  // The churches use up their budget of 60; the other three places show because they are at most
  // 50 metres from the player.
  expect(rank(places, 5000).slice(60)).toEqual([...row('board', 1, 5000), ...row('forest', 2, 5049)]);
});

test('of equally far places the name decides, not the tile that came first', () => {
  // All four lie 70 metres away, beyond the player's reach. Capitals sort before small letters.
  const ring = ['d', 'B', 'a', 'c'].map((id, i) => ({ type: 'church', id, x: i % 2 ? 70 : -70, z: 0 }));
  for (const places of [ring, ring.toReversed()])
    expect(
      rank(places)
        .map(({ id }) => id)
        .join(''),
    ).toBe('Bacd');
});
