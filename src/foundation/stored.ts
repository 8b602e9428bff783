import { storePrefix } from './config/switches';
import { endedBy, type StoredEnding, type StoredName } from './keys';

export interface RecordForm<T> {
  name: StoredName;
  /** Turns the stored data into the value, or returns nothing if they aren't valid. Never trusts its input. */
  read: (stored: unknown) => T | undefined;
  /** Stored as `v` beside the members of the value. A record of another version is ignored. */
  version?: number;
  /** Stored as plain text, not as JSON. */
  text?: boolean;
  /** Stored for this tab only, until it is closed. */
  tab?: boolean;
}

export interface StoredRecord<T> {
  /** The value, or nothing. It must not be modified: it is parsed once and then kept until the stored text changes. */
  get(): T | undefined;
  /** False if the store refused the value, which then stays in memory for this run, so that nothing is paid twice. */
  set(value: T): boolean;
  /** Like `set`, but a refusal leaves everything as it was. */
  trySet(value: T): boolean;
  clear: () => void;
}

/** Whether the device lets the game read what it stored. */
export const canReadStore = (): boolean => tryStore(() => localStorage.getItem('')) === null;

/** How to clear each value that this run has used. */
const clears = new Map<StoredName, () => void>();

/** Registers the `clear` of code that also keeps these values in memory. It replaces the `clear` of the records. */
export function registerClear(clear: () => void, ...names: StoredName[]): void {
  for (const name of names) clears.set(name, clear);
}

/** Clears every stored value that `ending` ends, even where the code that writes it isn't loaded. */
export function clearStored(ending: StoredEnding): void {
  const ways = endedBy(ending).map((name) => clears.get(name) ?? storedRecord({ name, read: () => undefined }).clear);
  // Values may share one `clear`. It runs only once, since it may store new values right away.
  for (const clear of new Set(ways)) clear();
}

const PREFIX = storePrefix();

/** The key of a value in the device's store. */
export const keyOf = (name: StoredName): string => PREFIX + name;

/** The result of a call to the device's store; nothing when the store refuses. */
function tryStore<T>(access: () => T): T | undefined {
  try {
    return access();
  } catch {
    return undefined;
  }
}

/** For each value that this run has used, a function that returns the text that the store refused, if any. */
const refused = new Map<StoredName, () => string | undefined>();

/** The stored texts of all values that `ending` ends, by name. */
export const storedTexts = (ending: StoredEnding): Record<string, string> =>
  Object.fromEntries(
    endedBy(ending).flatMap((name) => {
      const text = refused.get(name)?.() ?? tryStore(() => localStorage.getItem(keyOf(name)));
      return text == null ? [] : [[name, text]];
    }),
  );

/** Stores the texts from `storedTexts` again. Code that also keeps values in memory must be told to read them again. */
export const restoreTexts = (texts: Record<string, string>): void =>
  tryStore(() => {
    for (const [name, text] of Object.entries(texts)) localStorage.setItem(keyOf(name as StoredName), text);
  });

/** The stored texts from which this run could read no value. */
const damaged = new Map<StoredName, string>();

/** Removes those of the named values that can't be read. True if there were any. */
export function removeDamaged(names: readonly StoredName[]): boolean {
  const lost = names.filter((name) => damaged.has(name));
  for (const name of lost) {
    // A new value may have been stored by now.
    if (localStorage.getItem(keyOf(name)) === damaged.get(name)) localStorage.removeItem(keyOf(name));
    damaged.delete(name);
  }
  return lost.length > 0;
}

/** One value of the game in the device's store. */
export function storedRecord<T>({ name, read, version, text = false, tab = false }: RecordForm<T>): StoredRecord<T> {
  const key = keyOf(name);
  // A function, to be called inside `tryStore`: where a browser blocks storage, even access to `localStorage` throws.
  const store = () => (tab ? sessionStorage : localStorage);
  let unsaved: { value: T } | undefined;
  let parsed: { from: string; value: T | undefined } | undefined;

  function parse(from: string): T | undefined {
    if (text) return read(from);
    try {
      const stored: unknown = JSON.parse(from);
      if (version !== undefined && (stored as { v?: unknown } | null)?.v !== version) return undefined;
      return read(stored);
    } catch {
      return undefined;
    }
  }

  const textOf = (value: T) =>
    text ? String(value) : JSON.stringify(version === undefined ? value : { v: version, ...value });

  function write(value: T): boolean {
    const put = () => {
      store().setItem(key, textOf(value));
      return true;
    };
    if (tryStore(put)) return true;
    // The store may be full: unsaved games of other accounts are removed to make room for the current one.
    if (!tab) tryStore(() => localStorage.removeItem(keyOf('aside')));
    return tryStore(put) ?? false;
  }

  const record: StoredRecord<T> = {
    get() {
      if (unsaved) return unsaved.value;
      const from = tryStore(() => store().getItem(key));
      if (from == null) return undefined;
      if (parsed?.from !== from) parsed = { from, value: parse(from) };
      if (parsed.value === undefined) damaged.set(name, from);
      return parsed.value;
    },
    set(value) {
      const saved = write(value);
      unsaved = saved ? undefined : { value };
      return saved;
    },
    trySet(value) {
      const saved = write(value);
      if (saved) unsaved = undefined;
      return saved;
    },
    clear() {
      unsaved = undefined;
      // A store that refuses this holds nothing to remove.
      tryStore(() => store().removeItem(key));
    },
  };
  registerClear(record.clear, name);
  refused.set(name, () => unsaved && textOf(unsaved.value));
  return record;
}

/** Whether an unknown value is a record whose members may be read. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The value if it is a text, else an empty text. */
export const asText = (value: unknown): string => (typeof value === 'string' ? value : '');

/** The texts in a list; none if the value isn't a list. */
export const asTexts = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : [];

/** Numbers by name; 0 for a member that isn't a number. */
export function asCounts(value: unknown): Record<string, number> {
  if (!isRecord(value)) return {};
  return Object.fromEntries(Object.entries(value).map(([name, n]) => [name, Number(n) || 0]));
}
