import { CONFIG } from '../../foundation/config/config';
import { nativ } from '../../platform/platform';
import { modelBytes } from './bytes';

/** At the latest, however busy the page is. */
const IDLE_MS = 4000;

const queue = new Set<string>();
const stored = new Set<string>();
let running = false;

const wantsToSaveData = () => (navigator as { connection?: { saveData?: boolean } }).connection?.saveData === true;

/** Waits until the browser has nothing else to do. */
export const idle = (): Promise<unknown> =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: IDLE_MS });
    else setTimeout(resolve, CONFIG.models.preloadPauseMs);
  });

async function pump(): Promise<void> {
  if (running) return;
  running = true;
  for (const id of queue) {
    await idle();
    queue.delete(id);
    if ((await modelBytes(id)).buf) stored.add(id);
  }
  running = false;
}

/** Lets the browser fetch these enemies one by one while it has nothing else to do. */
export function preloadModels(ids: readonly string[]): void {
  const { preload, preloadMax } = CONFIG.models;
  if (!preload || nativ || wantsToSaveData()) return;
  for (const id of ids) {
    if (queue.size < preloadMax && !stored.has(id)) queue.add(id);
  }
  void pump();
}
