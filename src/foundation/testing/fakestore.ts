import { vi } from 'vitest';

export interface FakeStore extends Storage {
  entries: Map<string, string>;
  /** Set it to make every write fail, as a full store or a private window does. */
  full: boolean;
}

/** Replaces the browser's store with a new one, until `vi.unstubAllGlobals`. */
export function fakeStore(content: Record<string, string> = {}): FakeStore {
  const entries = new Map(Object.entries(content));
  const store: FakeStore = {
    entries,
    full: false,
    get length() {
      return entries.size;
    },
    key: (index) => [...entries.keys()][index] ?? null,
    getItem: (key) => entries.get(key) ?? null,
    setItem(key, value) {
      if (store.full) throw new Error('The store is full.');
      entries.set(key, value);
    },
    removeItem: (key) => void entries.delete(key),
    clear: () => entries.clear(),
  };
  vi.stubGlobal('localStorage', store);
  return store;
}
