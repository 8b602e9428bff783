import { wipeRemote } from '../foundation/client/api';
import { announce } from '../foundation/events';
import { clearStored } from '../foundation/stored';
import { newId } from '../game/chronicle/rows';
import { flush } from '../game/chronicle/placeops';
import { dropAside } from './handover';
import { account, memory, remember } from './memory';
import { startOver } from './progress';
import { inTurn } from './transfer';

/** Starts the game over: here at once, then at the server. False when the server hasn't done it yet. */
export async function wipeGame(): Promise<boolean> {
  const user = account();
  // Noted first: whenever the player closes the page, the old game mustn't come back.
  if (user) remember({ owed: { ...memory().owed, [user]: newId() } });
  startOver();
  if (user === '') return false;
  // The server's game will be deleted: nothing of it has to be fetched first.
  remember({ joined: true });
  const isDone = await inTurn(async () => {
    // A claim of the old game may still be on its way.
    await flush();
    return confirmWipe(user);
  });
  // Claims of the new game had to wait for that.
  void flush();
  return isDone;
}

/** Has the server delete what this account's player wiped here. True when nothing is left to delete. */
export async function confirmWipe(user: string): Promise<boolean> {
  const { [user]: id } = memory().owed;
  if (id === undefined) return true;
  const done = account() === user ? await wipeRemote(id) : null;
  const { [user]: current, ...others } = memory().owed;
  if (!done || current !== id) return false;
  remember({ owed: others, ...(account() === user && { wipes: done.wipes }) });
  return true;
}

/** Removes the game of a deleted account from this device. */
export function endGame(user: string): void {
  const { [user]: _, ...owed } = memory().owed;
  remember({ owed });
  dropAside(user);
  // Whoever signed in meanwhile has begun with an empty game.
  if (account() !== '') return;
  clearStored('deletion');
  announce('kestrine:sync');
}
