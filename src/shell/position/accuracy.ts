import { CONFIG } from '../../foundation/config/config';
import { demoRuns } from '../../game/demo/demo';
import { pontatlan } from '../../map/earth/geohelp';
import { current } from '../../map/earth/gpsfix';
import { queueWindow } from '../../windows/line';
import { closeGeoHelp, geoHelpReason, showGeoHelp } from './geohelp';

/** The player closed the help once: enough for this run. */
let pontatlanLeteve = false;

const isRough = (accuracy?: number): boolean =>
  !demoRuns() && pontatlan(accuracy, CONFIG.geolocation.inaccurate.meters);

/** Takes the help away when the position has become exact. */
export function figyelPontossag(accuracy: number | undefined): void {
  if (!isRough(accuracy) && geoHelpReason() === 'inaccurate') closeGeoHelp();
}

function tell(): void {
  const inaccurate = current()?.accuracy;
  void showGeoHelp(null, { inaccurate, onDismiss: () => (pontatlanLeteve = true) });
}

/** Tells a player whose position stays rough what helps. Any other trouble with it matters more. */
export const watchAccuracy = (): void =>
  queueWindow('position', {
    waits: () => !pontatlanLeteve && !geoHelpReason() && isRough(current()?.accuracy),
    open: tell,
  });
