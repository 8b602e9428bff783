import { afterEach, beforeAll, beforeEach, vi } from 'vitest';
import { isLoggedIn } from '../foundation/client/auth';
import { element } from '../foundation/page/element';
import { closePoiPopup, showPoiPopup } from '../places/card/card';
import { spot, standAt } from '../places/testing';
import type { MapPlace } from '../places/types';
import { liveStage } from '../stages/live';
import { fetchParts } from '../windows/part';

/** Lets a signed-in player play by the test's own clock. The file mocks the sign-in with `spy`. */
export function playByClock(): void {
  // By the clock nothing comes from outside.
  beforeAll(() => fetchParts());
  // Thousands of frames without a pause choke a painter that has no graphics card; the game is the same in a small one.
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

/** Lets the game and its picture run by the page's clock. */
export function pass(ms: number, step = 20): void {
  for (let left = ms; left > 0; left -= step) {
    vi.advanceTimersByTime(step);
    liveStage()?.update(step / 1000);
  }
}
