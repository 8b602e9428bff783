import { afterEach, expect, test, vi } from 'vitest';
import type { HapticsPlugin } from './bridge';
import { natHaptika, webVibration } from './vibration';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the app times the pauses of a rhythm, and a new one ends the old', () => {
  vi.useFakeTimers();
  const vibrate = vi.fn<HapticsPlugin['vibrate']>(() => Promise.reject(new Error('no motor')));
  const driver = natHaptika({ vibrate, impact: vi.fn(), notification: vi.fn() });
  driver.minta([0, 100, 50]);
  vi.advanceTimersByTime(99);
  expect(vibrate).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(vibrate).toHaveBeenCalledExactlyOnceWith({ duration: 50 });

  driver.minta([10, 100, 999]);
  driver.minta([20]);
  vi.runAllTimers();
  expect(vibrate.mock.calls.map(([{ duration }]) => duration)).toEqual([50, 10, 20]);
});

test('the browser vibrates only after the page was touched', () => {
  const vibrate = vi.fn<(pattern: VibratePattern) => boolean>();
  const userActivation = { hasBeenActive: false };
  const patterns = { kozepes: 35, siker: [25, 70, 45] };
  vi.stubGlobal('navigator', { vibrate, maxTouchPoints: 0 });
  expect(webVibration(patterns)).toBeNull();

  vi.stubGlobal('navigator', { vibrate, maxTouchPoints: 5, userActivation });
  const driver = webVibration(patterns);
  driver?.impact('eros');
  expect(vibrate).not.toHaveBeenCalled();
  userActivation.hasBeenActive = true;
  driver?.impact('eros');
  driver?.ertesites('hiba');
  driver?.minta([]);
  expect(vibrate.mock.calls).toEqual([[35], [[25, 70, 45]]]);
});
