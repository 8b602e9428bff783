import type { RangeSource } from '../file/types';

/** An open file that a worker reads and writes without waiting. Nobody else can open it meanwhile. */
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
    /** Only in workers. */
    createSyncAccessHandle?(): Promise<SyncHandle>;
    /** Renames the file; one that has the name already is replaced. Not every browser can. */
    move?(name: string): Promise<void>;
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

export async function openSync(
  root: FileSystemDirectoryHandle,
  name: string,
  options?: FileSystemGetFileOptions,
): Promise<SyncHandle> {
  const file = await root.getFileHandle(name, options);
  if (!file.createSyncAccessHandle) throw new Error(UNAVAILABLE);
  return file.createSyncAccessHandle();
}

export function closeQuietly(handle: SyncHandle): void {
  try {
    handle.close();
  } catch {
    // It holds nothing any more.
  }
}

/** Chromium doesn't fail on a full store: it answers a huge number of bytes. */
export function writeWhole(handle: SyncHandle, bytes: Uint8Array, at: number): void {
  if (handle.write(bytes, { at }) !== bytes.length) throw new Error('a tároló nem tudta elmenteni (megtelt?)');
}

/** The part of the buffer that could be filled. */
export function readInto(buffer: Uint8Array, handle: SyncHandle, at: number): Uint8Array {
  const read = handle.read(buffer, { at });
  if (read > buffer.length) throw new Error('a tároló nem olvasható');
  return buffer.subarray(0, read);
}

export async function namesIn(root: FileSystemDirectoryHandle): Promise<string[]> {
  const names: string[] = [];
  for await (const name of root.keys()) names.push(name);
  return names;
}

export const isMissing = (error: unknown): boolean => error instanceof DOMException && error.name === 'NotFoundError';

/** Fails when the file is there and stays. */
export async function removeFile(root: FileSystemDirectoryHandle, name: string): Promise<void> {
  try {
    await root.removeEntry(name);
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
}

/** A map file's bytes, read through its handle. Never makes room for more than there is. */
export function sourceFromHandle(handle: SyncHandle): RangeSource {
  const size = handle.getSize();
  return {
    size,
    readSync(offset, length) {
      return readInto(new Uint8Array(Math.max(0, Math.min(length, size - offset))), handle, offset);
    },
  };
}
