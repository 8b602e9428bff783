import { afterEach, beforeAll, beforeEach, vi } from 'vitest';
import { isLoggedIn } from '../foundation/client/auth';
import { element } from '../foundation/page/element';
import { closePoiPopup, showPoiPopup } from '../places/card/card';
import { spot, standAt } from '../places/testing';
import type { MapPlace } from '../places/types';
import { liveStage } from '../stages/live';
import { fetchParts } from '../windows/part';

/** Runs a file's tests on fake timers, as a signed-in player. The file must mock `client/auth` with `spy`. */
export function playByClock(): void {
  // While a test advances the fake timers, no code can be loaded.
  beforeAll(() => fetchParts());
  // Without a graphics card, thousands of full-size frames take too long; the game is the same on a tiny canvas.
  beforeAll(() => document.head.append(element('style', {}, '#poi-popup .szinpad2d { width: 8px; height: 8px; }')));
  beforeEach(() => {
    vi.mocked(isLoggedIn).mockReturnValue(true);
    vi.useFakeTimers({
      toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout', 'Date', 'performance'],
    });
  });
  afterEach(() => {
    closePoiPopup();
    vi.useRealTimers();
  });
}

export const shown = (selector: string) => document.querySelector<HTMLElement>(`#poi-popup ${selector}`);
export const press = (selector: string) => shown(selector)?.click();

let places = 0;

/** Opens a place that nobody has been to, `away` metres from the player. */
export function visit(type: MapPlace['type'], away = 0): MapPlace {
  places += 1;
  standAt({ x: away, z: 0 });
  const place: MapPlace = { ...spot, lat: 47 + places / 100, id: `${type}${places}`, type, siege: false };
  showPoiPopup(place);
  return place;
}

/** Advances the fake timers and the stage by `ms`. */
export function passTime(ms: number, step = 20): void {
  for (let left = ms; left > 0; left -= step) {
    vi.advanceTimersByTime(step);
    liveStage()?.update(step / 1000);
  }
}
