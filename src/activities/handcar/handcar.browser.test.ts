import { expect, test, vi } from 'vitest';
import { count } from '../../game/bag/inventory';
import { closePoiPopup, screenLocked, showPoiPopup } from '../../places/card/card';
import type { MapPlace } from '../../places/types';
import { wireMapFront } from '../../quests/front/mapfront';
import { wireActivities } from '../activities';
import { passTime, playByClock, press, shown, visit } from '../testing';

vi.mock(import('../../foundation/client/auth'), { spy: true });
wireMapFront();
wireActivities();

const STEP_MS = 60;

let station: MapPlace;
const bar = () => shown('#hajtany-sav')?.textContent;

/** Starts the chase at a station where nobody has played yet. */
function start(): void {
  station = visit('station');
  press('#hajtany-sav-gomb');
  press('.game-pad .main-button');
}

const touch = (type: string, clientY: number) =>
  shown('.race-stage')?.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX: 50, clientY }));

/** Strokes by a key of the keyboard, a swipe, or the key on the display. */
const WAYS: ((isDown: boolean) => void)[] = [
  (isDown) => window.dispatchEvent(new KeyboardEvent('keydown', { key: isDown ? 's' : 'ArrowUp' })),
  (isDown) => {
    touch('pointerdown', 200);
    // One swipe is one stroke, however long it gets.
    for (const far of [100, 180]) touch('pointermove', isDown ? 200 + far : 200 - far);
    touch('pointerup', 200);
  },
  () => shown('.pump.golden')?.dispatchEvent(new PointerEvent('pointerdown')),
];

/** Pumps in time, and follows the wagon, until the chase is over. Returns the announcements of switches ahead. */
function pump(): string[] {
  const told: string[] = [];
  const words = shown('.game-words');
  const watcher = new MutationObserver(() => {});
  if (words) watcher.observe(words, { childList: true });
  for (let i = 0; i < 1000 && shown('.race-keys'); i++) {
    passTime(STEP_MS, STEP_MS);
    const called = watcher.takeRecords().length > 0 ? words?.textContent : undefined;
    if (called === 'handcar.switch.ahead' || called === 'handcar.switch.fine') told.push(called);
    if (shown('.points.golden')) shown('.points')?.dispatchEvent(new PointerEvent('pointerdown'));
    const due = shown('.pump.golden');
    if (due) WAYS[i % WAYS.length]?.(due === shown('.pump'));
  }
  return told;
}

playByClock();

test('a caught wagon gives its ore once, and there is no other that day', () => {
  const before = count('ercko');
  start();
  expect(screenLocked()).toBe(true);
  const told = pump();
  // Each switch is announced once.
  expect(told.length).toBeGreaterThan(0);
  expect(told.length).toBeLessThanOrEqual(3);
  passTime(1000);
  press('.game-pad .main-button');
  expect(shown('.trial-result')?.dataset.mark).toBe('★');
  // A stroke that counted twice would have been a fault.
  expect(shown('.trial-result')?.textContent).toContain('handcar.perfect');
  const got = count('ercko') - before;
  expect(got).toBeGreaterThanOrEqual(3);
  press('.trial-result .main-button');
  expect([bar(), screenLocked(), count('ercko') - before]).toEqual(['handcar.done', false, got]);
});

test.each([
  ['escapes', '✕', () => passTime(12_000, STEP_MS)],
  ['is left', undefined, closePoiPopup],
])('a wagon that %s closes the station for an hour', (_, mark, end) => {
  start();
  end();
  passTime(1000);
  press('.game-pad .main-button');
  expect(shown('.trial-result')?.dataset.mark).toBe(mark);
  showPoiPopup(station);
  expect(bar()).toBe('handcar.closed');
  vi.advanceTimersByTime(3_600_000);
  showPoiPopup(station);
  expect(bar()).toBe('handcar.enter');
});
