/*
 * Plays two timed activities through the real popup, a forest search and healing at a pharmacy, on
 * fake timers. Each test opens a place, clicks or lets time pass, then checks the inventory or
 * health together with the screen lock. Two kinds of time are told apart: advancing the timers
 * runs their callbacks, while setting the system time moves only the clock, as when a page sleeps.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { total } from '../game/bag/inventory';
import { player } from '../game/player/player';
import { closePoiPopup, screenLocked, showPoiPopup } from '../places/card/card';
import { registerFront } from '../places/card/screen';
import { hides, isPicked } from '../places/made/forage';
import { spot, standAt } from '../places/testing';
import type { ForagePlace, MapPlace } from '../places/types';
import { wireForaging } from './foraging/foraging';
import { healScreen } from './healing/screen';

wireForaging();
registerFront<MapPlace>('map', () => ({ title: 'front', render: (_, card) => card.push(healScreen()) }));
standAt(spot);

const point: ForagePlace = { ...spot, type: 'forage', key: 'f|forest|1|1|0|1', place: 'forest' };
const pharmacy: MapPlace = { ...spot, type: 'pharmacy', id: 'pharmacy', siege: false };

const press = (selector: string) => document.querySelector<HTMLElement>(`#poi-popup ${selector}`)?.click();
const sees = (selector: string) => document.querySelector(`#poi-popup ${selector}`) !== null;

function waitFor(selector: string): void {
  // Gives up after 400 simulated seconds, so a missing element fails the next check instead of
  // looping forever.
  for (let s = 0; s < 400 && !sees(selector); s++) vi.advanceTimersByTime(1000);
}

beforeEach(
  () => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout', 'Date'] }),
);
afterEach(() => {
  // The popup closes while the fake timers are still in place, so that whatever it clears is
  // cleared on the clock that started it.
  closePoiPopup();
  vi.useRealTimers();
});

test('a search can be left and taken up again, and gives each find once', () => {
  const all = hides(point);
  showPoiPopup(point);
  press('#forage-collect');
  vi.advanceTimersByTime(5000);
  expect([total(), screenLocked()]).toEqual([0, true]);
  waitFor('.search.shows');
  press('.buttons > button');
  // Time spent away from the search earns nothing: the one find made before leaving is still the
  // total.
  vi.advanceTimersByTime(400_000);
  expect([total(), screenLocked(), isPicked(point.key)]).toEqual([1, false, false]);

  press('#forage-collect');
  // Finds that came due while the page slept are shown one after another.
  vi.setSystemTime(Date.now() + 300_000);
  waitFor('.search.over');
  expect([total(), screenLocked(), isPicked(point.key)]).toEqual([all, false, true]);
  press('.buttons > button');
  expect(sees('.search')).toBe(false);
});

test('health comes back by the clock, also while the page sleeps', () => {
  player.set(0);
  showPoiPopup(pharmacy);
  vi.advanceTimersByTime(10_000);
  // Full health takes 300 seconds, so 10 seconds give a thirtieth, rounded down: 3 of 100.
  expect(player.hp).toBe(Math.floor(player.max / 30));
  // 10 + 138 + 2 = 150 seconds since opening, half of the 300.
  vi.setSystemTime(Date.now() + 138_000);
  vi.advanceTimersByTime(2000);
  expect([player.hp, screenLocked()]).toEqual([Math.floor(player.max / 2), true]);
  // Far beyond the full time: health stops at the maximum and the screen lock is released.
  vi.setSystemTime(Date.now() + 600_000);
  vi.advanceTimersByTime(2000);
  expect([player.hp, screenLocked(), sees('.heal.over')]).toEqual([player.max, false, true]);
});
