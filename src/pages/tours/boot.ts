import { isLoggedIn } from '../../foundation/client/auth';
import { tourCfg } from '../../game/missions/settings';
import { tour } from '../../game/missions/tours';
import { showPoiPopup } from '../../places/card/card';
import type { BootPlace } from '../../places/types';
import { viewer } from '../../view/live';
import { isCrowded, turaAjanlat } from './offer';

export const areToursOn = (): boolean => tourCfg().enabled && isLoggedIn();

/** The start of the tour that the player has taken, or else of the one on offer. */
export function turaItem(): BootPlace | undefined {
  const taken = tour();
  const start = taken?.start ?? turaAjanlat()?.start;
  const proj = viewer()?.proj;
  if (!start || !proj || !areToursOn()) return undefined;
  const { lon, lat, kind, names } = start;
  const role = taken ? 'active' : 'offer';
  const at = { lon, lat, x: proj.x(lon), z: proj.z(lat) };
  return { type: 'tour', key: 'tour', name: '', owned: null, near: false, role, kind, names, ...at };
}

/** The boot to show on the map: none once the tour has begun, or if a place that can be won is too near the offer. */
export function turaPin(): BootPlace | undefined {
  const boot = turaItem();
  const isHidden = boot?.role === 'active' ? tour()?.started : boot && isCrowded(boot);
  return isHidden ? undefined : boot;
}

/** Opens the card of the player's tour. */
export function showTour(): void {
  const boot = turaItem();
  if (boot) showPoiPopup(boot);
}
