import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';
import { STAMPED } from '../../src/shell/offline/requests.ts';

/** Lets browsers keep the stamped files of the local page for ever, and with them the scripts' compiled code. */
export const lastingFiles = (): Plugin => ({
  name: 'kestrine-lasting',
  configurePreviewServer({ config, middlewares }) {
    middlewares.use(({ url = '' }, answer, next) => {
      const [path = ''] = url.split('?');
      if (STAMPED.test(path) && existsSync(resolve(config.root, config.build.outDir, path.slice(1)))) {
        answer.setHeader('Cache-Control', 'public, max-age=31536000, immutable');
      }
      next();
    });
  },
});
