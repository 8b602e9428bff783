import { afterEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { count } from '../../game/bag/inventory';
import { player } from '../../game/player/player';
import { screenLocked, showPoiPopup } from '../../places/card/card';
import { spot, standAt } from '../../places/testing';
import { wireMapFront } from '../../quests/front/mapfront';
import { wireActivities } from '../activities';
import { passTime, playByClock } from '../testing';

vi.mock(import('../../foundation/client/auth'), { spy: true });
wireMapFront();
wireActivities();
playByClock();

let places = 0;
const shown = (selector: string) => document.querySelector<HTMLElement>(`#poi-popup ${selector}`);
const state = () => shown('#poi-screen')?.dataset.horg;
const log = () => shown('.game-foot [role="status"]')?.textContent;
const isOver = () => log()?.includes('fish.dayDone');
const point = (type: string, pointerId = 0) =>
  shown('.thumb-button')?.dispatchEvent(new PointerEvent(type, { pointerId, cancelable: true }));
const tension = () => Number(/[\d.]+/.exec(shown('.marker')?.style.transform ?? '')?.[0]);
const caught = () => Object.keys(CONFIG.fishing.fish).reduce((sum, fish) => sum + count(fish), 0);

function waitFor(...states: string[]): void {
  for (let i = 0; i < 2000 && !states.includes(state() ?? ''); i++) passTime(20);
  expect(states).toContain(state());
}

function tap(): void {
  point('pointerdown');
  point('pointerup');
}

/** Starts at a lake where nobody has fished, and throws the float out. */
function cast(): void {
  places += 1;
  standAt({ x: 0, z: 0 });
  showPoiPopup({ ...spot, lat: 47 + places / 100, id: `lake${places}`, type: 'lake', siege: false });
  shown('#horgaszat-sav-gomb')?.click();
  shown('.game-pad .main-button')?.click();
  tap();
  waitFor('var');
}

/** Strikes and keeps the needle near the middle, by pressing and letting go. */
function reelIn(): void {
  waitFor('kapas');
  point('pointerdown');
  for (let last = 50; state() === 'faraszt';) {
    const at = tension();
    point(at + 12 * (at - last) < 50 ? 'pointerdown' : 'pointerup');
    last = at;
    passTime(20);
  }
}

const escape = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));

afterEach(() => void (CONFIG.fishing.nibbles = [0, 2]));

test('the way to a distant lake is paid once for each trip begun', () => {
  standAt({ x: 5000, z: 0 });
  showPoiPopup({ ...spot, id: 'distant', type: 'lake', siege: false });
  const { elixir } = player;
  const paid = ['#horgaszat-sav-gomb', '#horgaszat-sav-yes', '#poi-back', '#horgaszat-sav-gomb'].map((button) => {
    shown(button)?.click();
    return elixir - player.elixir;
  });
  expect(paid[1]).toBeGreaterThan(0);
  expect(paid[3]).toBe(paid[1]);
  const card = document.getElementById('poi-popup');
  shown('.game-pad .main-button')?.click();
  escape();
  expect(card?.hidden).toBe(false);
  for (const button of ['.fish-stop', '#horgaszat-sav-gomb']) shown(button)?.click();
  expect(shown('#horgaszat-sav-yes')).not.toBeNull();
  // The game has used up the paid journey, so Escape may close the card.
  escape();
  expect(card?.hidden).toBe(true);
});

test.each<[string, () => void]>([
  ['korai', tap],
  [
    'csipkedes',
    () => {
      // By then the nibble has come, and the bite has not.
      passTime(2100);
      tap();
    },
  ],
  ['kesett', () => waitFor('kapas')],
  [
    'szakadt',
    () => {
      waitFor('kapas');
      // The key is held from the strike on.
      window.dispatchEvent(new KeyboardEvent('keydown', { key: ' ' }));
    },
  ],
  [
    'szakadt',
    () => {
      waitFor('kapas');
      point('pointerdown');
      // A raindrop touches the button, too.
      point('pointerdown', 1);
      point('pointerup', 1);
      passTime(20);
      // The palm touches the button that leaves.
      shown('.fish-stop')?.click();
    },
  ],
  [
    'kiakadt',
    () => {
      waitFor('kapas');
      point('pointerdown');
      passTime(20);
      point('pointerup');
      // The thumb lifts, and the palm touches the button that leaves.
      shown('.fish-stop')?.click();
    },
  ],
])('losing a fish by "%s" shows the reason and allows a new cast', (why, play) => {
  CONFIG.fishing.wait = [3, 3];
  CONFIG.fishing.nibbles = why === 'csipkedes' ? [1, 1] : [0, 0];
  const before = caught();
  cast();
  play();
  waitFor('elment');
  tap();
  expect([log(), caught() - before]).toEqual([`fish.lost.${why}`, 0]);
  passTime(350);
  tap();
  expect(state()).toBe('repul');
});

test('each fish is the player’s at once, three a day, and the player may leave at any moment', () => {
  const before = caught();
  cast();
  expect(screenLocked()).toBe(false);
  // Enter would strike too early, but not on the button that leaves.
  shown('.fish-stop')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  expect(state()).toBe('var');
  const height = shown('.game-stage')?.clientHeight;
  for (let tries = 0; !isOver() && tries < 40; tries++) {
    reelIn();
    const end = state();
    if (end === 'kifogva') passTime(900);
    tap();
    expect(state()).toBe(end);
    passTime(500);
    if (!isOver()) {
      tap();
      waitFor('var');
    }
  }
  expect(caught() - before).toBe(3);
  expect(shown('.game-stage')?.clientHeight).toBe(height);
  shown('.fish-stop')?.click();
  expect(shown('#horgaszat-sav')?.textContent).toBe('fish.done');
});
