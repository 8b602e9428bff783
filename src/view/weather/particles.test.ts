import { expect, test } from 'vitest';
import { rng } from '../../foundation/rng';
import { fallBox, fallSpeed, Swarm, whatFalls } from './particles';

test.each([
  ['nothing from a dry sky', { rain: 0, snow: 0 }, 900, null],
  ['more rain the harder it rains', { rain: 0.55, snow: 0 }, 900, { snowy: false, kinds: 5, each: 127 }],
  ['rain when both are equal', { rain: 0.5, snow: 0.5 }, 900, { snowy: false, kinds: 5, each: 122 }],
  ['snow', { rain: 0, snow: 0.3 }, 900, { snowy: true, kinds: 3, each: 164 }],
  ['all there may be in a blizzard', { rain: 0, snow: 1 }, 900, { snowy: true, kinds: 3, each: 300 }],
  ['a few of each kind at least', { rain: 0.1, snow: 0 }, 30, { snowy: false, kinds: 5, each: 20 }],
])('there falls %s', (_, weather, most, falling) => expect(whatFalls(weather, most)).toEqual(falling));

test('the box grows with the distance of the camera, within limits', () => {
  expect([40, 1000, 5000].map(fallBox)).toEqual([60, 900, 3000]);
});

test('an unknown or absent wind blows gently, a known one at least a little', () => {
  const [none, unknown, faint, light, usual] = [0, undefined, 1, 2, 8].map((wind) => fallSpeed(1, false, wind).drift);
  expect([none, unknown]).toEqual([usual, usual]);
  expect(faint).toBe(light);
});

test('what the wind carries out in the east comes back in the west at the same height', () => {
  const swarm = new Swarm(50, rng(1));
  const before = swarm.positions;
  swarm.step(0, 0, 100, 0, 0);
  const heights = before.filter((_, i) => i % 3 === 1);
  for (let i = 0; i < 20; i++) swarm.step(0, 0.1, 100, 0, 0);
  expect(swarm.positions.filter((_, i) => i % 3 === 1)).toEqual(heights);
  expect(swarm.positions.every((metres, i) => i % 3 === 1 || Math.abs(metres) <= 80)).toBe(true);
});

test('what reaches the ground starts again at the top', () => {
  const swarm = new Swarm(50, rng(1));
  swarm.step(2, 0, 100, 0, 0);
  expect(swarm.positions.filter((_, i) => i % 3 === 1).every((height) => height === 100)).toBe(true);
});
