import { beforeAll, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { setViewer, type Viewer } from '../../view/live';
import { bubbleAt } from './bubble';
import { forgetTravel, updateHeadingUp, wireCompass } from './compass';
import { wirePicking } from './picking';

const map = document.createElement('div');
const cam = { yaw: 0, yawT: 0, setYaw: vi.fn((yaw: number) => void (cam.yawT = yaw)) };
const pick = vi.fn().mockReturnValue({ feature: { properties: { g: 'roads', s: 'path' } } });

beforeAll(() => {
  CONFIG.ui.featureInfo = true;
  document.body.append(map);
  setViewer({ cam, scene: { container: map, pick } } as unknown as Viewer);
  wirePicking();
  wireCompass();
});

const point = (type: string, clientX: number) => map.dispatchEvent(new PointerEvent(type, { clientX, bubbles: true }));
const drag = (pixels: number) => {
  point('pointerdown', 100);
  point('pointerup', 100 + pixels);
};
const compass = () => document.getElementById('hud-compass');
const named = () =>
  document.getElementById('feature-info')?.hidden === false && document.getElementById('info-body')?.textContent;
const walkTo = (lon: number, lat: number) => updateHeadingUp({ heading: null, speed: 1.2 }, { lon, lat });
const turnPhone = (alpha: number) =>
  window.dispatchEvent(new DeviceOrientationEvent('deviceorientationabsolute', { absolute: true, alpha }));

test('the view doesn’t sway on a straight walk, though the positions do', () => {
  for (let step = 0; step < 9; step += 1) {
    walkTo(19 + (step % 2) * 0.00001, 47 + step * 0.0001);
  }
  expect(cam.setYaw).not.toHaveBeenCalled();
});

test('a walk to the east turns the view, and whoever is then put elsewhere has north at the top', () => {
  walkTo(19.01, 47.0008);
  expect(cam.yawT).toBeLessThan(-0.1);
  forgetTravel();
  walkTo(17.62, 46);
  expect(cam.yawT).toBe(0);
  cam.setYaw.mockClear();
});

test('the compass lets the view follow the phone until a hand moves the map', async () => {
  turnPhone(90);
  expect(cam.setYaw).not.toHaveBeenCalled();
  compass()?.click();
  await expect.poll(() => compass()?.classList).toContain('active');
  turnPhone(90);
  expect(cam.setYaw.mock.lastCall?.[0]).toBeCloseTo(Math.PI / 2);
  turnPhone(89.9);
  expect(cam.setYaw).toHaveBeenCalledTimes(1);
  drag(6);
  expect(compass()?.classList).toContain('active');
  drag(7);
  expect(compass()?.classList).not.toContain('active');
});

test('a tap names what it hits, a long press nothing', async () => {
  document.getElementById('info-close')?.click();
  point('pointerdown', 100);
  await new Promise((done) => setTimeout(done, 450));
  point('pointerup', 100);
  expect(named()).toBe(false);
  drag(0);
  expect(named()).toBe('group.roads');
  document.getElementById('info-close')?.click();
  expect(named()).toBe(false);
});

test.each([
  ['beside the pointer', 50, 60, { left: 62, top: 72 }],
  ['inside the right and the lower edge', 390, 790, { left: 140, top: 650 }],
])('the bubble stands %s', (_, x, y, place) => expect(bubbleAt(x, y, { width: 400, height: 800 })).toEqual(place));
