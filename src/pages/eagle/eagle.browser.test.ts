import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { announce } from '../../foundation/events';
import { add, clear } from '../../game/eagle/eagle';
import { wireEagle } from './eagle';

const near = vi.hoisted(() => [{ type: 'church', name: '<i>Dom</i>', x: 0, z: 0, lon: 19, lat: 47 }]);
vi.mock('../../places/eagle/eagle', async (original) => ({ ...(await original<object>()), eagleNearest: () => near }));
vi.mock('../../places/pins/pins', () => ({ poiAllowed: () => true }));

const account = vi.hoisted(() => ({ signedIn: true }));
vi.mock('../../foundation/client/auth', async (original) => ({
  ...(await original<object>()),
  isLoggedIn: () => account.signedIn,
}));

const MINUTE = 60_000;
const part = (id: string) => document.getElementById(id);
const opener = () => part('eagle-btn');

beforeEach(() => {
  vi.useFakeTimers();
  clear();
});
afterEach(() => void vi.useRealTimers());

test('the eagle stays for its hour, with one timer, and its window outlives it', () => {
  wireEagle();
  expect([opener()?.hidden, vi.getTimerCount()]).toEqual([true, 0]);
  add(1);
  expect([opener()?.hidden, opener()?.className, vi.getTimerCount()]).toEqual([false, '', 1]);
  vi.advanceTimersByTime(55 * MINUTE + 100);
  expect([opener()?.className, vi.getTimerCount()]).toEqual(['soon', 1]);

  opener()?.click();
  const list = part('eagle-list');
  expect(list?.querySelector('strong')?.textContent).toBe('<i>Dom</i>');
  vi.advanceTimersByTime(4 * MINUTE);
  expect([part('eagle-left')?.textContent, part('eagle-list')]).toEqual(['0:01:00eagle.left', list]);
  vi.advanceTimersByTime(MINUTE);
  expect([part('eagle-left')?.textContent, part('eagle-list'), opener()?.hidden]).toEqual([
    '—eagle.expired',
    null,
    true,
  ]);
  expect(vi.getTimerCount()).toBe(0);
});

test('after a sleep of the phone, while its timers stood still, the eagle is gone', () => {
  add(1);
  vi.setSystemTime(Date.now() + 61 * MINUTE);
  const hidden = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  hidden.mockRestore();
  expect(opener()?.hidden).toBe(false);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(opener()?.hidden).toBe(true);
});

test('the eagle’s button and window hide while signed out', () => {
  add(1);
  opener()?.click();
  const shown = (signedIn: boolean) => {
    account.signedIn = signedIn;
    announce('kestrine:auth');
    return [opener()?.hidden, part('eagle-popup')?.hidden];
  };
  expect([shown(true), shown(false), shown(true)]).toEqual([
    [false, false],
    [true, true],
    [false, true],
  ]);
});
