import type { OpenedMaps } from '../../map/worker/messages';
import { watchVanishedPlaces } from '../../places/vanished/vanished';
import { fetchAhead } from '../ahead/ahead';
import { gotFix } from '../position/fix';
import { startNaming, updatePlaceName } from '../position/placename';
import { followAccount } from './account';
import type { StartView } from './address';
import { keepFresh } from './fresh';
import { wireFeatures } from './features';

/** Starts the rest of the game on the running map. */
export function startGame({ grid }: OpenedMaps, start: StartView): void {
  followAccount();
  wireFeatures();
  fetchAhead();
  keepFresh(start);
  watchVanishedPlaces(grid.max);
  if (!gotFix()) updatePlaceName(start.lon, start.lat, true);
  void startNaming();
}
