import { currentUser } from '../../foundation/client/auth';
import { listen } from '../../foundation/events';
import { t } from '../../foundation/text/strings';
import { onChange } from '../../game/missions/store';
import { tour, tourRestLeft } from '../../game/missions/tours';
import { current } from '../../map/earth/gpsfix';
import { closePoiPopup, screenLocked } from '../../places/card/card';
import { registerFront } from '../../places/card/screen';
import { flash } from '../../windows/status';
import { paintTourBadge, wireTourBadge } from './badge';
import { showTour, areToursOn } from './boot';
import { renewTourCard, tourFront } from './card';
import { recheckBoot, turaHelyzet } from './follow';
import { renewBoot, renewMarks } from './marks';
import { dropOffer, findBoot, forgetBoot, onOffer, turaAjanlat, turaCsizmaKell } from './offer';
import { turaMutat, turaRajz } from './route';
import { wireTourWindows } from './finished';

/** Leads the player from the board's mission to the boot, or to the route of the tour that has begun. */
export async function turaHirdetmenyrol(): Promise<void> {
  const taken = tour();
  if (taken) {
    closePoiPopup();
    turaMutat(taken.path);
    return;
  }
  if (!areToursOn()) return;
  const rest = tourRestLeft();
  if (rest > 0) {
    flash(t('tour.rest', { n: rest }));
    return;
  }
  const at = current();
  if (!turaAjanlat() && at) {
    flash(t('tour.searching'));
    await findBoot(at, true);
  }
  // The player may have begun a trial meanwhile.
  if (screenLocked()) return;
  if (turaAjanlat()) showTour();
  else flash(t('tour.noBoot'));
}

/** How often to check for the end of the day, which no event announces: it ends a tour, or a mission with its boot. */
const CHECK_MS = 30_000;

let drawn: string | undefined;

function renew(): void {
  drawn = tour()?.id;
  turaRajz();
  renewMarks();
  paintTourBadge();
  renewTourCard();
}

export function wireTour(): void {
  let player = currentUser()?.id;
  registerFront('tour', tourFront);
  wireTourBadge();
  wireTourWindows();
  onOffer(renew);
  onChange(() => {
    if (tour() || !turaCsizmaKell()) forgetBoot();
    renew();
  });
  listen('kestrine:position', turaHelyzet);
  listen('kestrine:places', () => {
    renewBoot();
    recheckBoot();
  });
  listen('kestrine:auth', () => {
    // This event also comes when the connection changes, which must not take away the boot that the player walks to.
    if (currentUser()?.id === player) return;
    player = currentUser()?.id;
    dropOffer();
    renew();
  });
  setInterval(() => {
    if (tour()?.id !== drawn) renew();
    recheckBoot();
  }, CHECK_MS);
  renew();
}
