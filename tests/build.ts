import { rm } from 'node:fs/promises';
import { build } from 'vite';

export const PAGE_FOLDER = 'node_modules/.cache/kestrine-page';

/** Packages the game once for all journeys; each names its own servers in the page's address. */
export async function setup(): Promise<void> {
  await build({ logLevel: 'warn', build: { outDir: PAGE_FOLDER, emptyOutDir: true } });
}

export const teardown = (): Promise<void> => rm(PAGE_FOLDER, { recursive: true, force: true });
