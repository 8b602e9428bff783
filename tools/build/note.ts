import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import type { Deployment } from '../../src/foundation/config/deployment.ts';

/** The file that says with which settings the page was built. */
export const NOTE = '.made-with.json';

/** Writes the note as the last file of a build. A build empties the folder first, so a page with a note is complete. */
export const noteSettings = (settings: Omit<Deployment, 'stamp'>): Plugin => ({
  name: 'kestrine-note',
  apply: 'build',
  writeBundle: {
    order: 'post',
    sequential: true,
    handler: ({ dir = '' }) => writeFileSync(join(dir, NOTE), JSON.stringify(settings)),
  },
});
