import { longerPause } from '../../foundation/wait';
import { serviceWorker } from '../../platform/platform';

const FIRST_PAUSE_MS = 15_000;

/** Lets the browser keep the game's own files, so that the game starts without a network. */
export async function registerServiceWorker(): Promise<void> {
  if (!serviceWorker || !navigator.serviceWorker) return;
  void navigator.serviceWorker.ready.then(({ active }) => active?.postMessage('mend', []));
  // Checks again and again, since a new version may arrive incomplete. A check may never end, so none is waited for.
  for (let pause = FIRST_PAUSE_MS; ; pause = longerPause(pause)) {
    void fetchNewest();
    await networkOr(pause);
  }
}

async function fetchNewest(): Promise<void> {
  try {
    const registration = await navigator.serviceWorker.register('sw.js');
    await registration.update();
  } catch (error) {
    console.warn('SW:', error);
    // If sw.js was cut short, the next try would get the same copy from the browser's own cache.
    await fetch('sw.js', { cache: 'reload' }).then((answer) => answer.text(), console.warn);
  }
}

/** Resolves when the network is back, or after the pause. */
const networkOr = (pause: number) =>
  new Promise((resolve) => {
    setTimeout(resolve, pause);
    window.addEventListener('online', resolve, { once: true });
  });
