/*
 * Checks which source wins when the real weather, the server and the page's address disagree, with
 * real rain as the background against which snow or a storm shows.
 */
import { expect, test } from 'vitest';
import { conditionsInForce } from './inforce';

const real = { cloudCover: 0.4, rain: 0.5, snow: 0, fog: true, thunder: false, wind: 20, temperature: 3, code: 61 };

test.each([
  ['the real weather', null, null, real],
  ['what the server sets', 'snow', null, { rain: 0, snow: 0.8, fog: false, wind: 8, temperature: 3 }],
  ['the address before the server', 'snow', 'storm', { rain: 1, snow: 0, thunder: true, wind: 14 }],
  ['the real weather for an unknown ?weather', 'snow', 'hail', real],
] as const)('draws %s', (_, server, forced, drawn) => {
  expect(conditionsInForce({ real, server, forced })).toMatchObject(drawn);
});
