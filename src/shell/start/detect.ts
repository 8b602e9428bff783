import { CONFIG } from '../../foundation/config/config';
import { countryAt } from '../../maps/openmaps';
import { geolocation, type GeoPosition } from '../../platform/platform';

/** Counts searches and failures, so that each search reports one failure at most. */
let turn = 0;

/**
 * Looks for the player's country by one position. `tell` gets its code, or nothing if it isn't found or the device
 * stays silent for a while. Should the device answer later, `tell` is called again.
 */
export function findCountry(tell: (code?: string | null) => unknown): void {
  const { first, noAnswerMs } = CONFIG.geolocation;
  const service = geolocation();
  if (!service) {
    tell();
    return;
  }
  const mine = ++turn;
  // Only the latest search reports a failure, once: Firefox ends an earlier one as if the player had refused.
  const lose = () => {
    if (mine !== turn) return;
    turn += 1;
    tell();
  };
  const silence = noAnswerMs > 0 ? setTimeout(lose, noAnswerMs) : undefined;
  const find = ({ coords }: GeoPosition) => {
    clearTimeout(silence);
    void countryAt(coords.longitude, coords.latitude).then(tell);
  };
  service.getCurrentPosition(find, lose, first);
}
