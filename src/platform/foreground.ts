import { nativ, plugin, quietly } from './bridge';

const returns = new EventTarget();
let watching = false;
let away = false;

const isHidden = (): boolean => document.visibilityState === 'hidden';

// The app and its page both send events when the player leaves and returns: one return must not count twice.
function leave(): void {
  away = true;
}

function comeBack(): void {
  if (!away || isHidden()) return;
  away = false;
  returns.dispatchEvent(new Event('return'));
}

function watch(): void {
  watching = true;
  away = isHidden();
  document.addEventListener('visibilitychange', () => (isHidden() ? leave() : comeBack()));
  if (!nativ) return;
  quietly(() => plugin('App')?.addListener('pause', leave));
  quietly(() => plugin('App')?.addListener('resume', comeBack));
}

/** Runs `fn` once at every return to the foreground, with the page visible, until `signal` aborts. */
export function onForeground(fn: () => void, signal?: AbortSignal): void {
  if (!watching) watch();
  returns.addEventListener('return', () => fn(), signal ? { signal } : undefined);
}
