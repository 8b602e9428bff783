import { CONFIG } from '../foundation/config/config';
import { announce, listen } from '../foundation/events';
import { requireReconcile, reconcile, sendPlacesWhile } from '../game/chronicle/placeops';
import { tellGarrisons } from '../game/holdings/garrisons';
import { poll } from '../game/inbox/messages';
import { player } from '../game/player/player';
import { onForeground } from '../platform/platform';
import { mendDamage } from './damage';
import { setHandoverSteps, handOverGame } from './handover';
import { accountId, syncState } from './memory';
import { pull, pullChronicle } from './pull';
import { closeLastRun, push as send } from './push';
import { beginAsking, endAsking, settle } from './settled';
import { beginTransfer, inTurn } from './transfer';
import { keepUnsaved } from './unsaved';
import { finishWipe } from './wipe';

const LEAST = { everyMs: 5000, inboxMs: 15_000 };

/** The account that the running pass syncs; empty if none is running. */
let passAccount = '';
let pass = Promise.resolve();
/** The account whose state the latest pass has fetched; empty until then. */
let pulledAccount = '';
let polledAt = 0;
let begun = false;

export const idle = (): Promise<void> => pass;

/** Starts the sync. Only the first call of a run does anything. */
export function begin(): void {
  if (begun) return;
  begun = true;
  closeLastRun();
  setHandoverSteps({ keepUnsaved, closeLastRun });
  sendPlacesWhile(isCurrent);
  listen('kestrine:auth', () => startPass());
  // Starts again even during a pass: its answers may be older than changes on the player's other devices.
  onForeground(() => startPass(true));
  startPass();
  setInterval(tick, Math.max(LEAST.everyMs, CONFIG.sync.everyMs || 15_000));
  // A phone may close a hidden page without notice.
  document.addEventListener('visibilitychange', () => isHidden() && void push());
}

const isHidden = () => document.visibilityState === 'hidden';

/** Whether this device has fetched the account's current game and owes the server no wipe. */
function isCurrent(): boolean {
  const { joined, owed } = syncState();
  return pulledAccount !== '' && pulledAccount === accountId() && joined && owed[pulledAccount] === undefined;
}

function tick(): void {
  if (isHidden() || accountId() === '') return;
  if (isCurrent()) void push(player.noteVisit()).then(catchUp).then(syncPlaces);
  else startPass();
  if (Date.now() - polledAt < Math.max(LEAST.inboxMs, CONFIG.sync.inboxMs || 60_000)) return;
  polledAt = Date.now();
  void inTurn(pollInbox).then(syncPlaces);
}

/** Fetches rows of the chronicle that are missing here, as after a lost answer. */
async function catchUp(): Promise<void> {
  if (!(await inTurn(async () => syncState().missing && pullChronicle(beginTransfer())))) return;
  requireReconcile();
  announce('kestrine:sync');
}

/** Asks for news of other players, who may have taken places. */
async function pollInbox(): Promise<void> {
  if ((await poll(beginTransfer().isLive)) === 0) return;
  requireReconcile();
  announce('kestrine:sync');
}

/** Syncs everything with the signed-in account. If such a pass is under way, another one starts only with `anew`. */
function startPass(anew = false): void {
  const user = accountId();
  if (user === '' || (user === passAccount && !anew)) return;
  passAccount = user;
  pulledAccount = '';
  const question = beginAsking();
  requireReconcile();
  // The browser's storage may have been cleared while the game was open.
  handOverGame();
  const thisPass = runPass(user).finally(() => {
    endAsking(question);
    if (pass === thisPass) passAccount = '';
    if (accountId() === user) settle();
  });
  pass = thisPass;
}

async function runPass(user: string): Promise<void> {
  if (await inTurn(() => exchange(user))) await syncPlaces();
}

/** Finds out which of the player's places others have taken, and tells the server how the rest is guarded. */
async function syncPlaces(): Promise<void> {
  if (!isCurrent()) return;
  await reconcile();
  await tellGarrisons();
}

async function exchange(user: string): Promise<boolean> {
  if (accountId() !== user || !(await finishWipe(user))) return false;
  mendDamage();
  // Sent first: the server's older state must not overwrite what was done here since.
  await send(false);
  const isHere = await pull();
  // Noted after the pull, even a failed one: visits on other devices keep the streak, too.
  player.noteVisit();
  if (!isHere) return false;
  pulledAccount = user;
  return send(true);
}

/** Saves all that the server lacks. */
export async function saveAll(): Promise<void> {
  if (!isCurrent()) startPass();
  await pass;
  await push(true);
  await syncPlaces();
}

export function push(force = false): Promise<boolean> {
  const user = accountId();
  if (user === '' || user !== syncState().user) return Promise.resolve(false);
  return inTurn(async () => (await finishWipe(user)) && send(force));
}
