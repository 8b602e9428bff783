import { listen } from '../../foundation/events';
import { onForeground } from '../../platform/platform';

/**
 * Loads something that the game server has for all players alike. Until an answer comes, asks again whenever the
 * network is back, a player signs in or the game comes back to the front. `load` resolves to whether the answer came.
 */
export function askUntilTold(load: () => Promise<boolean>): void {
  const over = new AbortController();
  let asking = false;
  const ask = async () => {
    if (asking) return;
    asking = true;
    if (await load()) over.abort();
    asking = false;
  };
  // This event also tells when the network is back.
  listen('kestrine:auth', () => void ask(), over.signal);
  onForeground(() => void ask(), over.signal);
  void ask();
}
