import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { StartError } from '../../server/core/run';
import { AREAS } from './tags';

function run(command: 'osmconvert' | 'osmfilter', folder: string, ...parameters: string[]): void {
  // These programs write their temporary files to the folder in which they are started.
  const { error, status } = spawnSync(command, parameters, { cwd: folder, stdio: 'inherit' });
  if (error) throw new StartError('The Debian package osmctools is missing.');
  if (status !== 0) throw new StartError(`\n${command} failed. Perhaps the disk is full.`);
}

/**
 * Most castles, town halls and churches are drawn as areas, but the map writer makes points of interest only from
 * points. So this writes a file with the areas' middles, to be merged with the extract.
 */
export function middlesOf(extract: string, folder: string): string {
  const middles = join(folder, 'middles.osm');
  const filter = [`--keep=${AREAS.kept}`, `--drop=${AREAS.dropped}`];
  run('osmconvert', folder, extract, '-o=all.o5m');
  // A whole country would be too much for the next step.
  run('osmfilter', folder, 'all.o5m', ...filter, '-o=areas.o5m');
  run('osmconvert', folder, 'areas.o5m', '--all-to-nodes', '-o=points.o5m');
  // Leaves out the areas' corners, and gives each middle a version, which the map writer needs and some extracts lack.
  run('osmfilter', folder, 'points.o5m', ...filter, '--fake-author', `-o=${middles}`);
  return middles;
}
