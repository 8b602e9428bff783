import { call, type CallOptions, type PathOrKey } from '../foundation/client/api';
import { keyOf } from '../foundation/stored';
import { accountId, syncState } from './memory';
import { currentQuestion, endAsking } from './settled';

/** Returned instead of an answer: the server will never accept this request, however often it is sent. */
export const REFUSED = Symbol('refused');

const REFUSALS = [400, 413, 422];

/** An exchange about one game of one account. */
export interface Transfer {
  /** False once another account signs in or another game begins here, and until the server has done a pending wipe. */
  isLive: () => boolean;
  /**
   * Sends a request and returns the body of a 200 answer, or `REFUSED`. Returns `undefined` after any other answer,
   * without an answer, and once the transfer isn't live any more.
   */
  ask: (path: PathOrKey, options?: CallOptions) => Promise<unknown>;
}

export function beginTransfer(): Transfer {
  const { user, life } = syncState();
  const question = currentQuestion();
  const isLive = () => {
    const now = syncState();
    return user !== '' && accountId() === user && now.life === life && now.owed[user] === undefined;
  };
  return {
    isLive,
    async ask(path, options) {
      if (!isLive()) return undefined;
      const answer = await call(path, options);
      // Without a network the other requests fail as well: nobody needs to wait for them.
      if (!answer) endAsking(question);
      if (!answer || !isLive()) return undefined;
      if (REFUSALS.includes(answer.status)) return REFUSED;
      return answer.status === 200 ? answer.data : undefined;
    },
  };
}

let last: Promise<unknown> = Promise.resolve();

/** Runs `work` after everything that was queued before it, also by other tabs of the game. */
export function inTurn<T>(work: () => Promise<T>): Promise<T> {
  const locks = typeof navigator === 'undefined' ? undefined : navigator.locks;
  // Browsers that block the page's storage refuse locks as well.
  const turn = last.then(() => (locks ? locks.request(keyOf('sync'), work).catch(work) : work()));
  last = turn.catch(() => undefined);
  return turn;
}
