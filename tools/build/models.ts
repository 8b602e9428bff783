import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const LIST = 'data/models.json';

/** File name and size of every enemy, by which a device knows that it has an older one. */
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
