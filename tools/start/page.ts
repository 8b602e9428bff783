import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'vite';
import { deploymentFromEnv } from '../build/deployment';

export const PAGE_FOLDER = 'dist';
/** Written after each build, which empties the folder first: what the page was made with, and when. */
const MADE_WITH = join(PAGE_FOLDER, '.made-with.json');
const SOURCES = ['src', 'public', 'tools/build', 'index.html', 'vite.config.ts', 'package-lock.json'];

function lastChange(path: string): number {
  const stat = statSync(path);
  const inside = stat.isDirectory() ? readdirSync(path).map((name) => lastChange(join(path, name))) : [];
  return Math.max(stat.mtimeMs, ...inside);
}

function stands(settings: string): boolean {
  try {
    const madeAt = statSync(MADE_WITH).mtimeMs;
    return readFileSync(MADE_WITH, 'utf8') === settings && SOURCES.every((source) => lastChange(source) < madeAt);
  } catch {
    return false;
  }
}

/** Packages the page if anything changed. Otherwise players would download it anew after each restart. */
export async function packagePage(): Promise<void> {
  const settings = JSON.stringify(deploymentFromEnv());
  if (stands(settings)) return;
  await build({ logLevel: 'warn' });
  writeFileSync(MADE_WITH, settings);
}
