import { isDaytime } from '../../../foundation/config/helpers';
import { QS } from '../../../foundation/config/switches';
import type { Daypart } from '../../../foundation/config/types';
import { viewer } from '../../../view/live';
import { weather } from './weather';

const DAYPARTS: readonly string[] = ['day', 'dusk', 'night'] satisfies Daypart[];

const isDaypart = (name: string | null): name is Daypart => name !== null && DAYPARTS.includes(name);

let daytimeNow: Daypart | undefined;

/** The address's wish, else by the sun, else by the clock. */
function wantedDaypart(): Daypart {
  const forced = QS.get('daytime');
  if (isDaypart(forced)) return forced;
  return weather.daypart() ?? (isDaytime() ? 'day' : 'night');
}

/** Sets the page and the map to the part of the day. False when nothing changed; the map must be painted anew else. */
export function applyDaytime(force = false): boolean {
  const wanted = wantedDaypart();
  if (wanted === daytimeNow && !force) return false;
  daytimeNow = wanted;
  document.documentElement.dataset['daytime'] = wanted;
  viewer()?.scene.setDaypart(wanted);
  viewer()?.tourRoute.frissit();
  paintSystemBar();
  return true;
}

/** The phone's own bar takes the colour of the game's frame. */
function paintSystemBar(): void {
  const root = getComputedStyle(document.documentElement);
  const color = root.getPropertyValue('--chrome-bg').trim() || root.getPropertyValue('--map-bg').trim();
  if (color) document.querySelector('meta[name="theme-color"]')?.setAttribute('content', color);
}
