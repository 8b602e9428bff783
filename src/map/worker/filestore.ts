import { type RangeSource, Unreadable } from '../file/types';

/** A file that a worker has open to read and write synchronously. Meanwhile nobody else can change or remove it. */
export interface SyncHandle {
  read(buffer: Uint8Array, options: { at: number }): number;
  write(buffer: Uint8Array, options: { at: number }): number;
  getSize(): number;
  truncate(size: number): void;
  flush(): void;
  close(): void;
}

declare global {
  interface FileSystemFileHandle {
    /** Only in workers. Older browsers ignore the mode, and let only one worker at a time open the file. */
    createSyncAccessHandle?(options?: { mode: 'read-only' | 'readwrite' }): Promise<SyncHandle>;
    /**
     * Renames the file, and replaces any file of the new name. Not every browser has this, and Safari refuses to rename
     * without the folder.
     */
    move(folder: FileSystemDirectoryHandle, name: string): Promise<void>;
    move(name: string): Promise<void>;
  }
}

const UNAVAILABLE =
  'A böngésző privát fájltárolója nem érhető el. Biztonságos cím kell hozzá (HTTPS vagy localhost): ' +
  'egyszerű helyi hálózati címen a böngésző nem engedi.';

/** The root folder of the private file store. */
export async function storeRoot(): Promise<FileSystemDirectoryHandle> {
  if (typeof navigator.storage?.getDirectory !== 'function') throw new Error(UNAVAILABLE);
  return navigator.storage.getDirectory();
}

/** Opens a file to read, as other tabs may do too, or creates one to write, which locks it for everybody else. */
export async function openSync(
  root: FileSystemDirectoryHandle,
  name: string,
  mode: 'read-only' | 'readwrite',
): Promise<SyncHandle> {
  const file = await root.getFileHandle(name, { create: mode === 'readwrite' });
  if (!file.createSyncAccessHandle) throw new Error(UNAVAILABLE);
  return file.createSyncAccessHandle({ mode });
}

export function closeQuietly(handle: SyncHandle): void {
  try {
    handle.close();
  } catch {
    // A handle that can't be closed no longer locks a file.
  }
}

const FULL = 'QuotaExceededError';

/** Writes everything or fails. On a full store Chromium doesn't fail by itself, but returns a huge number of bytes. */
export function writeWhole(handle: SyncHandle, bytes: Uint8Array, at: number): void {
  if (handle.write(bytes, { at }) === bytes.length) return;
  throw Object.assign(new Error('a tároló nem tudta elmenteni (megtelt?)'), { name: FULL });
}

/** Whether something failed because the device has no room left. */
export const isFull = (error: unknown): boolean => error instanceof Error && error.name === FULL;

export async function namesIn(root: FileSystemDirectoryHandle): Promise<string[]> {
  const names: string[] = [];
  for await (const name of root.keys()) names.push(name);
  return names;
}

export const isMissing = (error: unknown): boolean => error instanceof DOMException && error.name === 'NotFoundError';

/** The name of the error when none of the stored maps opens. */
export const DAMAGED = 'DamagedMaps';

export const isDamaged = (error: unknown): boolean => error instanceof Error && error.name === DAMAGED;

const IN_USE = ['NoModificationAllowedError', 'InvalidStateError'];

/** Whether something failed because another tab has the file open. Browsers use different errors for this. */
export const isInUse = (error: unknown): boolean => error instanceof Error && IN_USE.includes(error.name);

/** Removes a file. Fails only when it exists and can't be removed. */
export async function removeFile(root: FileSystemDirectoryHandle, name: string): Promise<void> {
  try {
    await root.removeEntry(name);
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
}

export interface StoredSource extends RangeSource {
  /** The last range that couldn't be read. Reading it again shows whether the file is sound. */
  rangeToCheck: Parameters<RangeSource['readSync']>;
}

/** A map file's bytes, read through its handle. Never allocates more than the file has left. */
export function sourceFromHandle(handle: SyncHandle): StoredSource {
  const size = handle.getSize();
  const source: StoredSource = {
    size,
    rangeToCheck: [0, 1],
    readSync(offset, length) {
      const buffer = new Uint8Array(Math.max(0, Math.min(length, size - offset)));
      if (fills(buffer, handle, offset)) return buffer;
      source.rangeToCheck = [offset, length];
      throw new Unreadable('a tároló nem olvasható');
    },
  };
  return source;
}

/**
 * Reads into the buffer and returns whether that filled it. If the file is gone, some browsers throw; others return 0
 * or a huge number of bytes.
 */
function fills(buffer: Uint8Array, handle: SyncHandle, at: number): boolean {
  try {
    return handle.read(buffer, { at }) === buffer.length;
  } catch {
    return false;
  }
}
