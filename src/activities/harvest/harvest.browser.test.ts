/*
 * Plays the harvest through the page, from the field's card to the wheat in the bag, while the
 * tests move time on themselves. A helper opens a new field and starts, another waits for the gold
 * and swings; then a test finishes, closes the card or lets the time run out. Wheat is compared
 * with the count from before, so what the bag already holds doesn't matter.
 */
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

let field: MapPlace;
const bar = () => shown('#aratas-sav')?.textContent;

/** Begins in a field that nobody has been to. */
function start(): void {
  field = visit('farmland');
  press('#aratas-sav-gomb');
  press('.game-pad .main-button');
}

const swings = () => shown('.swing-meter')?.querySelectorAll('.stamp').length;

/**
 * Reads the first number of the marker's transform; 50 is the middle. Without a marker it is NaN,
 * and the answer is false.
 */
const isGold = () => Math.abs(Number(/[\d.]+/.exec(shown('.marker')?.style.transform ?? '')?.[0]) - 50) < 6;

function finger(type: string, clientX: number, clientY = 0): void {
  // These events don't bubble, so they are sent to the stage itself. They all have the default
  // pointer id, 0, as moves of one finger.
  shown('.game-stage')?.dispatchEvent(new PointerEvent(type, { clientX, clientY }));
}

function swipe(): void {
  finger('pointerdown', 0);
  finger('pointermove', 200);
  finger('pointerup', 200);
}

/** Swings in the gold until so many rows are reaped. */
function reap(rows: number): void {
  // `done` rises only after a swing, not with each step of 20 ms.
  for (let done = 0; done < rows;) {
    passTime(20);
    if (!isGold()) continue;
    // Keys and swipes take turns, so that both ways to swing are tried.
    if (done % 2) swipe();
    else window.dispatchEvent(new KeyboardEvent('keydown', { key: ' ' }));
    done += 1;
    passTime(400);
  }
}

playByClock();

test('a whole field gives its wheat once, and no other that day', () => {
  const before = count('buza');
  start();
  expect(screenLocked()).toBe(true);
  reap(10);
  passTime(1000);
  press('.game-pad .main-button');
  expect([shown('.trial-result')?.dataset.mark, count('buza') - before]).toEqual(['★', 6]);
  press('.trial-result .main-button');
  expect([bar(), screenLocked(), count('buza') - before]).toEqual(['harvest.done', false, 6]);
});

test.each([
  ['just after the last row keeps its wheat', 10, 6],
  ['in the middle gives none, and the field is used up', 9, 0],
])('a card closed %s', (_, rows, wheat) => {
  const before = count('buza');
  start();
  reap(rows - 1);
  // The last swing is made here and not by `reap`, which would let another 400 ms pass before the
  // card closes.
  while (!isGold()) passTime(20);
  swipe();
  expect(count('buza')).toBe(before);
  closePoiPopup();
  // The same field again: its bar must say that it is used up, even where no wheat was given.
  showPoiPopup(field);
  expect([count('buza') - before, bar()]).toEqual([wheat, 'harvest.done']);
});

test.each([
  ['no row', 0, '✕', 0],
  ['some rows', 3, '★', 1],
])('when the time is up after %s', (_, rows, mark, wheat) => {
  const before = count('buza');
  start();
  reap(rows);
  passTime(32_000);
  press('.game-pad .main-button');
  expect([shown('.trial-result')?.dataset.mark, count('buza') - before]).toEqual([mark, wheat]);
});

test('one press swings once at most, and only sideways, far and fast enough', () => {
  start();
  finger('pointerdown', 0);
  // The first move is too short, the second too slanted, and the third comes too late in the same
  // press.
  finger('pointermove', 20);
  finger('pointermove', 200, 180);
  expect(swings()).toBe(0);
  passTime(900);
  finger('pointermove', 300);
  expect(swings()).toBe(0);
  finger('pointerdown', 0);
  finger('pointermove', 200);
  vi.advanceTimersByTime(400);
  // The finger goes back and forth without being lifted, which must not count as a second swing.
  finger('pointermove', 0);
  finger('pointermove', 400);
  expect(swings()).toBe(1);
});
