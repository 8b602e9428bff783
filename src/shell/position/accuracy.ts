import { CONFIG } from '../../foundation/config/config';
import { demoRuns } from '../../game/demo/demo';
import { pontatlan } from '../../map/earth/geohelp';
import { current } from '../../map/earth/gpsfix';
import { nyugodtAblak } from '../../windows/calm';
import { closeGeoHelp, geoHelpReason, showGeoHelp } from './geohelp';

const CALM_MS = 1500;

let pontatlanOra: ReturnType<typeof setTimeout> | undefined;
/** The player closed the help once: enough for this run. */
let pontatlanLeteve = false;

const isRough = (accuracy?: number): boolean =>
  !demoRuns() && pontatlan(accuracy, CONFIG.geolocation.inaccurate.meters);

/** Tells a player whose position stays rough what helps. A phone's first fix is always rough, so it waits a while. */
export function figyelPontossag(accuracy: number | undefined): void {
  if (!isRough(accuracy)) {
    clearTimeout(pontatlanOra);
    pontatlanOra = undefined;
    if (geoHelpReason() === 'inaccurate') closeGeoHelp();
    return;
  }
  if (!pontatlanLeteve) pontatlanOra ??= setTimeout(tell, CONFIG.geolocation.inaccurate.waitMs || 15_000);
}

function tell(): void {
  pontatlanOra = undefined;
  const accuracy = current()?.accuracy;
  // Any other trouble matters more.
  if (!isRough(accuracy) || geoHelpReason()) return;
  if (!nyugodtAblak()) {
    pontatlanOra = setTimeout(tell, CALM_MS);
    return;
  }
  void showGeoHelp(null, { inaccurate: accuracy, onDismiss: () => (pontatlanLeteve = true) });
}
