import { afterEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { Szinpad2D } from './szinpad2d';

class Probe extends Szinpad2D {
  drawn = 0;
  protected arrange(): void {}
  protected rajzol(): void {
    this.drawn += 1;
  }
}

afterEach(() => void vi.useRealTimers());

test('a game goes by real time, with a cap, and its faults stop neither the picture nor the next step', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const warned = vi.spyOn(console, 'warn').mockReturnValue();
  const stage = new Probe(document.body.appendChild(element('div')), { fy: 0.4, horizontCel: 0.4 });
  const steps: number[] = [];
  stage.onFrame = (dt) => {
    steps.push(dt);
    throw new Error('a fault');
  };
  for (const ms of [0, 100, 3000]) {
    vi.advanceTimersByTime(ms);
    stage.update(0.05);
  }
  expect(steps).toEqual([0.05, 0.1, 0.25]);
  expect([stage.drawn, warned.mock.calls.length]).toEqual([3, 3]);
  stage.dispose();
});
