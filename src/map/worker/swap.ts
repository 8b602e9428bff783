import { closeQuietly, openSync, readInto, removeFile, writeWhole } from './filestore';
import { fileNameFor, markNameFor, partNameFor } from './names';

const COPY_BYTES = 4 * 2 ** 20;

/** Puts a complete part file in the place of a country's map. No handle may hold either file. */
export async function swapIn(root: FileSystemDirectoryHandle, code: string): Promise<void> {
  const part = await root.getFileHandle(partNameFor(code));
  if (!(await renamed(part, fileNameFor(code)))) {
    // From here on the old map is lost: the mark keeps the part file until a copy of it is complete.
    await root.getFileHandle(markNameFor(code), { create: true });
    await copy(root, partNameFor(code), fileNameFor(code));
  }
  await removeFile(root, markNameFor(code));
  // What stays behind without its mark goes with the next sweep.
  await removeFile(root, partNameFor(code)).catch(() => undefined);
}

async function renamed(file: FileSystemFileHandle, name: string): Promise<boolean> {
  try {
    await file.move?.(name);
    return file.move !== undefined;
  } catch {
    return false;
  }
}

async function copy(root: FileSystemDirectoryHandle, from: string, to: string): Promise<void> {
  const source = await openSync(root, from);
  try {
    const target = await openSync(root, to, { create: true });
    try {
      target.truncate(0);
      const buffer = new Uint8Array(COPY_BYTES);
      for (let at = 0, chunk; (chunk = readInto(buffer, source, at)).length > 0; at += chunk.length) {
        writeWhole(target, chunk, at);
      }
      target.flush();
    } catch (error) {
      // Half a map would pass for a whole one.
      target.truncate(0);
      throw error;
    } finally {
      closeQuietly(target);
    }
  } finally {
    closeQuietly(source);
  }
}
