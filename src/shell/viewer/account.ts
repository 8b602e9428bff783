import { isLoggedIn } from '../../foundation/client/auth';
import { forget as forgetDevice, registerDevice, watchPush } from '../../foundation/client/notify';
import { listen } from '../../foundation/events';
import { followPlaces } from '../../game/holdings/holdings';
import { offerOwnedMaps } from '../../maps/offers';
import { adoptAccountName, belepesKinal, followSignOuts } from '../../pages/account/account';
import { pushKerdes } from '../../pages/greetings/push';
import { fiokNyelvPotlas } from '../../pages/menu/language';
import { afterFirstSync } from '../../sync/sync';

/** Delays after a sign-in, in milliseconds: the sync that the sign-in starts goes first. */
const AFTER_SIGN_IN = { language: 1500, device: 3000 };
const PUSH_AFTER_MS = 8000;

function onAuth(): void {
  adoptAccountName();
  if (!isLoggedIn()) {
    forgetDevice();
    return;
  }
  setTimeout(() => void registerDevice(), AFTER_SIGN_IN.device);
  setTimeout(() => void fiokNyelvPotlas(), AFTER_SIGN_IN.language);
}

/** Keeps the game in step with whoever is signed in, and offers a sign-in when nobody is. */
export function followAccount(): void {
  followPlaces();
  listen('kestrine:auth', onAuth);
  // The stored sign-in may have been restored, or ended by the server, before this code listened.
  followSignOuts();
  onAuth();
  belepesKinal();

  afterFirstSync(() => {
    void offerOwnedMaps();
    void registerDevice();
    watchPush();
    setTimeout(() => void pushKerdes(), PUSH_AFTER_MS);
  });
}
