import { isMissing, namesIn, removeFile } from './filestore';
import { fileNameFor, markNameFor, partNameFor } from './names';

/** Where a country's map lies, under its own name or still as its download left it, and where the next can go. */
export async function placesOf(root: FileSystemDirectoryHandle, code: string): Promise<{ map: string; spare: string }> {
  const own = fileNameFor(code);
  const part = partNameFor(code);
  const isMarked = (await namesIn(root)).includes(markNameFor(code));
  return isMarked ? { map: part, spare: own } : { map: own, spare: part };
}

/** Makes the complete file in the spare place the country's map. Whoever reads the old one may go on. */
export async function swapIn(root: FileSystemDirectoryHandle, code: string, spare: string): Promise<void> {
  const mark = markNameFor(code);
  if (spare === partNameFor(code)) await root.getFileHandle(mark, { create: true });
  else await removeFile(root, mark);
  await tidy(root, code);
}

/**
 * Gives a map that lies where its download left it its own name, and removes any other part file. A file that some tab
 * reads stays as it is until the next time.
 */
export async function tidy(root: FileSystemDirectoryHandle, code: string): Promise<void> {
  const { map } = await placesOf(root, code);
  const part = partNameFor(code);
  if (map !== part) {
    await removeFile(root, part).catch(() => undefined);
    return;
  }
  try {
    const file = await root.getFileHandle(part);
    // Without the folder Safari refuses, and should: it renames even what other tabs read.
    await file.move(fileNameFor(code));
  } catch (error) {
    // Without a part file, an earlier try ended just before the mark went.
    if (!isMissing(error)) return;
  }
  await removeFile(root, markNameFor(code));
}
