import { publishSiege } from '../../foundation/client/api';
import { isLoggedIn } from '../../foundation/client/auth';
import { forget as forgetDevice, registerDevice } from '../../foundation/client/notify';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { t, type TextKey } from '../../foundation/text/strings';
import type { ClaimDetail, LostDetail } from '../../game/chronicle/claim';
import { claim, flush, reconcile, release } from '../../game/chronicle/placeops';
import { add as addMessage } from '../../game/inbox/messages';
import { adoptAccountName, kiesesMondd } from '../../pages/account/account';
import { fiokNyelvPotlas } from '../../pages/menu/language';
import { doors, type WonDetail } from '../doors';

/** Milliseconds after a sign-in: the sync that it starts goes first. */
const AFTER_SIGN_IN = { language: 1500, device: 3000 };

const placeName = ({ name, type }: { name: string; type: string }): string =>
  name || (type && t(`poi.${type}` as TextKey));

/** The place list and the level rules go by who owns what. */
function ownersChanged(fromServer = false): void {
  doors.placesChanged();
  doors.syncOwned(false, fromServer);
}

function onClaim({ key, type, name, lon, lat, at }: ClaimDetail): void {
  ownersChanged();
  doors.guardClaimedPlace(key);
  addMessage('msg.claimed', { place: placeName({ name, type }) }, { kind: 'good', lon, lat });
  claim({ key, type, name, lon, lat, at });
}

function onWon({ kind, owner, mine, claimed, firstOfType, place }: WonDetail): void {
  doors.placesChanged();
  // The server decides whether the owner hears of the siege.
  if (owner && !mine && !claimed && place) void publishSiege({ ...place, kind });
  doors.missionSignal('won', { kind, placeType: place?.type, claimed, owner, mine, firstOfType });
  doors.paintPoiClaim();
}

function onLost({ key, type, name, lon, lat, at, reason }: LostDetail): void {
  ownersChanged();
  const place = placeName({ name, type });
  if (reason === 'vanished') {
    addMessage('msg.vanished', { place, n: CONFIG.vanished.coins }, { at });
  } else {
    const text = reason === 'death' ? 'msg.lostDeath' : 'msg.lostPenalty';
    addMessage(text, { place }, { kind: 'bad', at, lon, lat });
  }
  release({ key, lon, lat });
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

/** Compares the owned places with the server's, or sends at least what waits. */
async function reconcilePlaces(): Promise<void> {
  if (!(await reconcile())) await flush();
}

/** Runs a task when the first sync pass of the run is over; that is told once, and may have been told before. */
export function afterFirstSync(task: () => void): void {
  if (doors.firstSyncDone()) task();
  else listen('kestrine:synced', task);
}

/** Keeps the map, the inbox and the game server in step with what happens in play. */
export function followNews(): void {
  listen('kestrine:claim', onClaim);
  listen('kestrine:won', onWon);
  listen('kestrine:forage', () => {
    doors.placesChanged();
    doors.pushSync();
  });
  listen('kestrine:lost', onLost);
  listen('kestrine:reconciled', () => ownersChanged(true));
  afterFirstSync(() => void reconcilePlaces());
  addEventListener('online', () => void flush());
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
