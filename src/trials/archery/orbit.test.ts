import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { rng } from '../../foundation/rng';
import { type Aim, stepOrbit, offCentre, startOrbit, takeAim } from './orbit';

test('a crosshair turns round at another distance each time and never leaps', () => {
  const swing = { ...CONFIG.enemies.target.orbit, wide: 1 };
  const random = rng(5);
  const orbit = startOrbit(swing, 'far', random);
  const aim: Aim = { x: 0, y: 0, nx: 0, ny: 0 };
  const mark = { x: 0, y: 0, rx: 1, ry: 1 };
  const off: number[] = [];
  for (let frame = 0; frame < 6000; frame++) {
    takeAim(aim, orbit, mark, 1);
    off.push(offCentre(aim));
    stepOrbit(orbit, swing, 1 / 60, random);
  }
  const turns = off.filter((r, i) => i > 0 && (r - (off[i - 1] ?? r)) * ((off[i + 1] ?? r) - r) < 0);
  expect(new Set(turns.map((r) => r.toFixed(4))).size).toBe(turns.length);
  expect(turns.length).toBeGreaterThan(20);
  expect(turns.every((r) => r <= 0.45 || (r >= 0.85 && r <= 1.15))).toBe(true);
  expect(Math.max(...off.map((r, i) => Math.abs(r - (off[i - 1] ?? r))))).toBeLessThan(0.01);
});
