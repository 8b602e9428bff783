import { expect, test } from 'vitest';
import { SceneClock } from './clock';

/** How many milliseconds pass in the scene during `ms` real ones, in steps of 10. */
function pass(clock: SceneClock, ms: number): number {
  let passed = 0;
  for (let left = ms; left > 0; left -= 10) passed += 1000 * clock.step(0.01);
  return passed;
}

test('slow motion delays the scene by as much as announced', () => {
  const clock = new SceneClock();
  const lag = clock.lassit(1000, 0.22, 0.16);
  expect(lag).toBe(624);
  expect(pass(clock, 500)).toBeCloseTo(110);
  expect(clock.zoom).toBeCloseTo(0.16);
  expect(pass(clock, 1500)).toBeCloseTo(2000 - lag - 110, -1);
  expect(clock.zoom).toBe(0);
});

test('of two hit stops the longer one counts, and slow motion starts after it', () => {
  const clock = new SceneClock();
  clock.lassit(100, 0.5, 0);
  clock.hitStop(120);
  clock.hitStop(30);
  expect(pass(clock, 120)).toBe(0);
  expect(pass(clock, 60)).toBeCloseTo(30);
});
