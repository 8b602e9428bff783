import { expect, test, vi } from 'vitest';
import { setViewer, type Viewer } from '../../view/live';
import { face } from './face';
import type { PixelPoint } from './sight';

const world = vi.hoisted((): { marks: PixelPoint[] } => ({ marks: [] }));
vi.mock('./marks', () => ({ shownMarks: () => world.marks }));

const dice = (seed: number): number => (Math.sin(seed) * 1e4) % 1;

/** Pins as dense as in the middle of a town. */
const TOWN = Array.from({ length: 600 }, (_, i) => ({ x: 200 * dice(i), y: 4000 * dice(i + 0.5) - 4000 }));

test('on a walk through a town the player’s face seldom changes sides, and face and name are seldom hidden', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  setViewer({ moving: false, scene: { markerSpot: { x: 0, y: 0 } } } as unknown as Viewer);
  const sides: number[] = [];
  const classList = { toggle: (_: string, left: boolean) => sides.push(left ? -1 : 1) };
  vi.stubGlobal('document', { getElementById: () => ({ classList }) });
  const hidden = { face: 0, name: 0 };
  for (let walked = 0; walked < 8000; walked += 2) {
    world.marks = TOWN.map(({ x, y }) => ({ x, y: y + walked }));
    vi.advanceTimersByTime(1000);
    face.avoidPins();
    const pins = world.marks.map(({ x, y }) => ({ aside: x * (sides.at(-1) ?? 0), up: -y }));
    if (pins.some(({ aside, up }) => Math.hypot(aside - 26, up - 26) < 12)) hidden.face += 1;
    if (pins.some(({ aside, up }) => aside > 20 && aside < 86 && Math.abs(up - 78) < 12)) hidden.name += 1;
  }
  vi.useRealTimers();
  // If the face always chose the freer side, it would change sides 70 times.
  expect(sides.length).toBeLessThan(40);
  expect(hidden.face / 4000).toBeLessThan(0.01);
  expect(hidden.name / 4000).toBeLessThan(0.1);
});
