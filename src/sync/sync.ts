import { CONFIG } from '../foundation/config/config';
import { account, memory } from './memory';
import { settle } from './settled';

export { earlierEntries } from './earlier';
export { afterFirstSync, settled } from './settled';

let engine: Promise<typeof import('./engine')> | undefined;

/** Comes by itself, since the first screen needs none of the rooms that it saves. */
const load = () => (engine ??= import('./engine'));

/** Begins to keep the game of the signed-in player at the game server too. */
export function start(): void {
  if (CONFIG.sync.enabled) void load().then(({ begin }) => begin());
  else settle();
}

/** Resolves when the exchange that follows a sign-in is over. */
export const idle = async (): Promise<void> => (await load()).idle();

/** Saves what changed; with `force` also when nothing did. False when nothing was saved. */
export const push = async (force = false): Promise<boolean> => (await load()).push(force);

/** Whether this device holds the signed-in account's state: only then do coins given now outlast the next exchange. */
export function hasAccountState(): boolean {
  const { user, joined } = memory();
  return !CONFIG.sync.enabled || (joined && user === account());
}
