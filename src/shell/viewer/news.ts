import { isLoggedIn } from '../../foundation/client/auth';
import { forget as forgetDevice, registerDevice } from '../../foundation/client/notify';
import { listen } from '../../foundation/events';
import { followPlaces } from '../../game/holdings/holdings';
import { adoptAccountName } from '../../pages/account/account';
import { fiokNyelvPotlas } from '../../pages/menu/language';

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

/** Follows the news that more than one room must hear, in this order. Any other news a room hears by itself. */
export function followNews(): void {
  followPlaces();
  listen('kestrine:auth', onAuth);
}
