import { bringCode } from '../foundation/code';
import { CONFIG } from '../foundation/config/config';
import { listen } from '../foundation/events';
import { handOverGame } from './handover';
import { accountId, syncState } from './memory';
import { settle } from './settled';

export { earlierEntries } from './earlier';
export { afterFirstSync, isAskingServer, settled } from './settled';

const TRY_AGAIN_MS = 15_000;

type Engine = typeof import('./engine');

let engine: Promise<Engine | undefined> | undefined;
let isSaving = false;
let nextTry: ReturnType<typeof setTimeout> | undefined;

/**
 * Loads the engine separately: it imports all the code whose values it saves, and the first screen needs none of that.
 * After a failure, the next call tries again.
 */
const load = (): Promise<Engine | undefined> =>
  (engine ??= bringCode(() => import('./engine')).catch((error: unknown) => {
    console.warn('[kestrine] sync:', error);
    return (engine = undefined);
  }));

/** Whether the signed-in player's game isn't being saved yet, because the engine hasn't loaded. */
export const isSyncMissing = (): boolean => !isSaving && accountId() !== '';

/** Starts saving the signed-in player's game on the game server. */
export function start(): void {
  if (!CONFIG.sync.enabled) {
    settle();
    return;
  }
  // This event also comes when the network is back.
  listen('kestrine:auth', () => void startSaving());
  void startSaving();
}

async function startSaving(): Promise<void> {
  // Runs before the first `await`, so that the game's owner is stored before somebody else can sign in.
  handOverGame();
  const loaded = await load();
  isSaving = loaded !== undefined;
  clearTimeout(nextTry);
  if (loaded) loaded.begin();
  else nextTry = setTimeout(() => void startSaving(), TRY_AGAIN_MS);
}

/** Resolves when the exchange that follows a sign-in is over. */
export const idle = async (): Promise<void> => (await load())?.idle();

/** Saves what changed; with `force` also when nothing did. False when nothing was saved. */
export const push = async (force = false): Promise<boolean> => (await load())?.push(force) ?? false;

/** Saves all that the server lacks, for a player who leaves. */
export const saveAll = async (): Promise<void> => (await load())?.saveAll();

/** Whether this device has the signed-in account's state. Otherwise coins given now would be lost in the next sync. */
export function hasAccountState(): boolean {
  const { user, joined } = syncState();
  return !CONFIG.sync.enabled || (joined && user === accountId());
}
