/*
 * Gives a test a player with fresh module state, on a fake store and a bare event target as
 * window. Both, and the listeners that fill `news`, must be in place before the import, so that
 * they are there for whatever the module does while loading.
 */
import { vi } from 'vitest';
import { fakeStore } from '../../foundation/testing/fakestore';

/** Loads the player's module anew, on a device whose store holds this content. */
export async function startPlayer(content: Record<string, unknown> = {}) {
  vi.resetModules();
  // Text is stored as it is, the rest as JSON: 'Ilka' stays Ilka, 30 becomes "30".
  const written = Object.entries(content).map(([name, value]) => [
    `kestrine.${name}`,
    typeof value === 'string' ? value : JSON.stringify(value),
  ]);
  const store = fakeStore(Object.fromEntries(written));
  const page = new EventTarget();
  vi.stubGlobal('window', page);
  const news: unknown[] = [];
  for (const name of ['kestrine:jutalom', 'kestrine:rang']) {
    page.addEventListener(name, (event) => news.push((event as CustomEvent).detail));
  }
  const { player, setOwnedPlaces } = await import('./player');
  const hold = (...places: Parameters<typeof setOwnedPlaces>) => {
    setOwnedPlaces(...places);
    return player.refreshLevel();
  };
  return { player, hold, store, news, stored: (name: string) => store.entries.get(`kestrine.${name}`) };
}
