import { serviceWorker } from '../../platform/platform';

/** Lets the browser keep the game's own files, so that it starts without a network. */
export async function registerServiceWorker(): Promise<void> {
  if (!serviceWorker || !navigator.serviceWorker) return;
  try {
    await navigator.serviceWorker.register('sw.js');
  } catch (error) {
    console.warn('SW:', error);
  }
}
