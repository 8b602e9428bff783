import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { isWhole } from '../../src/map/file/header';
import { headerOf } from './source-node';

/** What is known about a file that has the name of a map. */
interface Finding {
  size: number;
  /** When the file or its rights changed last. */
  changed: number;
  /** The reason why nobody can play with this file, if there is one. */
  fault?: string | undefined;
}

/** The latest findings, by folder and file name, so that an unchanged file's header isn't read again. */
const findings = new Map<string, ReadonlyMap<string, Finding>>();

/** The reason why nobody can play with this file, if there is one. The players' devices check a map in the same way. */
export function faultOf(file: string): string | undefined {
  try {
    return isWhole(headerOf(file)) ? undefined : 'not all of it is there';
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code) throw error;
    return 'it is no map in Mapsforge format';
  }
}

function inspect(file: string, before: Finding | undefined): Finding {
  try {
    const { size, ctimeMs: changed } = statSync(file);
    return before?.size === size && before.changed === changed ? before : { size, changed, fault: faultOf(file) };
  } catch (error) {
    // NaN makes the next call check the file again: the system may allow later what it refuses now, even if the file
    // stays the same.
    return { size: 0, changed: NaN, fault: (error as Error).message };
  }
}

/**
 * Bytes of the maps in the folder that players can have now, by country. The log names the other files, once for each
 * fault.
 */
export function mapsIn(folder: string): Record<string, number> {
  const before = findings.get(folder);
  const names = readdirSync(folder).filter((name) => /^[a-z]{2}\.map$/.test(name));
  const found = new Map(names.map((name) => [name, inspect(join(folder, name), before?.get(name))]));
  findings.set(folder, found);

  const maps: Record<string, number> = {};
  for (const [name, { size, fault }] of found) {
    if (!fault) maps[name.slice(0, 2)] = size;
    else if (fault !== before?.get(name)?.fault) {
      console.error(`${join(folder, name)} isn't offered to players: ${fault}`);
    }
  }
  return maps;
}
