import type { Daypart } from '../../../foundation/config/types';
import { daypartNow } from '../../../map/weather/now';
import { viewer } from '../../../view/live';

let daytimeNow: Daypart | undefined;

/** Sets page and map to the part of the day. Returns whether the map must be repainted. */
export function applyDaytime(force = false): boolean {
  const wanted = daypartNow();
  if (wanted === daytimeNow && !force) return false;
  daytimeNow = wanted;
  document.documentElement.dataset.daytime = wanted;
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
