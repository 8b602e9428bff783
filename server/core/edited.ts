import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Puts a JSON file for the owner to edit into the data folder. An existing file stays as it is. */
export function provideFile(folder: string, name: string, content: unknown): void {
  const file = join(folder, name);
  if (!existsSync(file)) writeFileSync(file, `${JSON.stringify(content, null, 2)}\n`);
}

/**
 * Opens a JSON file of the data folder that its owner edits while the server runs. The returned function gives the
 * file's current content, or `otherwise` if there is no file. While the file is damaged, the last valid content is
 * given, or `otherwise` if there was none since the start.
 */
export function editedFile<T>(
  folder: string | undefined,
  name: string,
  expected: string,
  fits: (content: unknown) => content is T,
  otherwise: T,
): () => T {
  const file = folder && join(folder, name);
  let text: string | undefined;
  let content = otherwise;
  let told = '';

  function read(): T {
    try {
      const found = file && existsSync(file) ? readFileSync(file, 'utf8') : undefined;
      if (found === text) return content;
      text = found;
      const edited: unknown = text === undefined ? otherwise : JSON.parse(text);
      if (!fits(edited)) throw new Error(`it must hold ${expected}`);
      content = edited;
      told = '';
    } catch (error) {
      const { message } = error as Error;
      if (message !== told) console.error(`${file} is left aside until it is mended: ${message}`);
      told = message;
    }
    return content;
  }

  // Reads the file now, so that whoever starts the server sees at once what must be mended.
  read();
  return read;
}
