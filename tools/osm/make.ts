import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { StartError, wordsFor } from '../../server/core/run';
import { mapsFolderOf, settingsFromEnv } from '../../server/core/settings';
import { COUNTRIES } from '../../server/places/countries';
import { tagFile } from './tags';

/** Where a Debian package keeps its Java archives. */
function archives(name: string): string {
  const { stdout } = spawnSync('dpkg', ['-L', name], { encoding: 'utf8' });
  const folder = /^(.*)\/[^/]+\.jar$/m.exec(stdout ?? '')?.[1];
  if (!folder) throw new StartError(`The Debian package ${name} is missing.`);
  return `${folder}/*`;
}

/** Writes a country's map from an OpenStreetMap extract; `options` go to the map writer. */
function makeMap(extract: string, code: string, options: string[]): string {
  const classPath = ['osmosis', 'libmapsforge-java'].map(archives).join(':');
  const work = mkdtempSync(join(tmpdir(), 'osm-'));
  const tags = join(work, 'tags.xml');
  writeFileSync(tags, tagFile());
  const folder = mapsFolderOf(settingsFromEnv());
  mkdirSync(folder, { recursive: true });
  const reader = extract.endsWith('.pbf') ? '--read-pbf' : '--read-xml';
  const comment = `comment=kestrine/1 v:${new Date().toISOString()} name:${code}`;
  const file = join(folder, `${code}.map`);
  const task = [reader, `file=${extract}`, '--mapfile-writer', `file=${file}.part`, comment, `tag-conf-file=${tags}`];
  // Otherwise it would go on for minutes without enough memory.
  const java = ['-Xmx4g', '-XX:+ExitOnOutOfMemoryError', '-cp', classPath, 'org.openstreetmap.osmosis.core.Osmosis'];
  const { status } = spawnSync('java', [...java, ...task, 'tag-values=true', ...options], { stdio: 'inherit' });
  rmSync(work, { recursive: true });
  if (status !== 0) {
    const remedy = ' Perhaps 4 GB of memory are too little: then add type=hd at the end of the command.';
    throw new StartError(`\nThe map writer failed.${options.includes('type=hd') ? '' : remedy}`);
  }
  renameSync(`${file}.part`, file);
  return file;
}

const [extract = '', code = '', ...options] = process.argv.slice(2);
try {
  if (!extract || !COUNTRIES.includes(code)) {
    throw new StartError('Name the extract and the country, Britain as gb: tsx tools/osm/make.ts hungary.osm.pbf hu');
  }
  console.log(`Made ${makeMap(extract, code, options)}`);
} catch (error) {
  console.error(wordsFor(error));
  process.exitCode = 1;
}
