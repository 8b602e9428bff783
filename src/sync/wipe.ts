import { wipeRemote } from '../foundation/client/api';
import { currentUser } from '../foundation/client/auth';
import { announce } from '../foundation/events';
import { clearStored } from '../foundation/stored';
import { flush } from '../game/chronicle/placeops';
import { renameRemoteOwner } from '../game/chronicle/remote';
import { newId } from '../game/chronicle/rows';
import { dropAside } from './handover';
import { accountId, syncState, remember } from './memory';
import { startOver } from './progress';
import { inTurn } from './transfer';

/** Starts the game over: here at once, then at the server. False when the server hasn't done it yet. */
export async function wipeGame(): Promise<boolean> {
  const user = accountId();
  // Stored first: the old game mustn't come back, whenever the player closes the page.
  if (user) remember({ owed: { ...syncState().owed, [user]: newId() } });
  startOver();
  if (user === '') return false;
  // The server's game will be deleted: nothing of it has to be fetched first.
  remember({ joined: true });
  const isDone = await inTurn(async () => {
    // A claim of the old game may still be on its way.
    await flush();
    return finishWipe(user);
  });
  // Claims of the new game had to wait for the wipe.
  void flush();
  return isDone;
}

/** Makes the server delete the game that was wiped here for this account. True if nothing is left to delete. */
export async function finishWipe(user: string): Promise<boolean> {
  const { [user]: id } = syncState().owed;
  if (id === undefined) return true;
  const done = accountId() === user ? await wipeRemote(id) : null;
  const { [user]: current, ...others } = syncState().owed;
  if (!done || current !== id) return false;
  const isSignedIn = accountId() === user;
  remember({ owed: others, ...(isSignedIn && { wipes: done.wipes }) });
  // Until now, the server has reported the old places as the player's.
  if (isSignedIn) {
    renameRemoteOwner(currentUser()?.name ?? '', '');
    announce('kestrine:sync');
  }
  return true;
}

/** Removes the game of a deleted account from this device. */
export function removeGame(user: string): void {
  const { [user]: _, ...owed } = syncState().owed;
  remember({ owed });
  dropAside(user);
  // If somebody else has signed in meanwhile, the handover has already cleared the deleted account's game.
  if (accountId() !== '') return;
  clearStored('deletion');
  announce('kestrine:sync');
}
