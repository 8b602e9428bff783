import { isMissing, namesIn, removeFile } from './filestore';
import { fileNameFor, markNameFor, partNameFor } from './names';

/** Which file holds a country's map, the final one or still the part file, and which is free for the next download. */
export async function filesOf(root: FileSystemDirectoryHandle, code: string): Promise<{ map: string; spare: string }> {
  const own = fileNameFor(code);
  const part = partNameFor(code);
  const isMarked = (await namesIn(root)).includes(markNameFor(code));
  return isMarked ? { map: part, spare: own } : { map: own, spare: part };
}

/** Makes the spare file, which is complete now, the country's map. Tabs that read the old one can go on. */
export async function swapIn(root: FileSystemDirectoryHandle, code: string, spare: string): Promise<void> {
  const mark = markNameFor(code);
  if (spare === partNameFor(code)) await root.getFileHandle(mark, { create: true });
  else await removeFile(root, mark);
  await tidy(root, code);
}

/**
 * Renames a map that still lies in its part file, and removes any other part file. A file that some tab reads is left
 * for the next time.
 */
export async function tidy(root: FileSystemDirectoryHandle, code: string): Promise<void> {
  const { map } = await filesOf(root, code);
  const part = partNameFor(code);
  if (map !== part) {
    await removeFile(root, part).catch(() => undefined);
    return;
  }
  try {
    const file = await root.getFileHandle(part);
    // Without a folder, Safari refuses to rename. This is intended: it would rename even a file that other tabs read.
    await file.move(fileNameFor(code));
  } catch (error) {
    // If the part file is missing, an earlier run renamed it, but ended before it removed the mark.
    if (!isMissing(error)) return;
  }
  await removeFile(root, markNameFor(code));
}
