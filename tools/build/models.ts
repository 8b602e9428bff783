import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const LIST = 'data/models.json';

/** The size of every enemy's model, by file name. A device that has stored another size knows its copy is outdated. */
export function sizesIn(folder: string): Record<string, number> {
  const files = readdirSync(folder).filter((file) => file.endsWith('.glb'));
  return Object.fromEntries(files.toSorted().map((file) => [file, statSync(join(folder, file)).size]));
}

/** Serves the list of the enemies' files beside the page. */
export function modelList(): Plugin {
  let folder = '';
  const list = () => JSON.stringify(sizesIn(folder));
  return {
    name: 'kestrine-models',
    configResolved: ({ publicDir }) => void (folder = join(publicDir, 'models/enemies')),
    configureServer: ({ middlewares }) => void middlewares.use(`/${LIST}`, (_, answer) => void answer.end(list())),
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: LIST, source: list() });
    },
  };
}
