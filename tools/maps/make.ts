import { lstatSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { headerOf } from '../../server/maps/source-node';
import { hash } from '../../src/foundation/rng';
import { croatia } from './countries/croatia';
import { hungary } from './countries/hungary';
import { encodeCountry } from './file/writer';

const COUNTRIES = { hu: hungary, hr: croatia };

/** The day that the invented countries were surveyed on; a fixed one, so that their files never differ. */
const SURVEYED = '2026-10-01';

/** The maker named in the header, which tells these maps from those of real countries. */
const MAKER = 'kestrine';

/**
 * Makes the maps that are missing from the folder or come from older versions of this code, and returns the files that
 * it wrote. A real country's map is never replaced.
 */
export function makeMaps(folder: string): string[] {
  mkdirSync(folder, { recursive: true });
  const version = recipeVersion();
  const made: string[] = [];
  for (const [code, country] of Object.entries(COUNTRIES)) {
    const file = join(folder, `${code}.map`);
    const comment = `kestrine/1 v:${version} osm:${SURVEYED.replaceAll('-', '')} built:1 name:${code}`;
    if (shouldKeep(file, comment)) continue;
    const bytes = encodeCountry(country(), { comment, createdBy: MAKER, created: Date.parse(SURVEYED) });
    // A server that reads the folder must never meet half a map.
    writeFileSync(`${file}.part`, bytes);
    renameSync(`${file}.part`, file);
    made.push(file);
  }
  return made;
}

/** Changes with every edit of the code in this folder, even of a comment. */
function recipeVersion(): string {
  const here = fileURLToPath(new URL('.', import.meta.url));
  const sources = readdirSync(here, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))
    .toSorted();
  return hash(sources.map((name) => readFileSync(join(here, name), 'utf8')).join('\n')).toString(36);
}

function shouldKeep(file: string, comment: string): boolean {
  try {
    const header = headerOf(file);
    return header.createdBy !== MAKER || header.comment === comment;
  } catch (error) {
    // A file that can't be opened may still be a real map, such as a link to a disk that isn't mounted yet.
    const isRefused = (error as NodeJS.ErrnoException).code !== undefined;
    return isRefused && lstatSync(file, { throwIfNoEntry: false }) !== undefined;
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const [folder] = process.argv.slice(2);
  if (!folder) throw new Error('Name the folder for the maps: tsx tools/maps/make.ts <folder>');
  for (const file of makeMaps(folder)) console.log(`Made ${file}`);
}
