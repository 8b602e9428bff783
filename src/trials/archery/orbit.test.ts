import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { rng } from '../../foundation/rng';
import { wound } from '../chase/hunt';
import { score } from '../target/score';
import { type Aim, circle, offCentre, startOrbit, takeAim } from './orbit';

const { target, chase } = CONFIG.enemies;

test('a crosshair turns round at another distance each time and never leaps', () => {
  const swing = { ...target.orbit, wide: 1 };
  const random = rng(5);
  const orbit = startOrbit(swing, 'far', random);
  const aim: Aim = { x: 0, y: 0, nx: 0, ny: 0 };
  const mark = { x: 0, y: 0, rx: 1, ry: 1 };
  const off: number[] = [];
  for (let frame = 0; frame < 6000; frame++) {
    takeAim(aim, orbit, mark, 1);
    off.push(offCentre(aim));
    circle(orbit, swing, 1 / 60, random);
  }
  const turns = off.filter((r, i) => i > 0 && (r - (off[i - 1] ?? r)) * ((off[i + 1] ?? r) - r) < 0);
  expect(new Set(turns.map((r) => r.toFixed(4))).size).toBe(turns.length);
  expect(turns.length).toBeGreaterThan(20);
  expect(turns.every((r) => r <= 0.45 || (r >= 0.85 && r <= 1.15))).toBe(true);
  expect(Math.max(...off.map((r, i) => Math.abs(r - (off[i - 1] ?? r))))).toBeLessThan(0.01);
});

test.each([
  [1.001, undefined],
  [1, { damage: 3, critical: false }],
  [0.301, { damage: 3, critical: false }],
  [0.3, { damage: 5, critical: true }],
])('an arrow %d from the middle of the body', (off, hit) => {
  expect(wound(off, () => 0)).toEqual(hit);
  expect(chase.crit.center).toBe(0.3);
});

const at = (r: number, degrees = 0) => {
  const angle = (degrees * Math.PI) / 180;
  return score(r * Math.sin(angle), r * Math.cos(angle), target.rings);
};

test.each([
  [0.07, 50, 'bullseye'],
  [0.071, 25, 'bull'],
  [0.16, 25, 'bull'],
  [0.161, 20, 'single'],
  [0.54, 20, 'single'],
  [0.541, 60, 'triple'],
  [0.64, 60, 'triple'],
  [0.641, 20, 'single'],
  [0.9, 20, 'single'],
  [0.901, 40, 'double'],
  [1, 40, 'double'],
  [1.001, 0, 'rim'],
  [1.38, 0, 'rim'],
  [1.381, 0, 'miss'],
  [NaN, 0, 'miss'],
])('a shot %d above the middle is worth %d', (r, value, kind) => {
  expect(at(r)).toMatchObject({ value, kind });
});

test('the fields lie around the board as they are painted', () => {
  expect([-9.1, -8.9, 8.9, 9.1, 90, 180, 270].map((degrees) => at(0.3, degrees).value)).toEqual([
    5, 20, 20, 1, 6, 3, 11,
  ]);
});
