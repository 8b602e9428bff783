import { CONFIG } from '../../foundation/config/config';
import { demoRuns } from '../../game/demo/demo';
import { pontatlan } from '../../map/earth/geohelp';
import { current } from '../../map/earth/gpsfix';
import { queueWindow } from '../../windows/line';
import { closeGeoHelp, geoHelpReason, showGeoHelp } from './geohelp';

/** The player has closed the help about a rough position: it doesn't open again in this run. */
let pontatlanLeteve = false;

const isRough = (accuracy?: number): boolean =>
  !demoRuns() && pontatlan(accuracy, CONFIG.geolocation.inaccurate.meters);

/** Closes the help about a rough position once the position is exact. */
export function figyelPontossag(accuracy: number | undefined): void {
  if (!isRough(accuracy) && geoHelpReason() === 'inaccurate') closeGeoHelp();
}

function tell(): void {
  const inaccurate = current()?.accuracy;
  void showGeoHelp(null, { inaccurate, onDismiss: () => (pontatlanLeteve = true) });
}

/** Tells a player whose position stays rough what to do, unless the help is already open for another reason. */
export const watchAccuracy = (): void =>
  queueWindow('position', {
    waits: () => !pontatlanLeteve && !geoHelpReason() && isRough(current()?.accuracy),
    open: tell,
  });
