import { expect, test, vi } from 'vitest';
import { count } from '../../game/bag/inventory';
import { player } from '../../game/player/player';
import { closePoiPopup, screenLocked, showPoiPopup } from '../../places/card/card';
import { spot, standAt } from '../../places/testing';
import type { MapPlace } from '../../places/types';
import { wireMapFront } from '../../quests/front/mapfront';
import { liveStage } from '../../stages/live';
import { wireActivities } from '../activities';
import { playByClock } from '../testing';

vi.mock(import('../../foundation/client/auth'), { spy: true });
wireMapFront();
wireActivities();

let places = 0;
let forest: MapPlace;
const shown = (selector: string) => document.querySelector<HTMLElement>(`#poi-popup ${selector}`);
const press = (selector: string) => shown(selector)?.click();
const bar = () => shown('#favagas-sav')?.textContent;

/** Opens a forest that nobody has been to, `away` metres from the player. */
function open(away = 0): void {
  places += 1;
  standAt({ x: away, z: 0 });
  forest = { ...spot, lat: 47 + places / 100, id: `forest${places}`, type: 'forest', siege: false };
  showPoiPopup(forest);
}

function start(): void {
  open();
  press('#favagas-sav-gomb');
  press('.play-pad .main-button');
}

/** Lets the game and its picture run by the page's clock. */
function pass(ms: number): void {
  for (let left = ms; left > 0; left -= 20) {
    vi.advanceTimersByTime(20);
    liveStage()?.update(0.02);
  }
}

/** Strikes in the gold, or far from it, until nothing more can be done. */
function chop(well: boolean): void {
  for (let i = 0; i < 3000 && !shown('.chop:disabled'); i++) {
    pass(20);
    const at = Number(/[\d.]+/.exec(shown('.marker')?.style.transform ?? '')?.[0]);
    if (well ? Math.abs(at - 50) < 6 : at < 10) {
      if (i % 2) shown('.battle-stage')?.dispatchEvent(new PointerEvent('pointerdown'));
      else window.dispatchEvent(new KeyboardEvent('keydown', { key: ' ' }));
    }
  }
}

playByClock();

test('a felled tree gives its wood once, and no other that day', () => {
  const before = count('tuzifa');
  start();
  expect(screenLocked()).toBe(true);
  chop(true);
  pass(3000);
  press('.play-pad .main-button');
  expect(shown('.trial-result')?.dataset.mark).toBe('★');
  const got = count('tuzifa') - before;
  expect(got).toBeGreaterThanOrEqual(3);
  press('.trial-result .main-button');
  expect([bar(), screenLocked(), count('tuzifa') - before]).toEqual(['wood.done', false, got]);
});

test('a tree that falls while the card closes is still the player’s', () => {
  const before = count('tuzifa');
  start();
  chop(true);
  expect(count('tuzifa')).toBe(before);
  closePoiPopup();
  expect(count('tuzifa')).toBeGreaterThan(before);
});

test.each([
  ['lost', '✕', () => chop(false)],
  ['left', undefined, closePoiPopup],
])('a run that is %s closes the forest for an hour', (_, mark, end) => {
  const before = count('tuzifa');
  start();
  end();
  pass(1000);
  press('.play-pad .main-button');
  expect(shown('.trial-result')?.dataset.mark).toBe(mark);
  showPoiPopup(forest);
  expect([bar(), count('tuzifa')]).toEqual(['wood.closed', before]);
  vi.advanceTimersByTime(3_600_000);
  showPoiPopup(forest);
  expect(bar()).toBe('wood.enter');
});

test('from afar the way costs elixir, after a question', () => {
  open(1200);
  const { elixir } = player;
  press('#favagas-sav-gomb');
  press('#favagas-sav-nem');
  expect([player.elixir, shown('.chop')]).toEqual([elixir, null]);
  press('#favagas-sav-gomb');
  press('#favagas-sav-igen');
  expect(player.elixir).toBe(elixir - 4);
  expect(shown('.play-pad')).not.toBeNull();
});
