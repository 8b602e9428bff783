/*
 * Drives the stage's base class in a real browser through a bare subclass, and reads the result
 * from call counts and canvas pixels. The tests script how each picture arrives by giving `kepBe`
 * one-off answers, which `load` uses up in the order of its calls. They fake just the clock that
 * they want to steer, so promises and the other clocks run on as usual.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { kepBe } from './pictures';
import { Szinpad2D } from './szinpad2d';

// `spy` keeps the module's real code and wraps its exports, so `canvasOf` and the rest still work
// while a test can replace single answers of `kepBe`.
vi.mock(import('./pictures'), { spy: true });

const ground = { fy: 0.4, horizontCel: 0.4 };

class Probe extends Szinpad2D {
  drawn = 0;
  protected arrange(): void {}
  protected rajzol(): void {
    this.drawn += 1;
  }

  /**
   * Opens the protected `load` and drops the picture: the tests count the calls of `draw` or wait
   * for the sheet to lift.
   */
  add(draw: () => HTMLCanvasElement): void {
    this.load('', () => {}, draw);
  }
}

afterEach(() => void vi.useRealTimers());

test('a game goes by real time, with a cap, and its faults stop neither the picture nor the next step', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const warned = vi.spyOn(console, 'warn').mockReturnValue();
  const stage = new Probe(document.body.appendChild(element('div')), ground);
  const steps: number[] = [];
  stage.onFrame = (dt) => {
    steps.push(dt);
    throw new Error('a fault');
  };
  // The first step has no predecessor and takes the 0.05 passed in; later ones ignore it and
  // measure 0.1 s and 3 s, the latter cut to 0.25. Nothing awaits here, so the ResizeObserver
  // can't add a frame.
  for (const ms of [0, 100, 3000]) {
    vi.advanceTimersByTime(ms);
    stage.update(0.05);
  }
  expect(steps).toEqual([0.05, 0.1, 0.25]);
  expect([stage.drawn, warned.mock.calls.length]).toEqual([3, 3]);
  stage.dispose();
});

test('pictures painted in advance are repainted after a lost context', async () => {
  vi.mocked(kepBe).mockResolvedValueOnce(undefined);
  const host = document.body.appendChild(element('div'));
  const stage = new Probe(host, ground);
  const draw = vi.fn(() => element('canvas'));
  stage.add(draw);
  // A restored context repaints nothing until `load` has settled on what to paint, so the event
  // must wait for the first drawing.
  await expect.poll(() => draw.mock.calls.length).toBe(1);
  host.querySelector('canvas')?.dispatchEvent(new Event('contextrestored'));
  expect(draw).toHaveBeenCalledTimes(2);
  stage.dispose();
});

test('until each picture came or is drawn, the stage is an empty sheet', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const [land, tree] = [element('canvas'), element('canvas')];
  // Opaque black: its blue is 0, so the blue channel tells the landscape from the sheet.
  land.getContext('2d')?.fillRect(0, 0, 300, 150);
  // One picture fails to load, the other never arrives.
  vi.mocked(kepBe)
    .mockResolvedValueOnce(undefined)
    .mockReturnValueOnce(new Promise(() => {}));
  const host = document.body.appendChild(element('div'));
  // Must precede the constructor, which reads the colour once.
  host.style.setProperty('--sheet-deep', 'rgb(0 0 255)');
  const stage = new Probe(host, ground, 'land', () => land);
  stage.add(() => tree);
  const blue = () => {
    stage.update(0);
    return host.querySelector('canvas')?.getContext('2d')?.getImageData(0, 0, 1, 1).data[2];
  };
  await vi.advanceTimersByTimeAsync(200);
  expect(blue()).toBe(255);
  // 400 ms in all passes the 300 ms limit, so the second picture is drawn too. The fade then
  // follows `performance`, which isn't faked, hence the poll.
  await vi.advanceTimersByTimeAsync(200);
  await expect.poll(blue).toBe(0);
  stage.dispose();
});

test('the landscape fills the sides of a box that is wider than its stage, also after a resize', async () => {
  vi.mocked(kepBe).mockResolvedValueOnce(undefined);
  const land = element('canvas');
  const pen = land.getContext('2d') as CanvasRenderingContext2D;
  pen.fillStyle = 'red';
  pen.fillRect(0, 0, 300, 150);
  const host = document.body.appendChild(element('div'));
  host.style.cssText = 'position: relative; width: 600px; height: 200px';
  const stage = new Probe(host, ground, 'land', () => land);
  const [picture, sides] = host.querySelectorAll('canvas') as unknown as [HTMLCanvasElement, HTMLCanvasElement];
  // Set before the first frame measures the canvas, as the observer watches the host alone.
  picture.style.width = '400px';
  const pixel = (x: number) => sides.getContext('2d')?.getImageData(x, 2, 1, 1).data ?? [];
  /** The red near the box's edge, and how much of its middle is covered. */
  const look = () => {
    stage.update(0);
    return sides.hidden ? 'hidden' : [Number(pixel(1)[0]) > 99, pixel(sides.width / 2)[3]];
  };
  // The 600 px box gives 12 coarse pixels. The stage's 400 px leave a cleared gap of 400 - 4 * 50
  // = 200, which is pixels 4 to 7, so the middle one is transparent.
  await expect.poll(look).toEqual([true, 0]);
  // The new width counts once the observer has marked the size as stale; then 400 - 400 is below
  // `COARSE`.
  host.style.width = '400px';
  await expect.poll(look).toBe('hidden');
  stage.dispose();
});
