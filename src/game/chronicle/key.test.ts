import { expect, test } from 'vitest';
import { kanonikus, poiKey, type KeyedPlace } from './key';
import { mill, MILL } from './testing';

test.each<[string, KeyedPlace | null, string]>([
  ['a place of the map', mill, MILL],
  ['one without a name', { type: 'church', lon: 21, lat: 48 }, '|church|112971,-94187'],
  ['the origin', { type: 'x', name: 'O', lon: 19.507469999999998, lat: 47.1606395 }, 'O|x|0,0'],
  ['halves go up, and none is minus zero', { type: 'x', x: -2.5, z: -0.5 }, '|x|-2,0'],
  ['degrees that are a text count for none', { type: 'x', lon: '21' as never, lat: 48, x: 2.5, z: 7 }, '|x|3,7'],
  ['nothing known of where it is', { type: 'x' }, '|x|NaN,NaN'],
  ['no place', null, ''],
])('%s', (_, item, key) => expect(poiKey(item)).toBe(key));

test.each([
  ['five metres off', '|windmill|-35361,-37670', '|windmill|-35361,-37670'],
  ['six metres off', '|windmill|-35360,-37665', '|windmill|-35366,-37665'],
  ['another origin, and a bar in the name', 'Inn|Bar|pub|5,-6', 'Inn|Bar|pub|-35366,-37665'],
  ['no metres', 'Inn|pub|NaN,NaN', 'Inn|pub|NaN,NaN'],
])('a stored key: %s', (_, key, canonical) => {
  expect(kanonikus(key, mill.lon, mill.lat)).toBe(canonical);
  expect(kanonikus(key, null, mill.lat)).toBe(key);
});
