import { fetchDict, LOCALE } from '../../foundation/text/strings';
import { serviceWorker } from '../../platform/platform';

/** Lets the browser keep the game's own files, so that it starts without a network. */
export async function registerServiceWorker(): Promise<void> {
  if (!serviceWorker || !navigator.serviceWorker) return;
  // The store of a new worker lacks the quizzes, and the page has fetched them already.
  navigator.serviceWorker.addEventListener('controllerchange', () => void fetchDict(LOCALE, 'quiz/'));
  try {
    await navigator.serviceWorker.register('sw.js');
  } catch (error) {
    console.warn('SW:', error);
  }
}
