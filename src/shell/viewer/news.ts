import { isLoggedIn } from '../../foundation/client/auth';
import { forget as forgetDevice, registerDevice } from '../../foundation/client/notify';
import { listen } from '../../foundation/events';
import { followPlaces } from '../../game/holdings/holdings';
import { adoptAccountName } from '../../pages/account/account';
import { fiokNyelvPotlas } from '../../pages/menu/language';
import { doors } from '../doors';

/** Milliseconds after a sign-in: the sync that it starts goes first. */
const AFTER_SIGN_IN = { language: 1500, device: 3000 };

function onAuth(): void {
  adoptAccountName();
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

/** Follows the news that more than one room must hear, in this order. Any other news a room hears by itself. */
export function followNews(): void {
  followPlaces(afterFirstSync);
  listen('kestrine:auth', onAuth);
}
