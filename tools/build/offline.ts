import { readdirSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import type { Plugin } from 'vite';
import { PATHS } from '../../src/foundation/config/config.paths.ts';

/** Large or seldom needed: the worker keeps these files when they are first used. */
const AT_FIRST_USE =
  /^(audio|models|icons\/(aratas|cards|favagas|hajtany|horgaszat|market|maze|stage|poi\/covers)|i18n\/(legal|quiz))\/|^icons\/(items\/\w+|icon-(512|maskable-512))\./;
/** Places that can show without a network, and the back of the cards, whose faces the game can paint. */
const AT_ONCE = /^icons\/(poi\/covers\/(well|forage|info|treasure)|cards\/back)\./;
const NO_PART_OF_THE_GAME = /^fonts\/.*\.txt$/;

export const isShell = (file: string): boolean =>
  (!AT_FIRST_USE.test(file) || AT_ONCE.test(file)) && !NO_PART_OF_THE_GAME.test(file);

/** Every address of a game server. */
const serverAddresses = (apiUrl: string) =>
  apiUrl ? Object.values(PATHS).map((path) => apiUrl.replace(/\/+$/, '') + path) : [];

function publicFiles(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(folder, join(entry.parentPath, entry.name)).replaceAll(sep, '/'));
}

/** Adds the offline worker beside the page, with the list of the files that this build really has. */
export function offlineWorker({ stamp, apiUrl }: { stamp: string; apiUrl: string }): Plugin {
  const name = 'sw.js';
  let folder = '';
  return {
    name: 'kestrine-offline',
    apply: 'build',
    enforce: 'post',
    configResolved: ({ publicDir }) => void (folder = publicDir),
    buildStart() {
      this.emitFile({ type: 'chunk', id: 'src/shell/offline/sw.ts', fileName: name });
    },
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const worker = bundle[name];
        if (worker?.type !== 'chunk') throw new Error('the offline worker is missing');
        if (worker.imports.length > 0) throw new Error('the offline worker must stand alone');
        const built = Object.keys(bundle).filter((file) => file !== name);
        const shell = ['./', ...new Set([...built, ...publicFiles(folder)])].filter(isShell);
        const told = JSON.stringify({ stamp, shell, server: serverAddresses(apiUrl) });
        worker.code = worker.code.replaceAll('__OFFLINE__', () => told);
      },
    },
  };
}
