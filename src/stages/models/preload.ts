import { online } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { nativ } from '../../platform/platform';
import { modelBytes } from './bytes';

/** At the latest, however busy the page is. */
const IDLE_MS = 4000;
/** After a file that can't be had now. Each further one doubles it. */
const FIRST_PAUSE_MS = 30_000;

const queue = new Set<string>();
/** Those that are stored, or that the server lacks. */
const settled = new Set<string>();
let running = false;

const wantsToSaveData = () => (navigator as { connection?: { saveData?: boolean } }).connection?.saveData === true;

/** Waits until the browser has nothing else to do. */
export const idle = (): Promise<unknown> =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: IDLE_MS });
    else setTimeout(resolve, CONFIG.models.preloadPauseMs);
  });

/** Waits until the network is back, or so long. */
async function rest(ms: number): Promise<void> {
  const over = new AbortController();
  await new Promise<void>((resolve) => {
    setTimeout(resolve, ms);
    listen('kestrine:auth', () => online() && resolve(), over.signal);
  });
  over.abort();
}

async function pump(): Promise<void> {
  if (running) return;
  running = true;
  let pause = FIRST_PAUSE_MS;
  for (const id of queue) {
    await idle();
    const { buf, gone } = await modelBytes(id);
    queue.delete(id);
    if (buf || gone) {
      settled.add(id);
      pause = FIRST_PAUSE_MS;
      continue;
    }
    // Its turn comes again after the others.
    queue.add(id);
    await rest(pause);
    pause *= 2;
  }
  running = false;
}

/** Lets the browser fetch these enemies one by one while it has nothing else to do. */
export function preloadModels(ids: readonly string[]): void {
  const { preload, preloadMax } = CONFIG.models;
  if (!preload || nativ || wantsToSaveData()) return;
  for (const id of ids) {
    if (queue.size < preloadMax && !settled.has(id)) queue.add(id);
  }
  void pump();
}
