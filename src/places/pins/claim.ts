import { rezeg } from '../../foundation/device/haptics';
import { listen } from '../../foundation/events';
import type { GeoPoint } from '../../map/earth/geo';
import { unnepel } from '../../stages/rewards/celebration';
import { kozep } from '../../stages/rewards/flights';
import { sfx } from '../../stages/sound/audio';
import { doors } from '../../windows/doors';
import { closePoiPopup } from '../card/card';
import { shownPinAt } from './pins';
import { showOnMap } from './spot';

/** When the flag on the pin reaches the top. */
const FLAG_UP_MS = 380;

/** The pin of a place, if it is on the screen now. */
function lathatoPin(place: GeoPoint): Element | undefined {
  const pin = shownPinAt(place)?.button;
  const at = kozep(pin);
  return at && at.x > 0 && at.y > 0 && at.x < innerWidth && at.y < innerHeight ? pin : undefined;
}

const nextFrame = () => new Promise(requestAnimationFrame);

/** Celebrates the place just won on the map, if its pin is in view. Resolves when the celebration is over. */
async function unnepFoglalas(place: GeoPoint): Promise<void> {
  if (doors.placeCard?.locked()) return;
  closePoiPopup();
  // Waits until the map has placed its pins anew.
  await nextFrame();
  await nextFrame();
  const pin = lathatoPin(place);
  if (!pin) return;
  pin.classList.remove('siege', 'owned');
  sfx('find');
  setTimeout(rezeg, FLAG_UP_MS, 'jutalom');
  await unnepel(pin);
}

/** Lets windows and tapped notifications show a place on the map, and lets the map celebrate a place just won. */
export function wirePins(): void {
  doors.showOnMap = showOnMap;
  doors.celebrateClaim = unnepFoglalas;
  listen('kestrine:push-open', ({ lon, lat }) => showOnMap(lon, lat));
}
