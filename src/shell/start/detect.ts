import { CONFIG } from '../../foundation/config/config';
import { countryAt } from '../../maps/openmaps';
import { geolocation, type GeoPosition } from '../../platform/platform';

/** Counts the searches, and those that were lost. */
let turn = 0;

/**
 * Looks for the player's country by one position; `tell` hears of none when it isn't found. A device that stays silent
 * counts as lost after a while; it may still answer later, and then `tell` hears of that too.
 */
export function findCountry(tell: (code?: string | null) => unknown): void {
  const { first, noAnswerMs } = CONFIG.geolocation;
  const service = geolocation();
  if (!service) {
    tell();
    return;
  }
  const mine = ++turn;
  // Only the latest search tells bad news, and once: Firefox ends its last question before the next, like a refusal.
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
