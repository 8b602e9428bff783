import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import type { OpenedMaps } from '../../map/worker/messages';
import { findCountry } from './detect';
import { enterGame, setupShows, showSetup } from './setup';
import { canDraw } from './webgl';

const network = vi.hoisted(() => ({
  deliver: () => {},
  bring: () => new Promise<void>((resolve) => (network.deliver = resolve)),
}));

vi.mock('./game', () => ({ loadGame: () => network.bring().then(() => ({ startViewer: network.bring })) }));

beforeAll(() => void vi.useFakeTimers());
afterAll(() => void vi.useRealTimers());

test('a late part of the game causes a message, and is still used', async () => {
  const entered = enterGame({} as OpenedMaps);
  for (const _ of ['the map', 'its buttons']) {
    await vi.advanceTimersByTimeAsync(19_000);
    expect(setupShows()).toBe(false);
    await vi.advanceTimersByTimeAsync(1000);
    expect([setupShows(), document.getElementById('setup-msg')?.textContent]).toEqual([true, 'setup.lateerr.reload']);
    network.deliver();
    await vi.advanceTimersByTimeAsync(0);
    expect(setupShows()).toBe(false);
  }
  await entered;
});

test('a browser whose 3D comes back after a crash still gets a map', async () => {
  const ask = vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValueOnce(null);
  const answer = canDraw();
  await vi.runAllTimersAsync();
  expect([await answer, ask.mock.calls.length]).toEqual([true, 2]);
});

const offered = () => document.querySelectorAll('#setup-choice :is(button, option)').length;

test('the first screen waits for the list of a slow map host, and mends what it offers when that comes too late', async () => {
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockReturnValue();
  const list = new Promise<Response>((answer) => void setTimeout(() => answer(Response.json({ li: 2 ** 20 })), 8000));
  const ask = vi.spyOn(window, 'fetch').mockReturnValue(list);
  showSetup();
  await vi.advanceTimersByTimeAsync(5900);
  expect(offered()).toBe(0);
  await vi.advanceTimersByTimeAsync(2000);
  expect(offered()).toBeGreaterThan(CONFIG.maps.available.length);
  await vi.waitFor(() => expect(offered()).toBe(1));
  ask.mockRestore();
});

test('a country search ends without an answer or by a new search; later errors are ignored', async () => {
  const ask = vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockReturnValue();
  const tell = vi.fn();
  const refuse = (search: number) => ask.mock.calls[search]?.[1]?.({ code: 1 } as GeolocationPositionError);
  findCountry(tell);
  await vi.advanceTimersByTimeAsync(30_000);
  refuse(0);
  findCountry(tell);
  findCountry(tell);
  refuse(1);
  await vi.advanceTimersByTimeAsync(0);
  expect(tell).toHaveBeenCalledExactlyOnceWith();
});
