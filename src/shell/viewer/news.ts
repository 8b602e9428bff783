import { isLoggedIn } from '../../foundation/client/auth';
import { forget as forgetDevice, registerDevice } from '../../foundation/client/notify';
import { listen } from '../../foundation/events';
import type { ClaimDetail } from '../../game/chronicle/claim';
import { followPlaces, type WonDetail } from '../../game/holdings/holdings';
import { adoptAccountName, kiesesMondd } from '../../pages/account/account';
import { fiokNyelvPotlas } from '../../pages/menu/language';
import { doors } from '../doors';

/** Milliseconds after a sign-in: the sync that it starts goes first. */
const AFTER_SIGN_IN = { language: 1500, device: 3000 };

/** The place list and the level rules go by who owns what. */
function ownersChanged(fromServer = false): void {
  doors.placesChanged();
  doors.syncOwned(false, fromServer);
}

function onClaim({ key }: ClaimDetail): void {
  ownersChanged();
  doors.guardClaimedPlace(key);
}

function onWon({ kind, owner, mine, claimed, firstOfType, place }: WonDetail): void {
  doors.placesChanged();
  doors.missionSignal('won', { kind, placeType: place?.type, claimed, owner, mine, firstOfType });
  doors.paintPoiClaim();
}

function onAuth(): void {
  // The gate writes the name over the marker.
  adoptAccountName();
  doors.applyAuthGate();
  if (!isLoggedIn()) {
    forgetDevice();
    return;
  }
  setTimeout(() => void registerDevice(), AFTER_SIGN_IN.device);
  setTimeout(() => void fiokNyelvPotlas(), AFTER_SIGN_IN.language);
}

/** Runs a task when the first sync pass of the run is over; that is told once, and may have been told before. */
export function afterFirstSync(task: () => void): void {
  if (doors.firstSyncDone()) task();
  else listen('kestrine:synced', task);
}

/** Keeps the map and the screens in step with what happens in play. */
export function followNews(): void {
  listen('kestrine:claim', onClaim);
  listen('kestrine:won', onWon);
  listen('kestrine:forage', () => {
    doors.placesChanged();
    doors.pushSync();
  });
  listen('kestrine:lost', () => ownersChanged());
  listen('kestrine:reconciled', () => ownersChanged(true));
  followPlaces(afterFirstSync);
  listen('kestrine:messages', () => doors.paintMsgBadge());
  listen('kestrine:sync', () => {
    ownersChanged(true);
    doors.paintMarkerFace();
  });
  listen('kestrine:auth', onAuth);
  listen('kestrine:push-open', ({ lon, lat }) => {
    if (Number.isFinite(lon) && Number.isFinite(lat)) doors.showOnMap(lon, lat);
  });
  listen('kestrine:replaced', kiesesMondd);
  listen('kestrine:banned', kiesesMondd);
}
