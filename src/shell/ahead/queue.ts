import { online } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { receive } from '../../foundation/receive';
import { longerPause } from '../../foundation/wait';
import { nativ } from '../../platform/platform';
import { modelBytes } from '../../stages/models/bytes';
import { viewer } from '../../view/live';

/** The longest wait for an idle moment, however busy the page is. */
const IDLE_MS = 4000;
/** The pause after a first failed request; each further failure doubles it. */
const FIRST_PAUSE_MS = 30_000;

/** Fetches one file. Resolves to false if the file should be tried again later. */
type Bring = (name: string) => Promise<boolean>;

const queue = new Map<string, Bring>();
/** Names of files that are stored, or that the server doesn't have. */
const settled = new Set<string>();
let running = false;

const wantsToSaveData = () => (navigator as { connection?: { saveData?: boolean } }).connection?.saveData === true;

const browserIdle = (): Promise<unknown> =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: IDLE_MS });
    else setTimeout(resolve, CONFIG.models.preloadPauseMs);
  });

/** Waits until the map rests and the browser has nothing else to do. */
export async function untilIdle(): Promise<void> {
  do await browserIdle();
  while (viewer()?.moving);
}

/** Waits until the network is back, but for `ms` at most. */
async function rest(ms: number): Promise<void> {
  const over = new AbortController();
  await new Promise<void>((resolve) => {
    setTimeout(resolve, ms);
    listen('kestrine:auth', () => online() && resolve(), over.signal);
  });
  over.abort();
}

async function bringModel(id: string): Promise<boolean> {
  const { buf, gone } = await modelBytes(id);
  return gone || buf !== undefined;
}

/** Only fetches the file: the offline worker caches it on the way. */
async function bringFile(address: string): Promise<boolean> {
  try {
    const answer = await receive(address);
    await answer.arrayBuffer();
    return answer.ok || answer.status === 404;
  } catch {
    return false;
  }
}

async function pump(): Promise<void> {
  if (running) return;
  running = true;
  let pause = FIRST_PAUSE_MS;
  for (const [name, bring] of queue) {
    await untilIdle();
    const isSettled = await bring(name);
    queue.delete(name);
    if (isSettled) {
      settled.add(name);
      pause = FIRST_PAUSE_MS;
      continue;
    }
    // Moves the file to the end of the queue.
    queue.set(name, bring);
    await rest(pause);
    pause = longerPause(pause);
  }
  running = false;
}

function add(names: readonly string[], bring: Bring, most = Infinity): void {
  if (!CONFIG.models.preload || nativ || wantsToSaveData()) return;
  const fresh = names.filter((name) => !settled.has(name) && !queue.has(name));
  const waiting = [...queue.values()].filter((other) => other === bring).length;
  for (const name of fresh.slice(0, Math.max(0, most - waiting))) queue.set(name, bring);
  void pump();
}

/** Lets the browser fetch these enemies one by one while it has nothing else to do. */
export const preloadModels = (ids: readonly string[]): void => add(ids, bringModel, CONFIG.models.preloadMax);

/** Lets the browser fetch these files of the page one by one while it has nothing else to do. */
export const preloadFiles = (addresses: readonly string[]): void => add(addresses, bringFile);
