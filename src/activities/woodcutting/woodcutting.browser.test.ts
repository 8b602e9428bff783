import { expect, test, vi } from 'vitest';
import { count } from '../../game/bag/inventory';
import { player, xpForLevel } from '../../game/player/player';
import { closeMapPlace, closePoiPopup, screenLocked, showPoiPopup } from '../../places/card/card';
import type { MapPlace } from '../../places/types';
import { wireMapFront } from '../../quests/front/mapfront';
import { wireActivities } from '../activities';
import { passTime, playByClock, press, shown, visit } from '../testing';

vi.mock(import('../../foundation/client/auth'), { spy: true });
wireMapFront();
wireActivities();

let forest: MapPlace;
const bar = () => shown('#favagas-sav')?.textContent;

function start(): void {
  forest = visit('forest');
  press('#favagas-sav-gomb');
  press('.game-pad .main-button');
}

/** Strikes inside the gold zone, or far from it (`well`: false), until the run is over. */
function chop(well: boolean): void {
  for (let i = 0; i < 3000 && !shown('.thumb-button:disabled'); i++) {
    passTime(20);
    const at = Number(/[\d.]+/.exec(shown('.marker')?.style.transform ?? '')?.[0]);
    if (well ? Math.abs(at - 50) < 6 : at < 10) {
      if (i % 2) shown('.game-stage')?.dispatchEvent(new PointerEvent('pointerdown'));
      else window.dispatchEvent(new KeyboardEvent('keydown', { key: ' ' }));
    }
  }
}

playByClock();

test('a felled tree gives its wood once, and no other that day', () => {
  const before = count('tuzifa');
  start();
  expect(screenLocked()).toBe(true);
  const height = shown('.game-stage')?.clientHeight;
  player.addXp(xpForLevel(2) - 1, 'test');
  chop(true);
  passTime(500);
  expect(shown('.game-foot [role=status]')?.textContent).toBe('wood.falling');
  passTime(2500);
  expect(shown('.game-stage')?.clientHeight).toBe(height);
  press('.game-pad .main-button');
  expect(shown('.trial-result')?.dataset.mark).toBe('★');
  expect(shown('.gains')?.textContent).toContain('level.up');
  const got = count('tuzifa') - before;
  expect(got).toBeGreaterThanOrEqual(3);
  press('.trial-result .main-button');
  expect([bar(), screenLocked(), count('tuzifa') - before]).toEqual(['wood.done', false, got]);
});

function putPageAway(): void {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  hidden.mockRestore();
}

test.each([
  ['the card closes', closePoiPopup],
  ['the page is put away', putPageAway],
])('a tree that falls while %s still pays, and unlocks the game', (_, end) => {
  const before = count('tuzifa');
  start();
  chop(true);
  expect(count('tuzifa')).toBe(before);
  end();
  expect([count('tuzifa') > before, screenLocked()]).toEqual([true, false]);
});

test.each([
  ['lost', '✕', () => chop(false)],
  ['left', undefined, closePoiPopup],
])('a run that is %s closes the forest for an hour', (_, mark, end) => {
  const before = count('tuzifa');
  start();
  end();
  passTime(1000);
  press('.game-pad .main-button');
  expect(shown('.trial-result')?.dataset.mark).toBe(mark);
  showPoiPopup(forest);
  expect([bar(), count('tuzifa')]).toEqual(['wood.closed', before]);
  vi.advanceTimersByTime(3_600_000);
  showPoiPopup(forest);
  expect(bar()).toBe('wood.enter');
});

test('the way to a distant forest is paid once, after a question, even if losing the server closes the card', () => {
  forest = visit('forest', 1200);
  const { elixir } = player;
  press('#favagas-sav-gomb');
  press('#favagas-sav-no');
  expect([player.elixir, shown('.thumb-button')]).toEqual([elixir, null]);
  press('#favagas-sav-gomb');
  press('#favagas-sav-yes');
  expect(player.elixir).toBe(elixir - 4);
  expect(shown('.game-pad')).not.toBeNull();
  closeMapPlace();
  showPoiPopup(forest);
  press('#favagas-sav-gomb');
  expect(player.elixir).toBe(elixir - 4);
  expect(shown('.game-pad')).not.toBeNull();
});
