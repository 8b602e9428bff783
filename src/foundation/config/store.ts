const OLD_PREFIX = 'drovik.';
const PREFIX = 'kestrine.';

/**
 * The id of the retired demo account that players shared. Empty: unknown, so only the key `kestrine.demo.auth` tells
 * which devices played under it.
 */
const DEMO_USER: string = '';

function keysWith(store: Storage, prefix: string): string[] {
  return Array.from({ length: store.length }, (_, i) => store.key(i) ?? '').filter((key) => key.startsWith(prefix));
}

/** Moves values from their old keys to the new ones. If the new key exists, its value is newer and stays. */
export function migrate(store: Storage): number {
  let moved = 0;
  for (const old of keysWith(store, OLD_PREFIX)) {
    const key = PREFIX + old.slice(OLD_PREFIX.length);
    const value = store.getItem(old);
    if (value !== null && store.getItem(key) === null) {
      store.setItem(key, value);
      moved += 1;
    }
    store.removeItem(old);
  }
  if (moved > 0) console.info('[kestrine] átköltöztetett adat:', moved, 'tétel');
  return moved;
}

function holdsDemoData(store: Storage, demoUser: string): boolean {
  if (store.getItem('kestrine.demo.auth') !== null) return true;
  const session = JSON.parse(store.getItem('kestrine.session') ?? 'null') as { user?: { id?: unknown } } | null;
  const id = session?.user?.id;
  // Two ids that are both missing are not the same account.
  return demoUser !== '' && id === demoUser;
}

/** Empties a device that played under the shared demo account: its data belongs to no player. */
export function clearDemoLeftovers(store: Storage, demoUser = DEMO_USER): number {
  if (!holdsDemoData(store, demoUser)) return 0;
  const keys = keysWith(store, PREFIX);
  for (const key of keys) store.removeItem(key);
  console.info('[kestrine] a demo-fiók maradéka törölve:', keys.length, 'tétel');
  return keys.length;
}

for (const step of [migrate, clearDemoLeftovers]) {
  try {
    if (typeof window !== 'undefined') step(localStorage);
  } catch {
    // If the store refuses, the old keys wait for a later start. The game starts anyway.
  }
}
