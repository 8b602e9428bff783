import { expect, test, vi } from 'vitest';
import { setViewer, type Viewer } from '../../view/live';
import { Aside } from './aside';
import type { Spot } from './sight';

const world = vi.hoisted((): { marks: Spot[] } => ({ marks: [] }));
vi.mock('./marks', () => ({ shownMarks: () => world.marks }));

const dice = (seed: number): number => (Math.sin(seed) * 1e4) % 1;

/** Pins as dense as in the middle of a town. */
const TOWN = Array.from({ length: 600 }, (_, i) => ({ x: 200 * dice(i), y: 4000 * dice(i + 0.5) - 4000 }));

const SIDES = [8, -44].map((x) => ({ x, y: -44, w: 36, h: 36 }));

test('on a walk through a town the player’s face seldom changes sides, and is seldom hidden', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  setViewer({ moving: false, scene: { markerSpot: { x: 0, y: 0 } } } as unknown as Viewer);
  const sides: number[] = [];
  const face = new Aside(SIDES, ({ x }) => sides.push(x));
  let hidden = 0;
  for (let walked = 0; walked < 8000; walked += 2) {
    world.marks = TOWN.map(({ x, y }) => ({ x, y: y + walked }));
    vi.advanceTimersByTime(1000);
    face.look();
    const middle = (sides.at(-1) ?? 0) + 18;
    if (world.marks.some(({ x, y }) => Math.hypot(x - middle, y + 26) < 12)) hidden += 1;
  }
  vi.useRealTimers();
  // On the freer side at each moment it would change 70 times.
  expect(sides.length).toBeLessThan(40);
  expect(hidden / 4000).toBeLessThan(0.01);
});
