import { t } from '../../foundation/text/strings';
import { poiKey } from '../../game/chronicle/key';
import { lazyPart } from '../../windows/part';
import type { DailyActivity } from '../daily/bar';
import { allapot, fajta, kindAt } from './labirintus';

/** An entrance that is closed after a failure shows nothing: the run told how long that lasts. */
export const maze: DailyActivity = {
  id: 'labirintus',
  isOfferedAt: (place) => fajta(place.type) !== null && allapot(poiKey(place)).allapot !== 'zarva',
  icon: 'icons/riddle/small/faklya.png',
  enter: 'maze.enter',
  remoteAsk: (place) => `maze.remoteAsk.${kindAt(place)}`,
  hindrance: (place) => (allapot(poiKey(place)).allapot === 'kesz' ? t(`maze.done.${kindAt(place)}`) : undefined),
  screen: lazyPart(async () => (await import('./run')).mazeRunScreen),
};
