import { t } from '../../foundation/text/strings';
import { poiKey } from '../../game/chronicle/key';
import { lazyPart } from '../../windows/part';
import type { DailyActivity } from '../daily/bar';
import { allapot, fajta, kindAt } from './labirintus';

/** An entrance that is closed after a failure has no bar: the result of the run said for how long. */
export const maze: DailyActivity = {
  id: 'labirintus',
  isOfferedAt: (place) => fajta(place.type) !== null && allapot(poiKey(place)).allapot !== 'zarva',
  icon: 'icons/riddle/small/faklya.png',
  enter: 'maze.enter',
  remoteAsk: (place) => `maze.remoteAsk.${kindAt(place)}`,
  hindrance: (place) => (allapot(poiKey(place)).allapot === 'kesz' ? t(`maze.done.${kindAt(place)}`) : undefined),
  screen: lazyPart(async () => (await import('./run')).mazeRunScreen),
};
