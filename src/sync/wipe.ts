import { wipeRemote } from '../foundation/client/api';
import { isLoggedIn } from '../foundation/client/auth';
import { clearStored } from '../foundation/stored';

/** Starts the game over on this device at once. True when the server deleted what it held as well. */
export async function wipeGame(): Promise<boolean> {
  const remote = isLoggedIn() && wipeRemote();
  clearStored('wipe');
  return remote;
}
