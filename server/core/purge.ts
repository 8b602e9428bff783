import {
  chmodSync,
  chownSync,
  existsSync,
  mkdirSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join } from 'node:path';
import sqlite from 'node-sqlite3-wasm';
import { hasRoom } from './disk';

/** A write-ahead log. This build of SQLite needs an exclusive lock for it, so nobody else can read the file. */
export const EXCLUSIVE_WAL = 'PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL';

/** The `user_version` of a file in which no deleted data is left. */
export const CLEAN = 1;

/** Whether the whole file can be read and written. */
export function isIntact(file: string): boolean {
  const db = new sqlite.Database(file);
  try {
    db.exec(EXCLUSIVE_WAL);
    return db.get('PRAGMA quick_check(1)')?.quick_check === 'ok';
  } catch {
    return false;
  } finally {
    db.close();
  }
}

/** Copies the file without what was deleted. False if the file was cleaned before. */
function cleanCopy(file: string, copy: string): boolean {
  const old = new sqlite.Database(file);
  try {
    old.exec(EXCLUSIVE_WAL);
    if (old.get('PRAGMA user_version')?.user_version === CLEAN) return false;
    if (old.get('PRAGMA quick_check(1)')?.quick_check !== 'ok') throw new Error('it is damaged');
    mkdirSync(dirname(copy));
    const { size, uid, gid, mode } = statSync(file);
    if (!hasRoom(dirname(copy), { bytes: size })) throw new Error('the disk has no room for a copy');
    // The copy takes the place of a file that may belong to another user than the one who starts the game today.
    writeFileSync(copy, '');
    chownSync(copy, uid, gid);
    chmodSync(copy, mode);
    old.run('VACUUM INTO ?', [copy]);
  } finally {
    old.close();
  }
  const made = new sqlite.Database(copy);
  // This write also flushes the whole copy to the disk.
  made.exec(`PRAGMA user_version = ${CLEAN}`);
  made.close();
  return true;
}

/**
 * Earlier servers left deleted data readable in the file. So a copy without that data replaces the file, once: cleaning
 * the file itself would take as much memory as the file is large. No error here keeps the server from starting.
 */
export function purgeDeletedData(file: string): void {
  try {
    const home = realpathSync(file);
    const folder = `${home}.new`;
    const removeCopy = () => rmSync(folder, { recursive: true, force: true });
    // A killed server may have left its copy.
    removeCopy();
    try {
      const copy = join(folder, 'copy');
      if (!cleanCopy(file, copy)) return;
      // The database would take the old file's log for the copy's.
      if (existsSync(`${file}-wal`)) throw new Error('its log could not be closed');
      renameSync(copy, home);
    } finally {
      removeCopy();
    }
  } catch (error) {
    console.error(`What was deleted stays readable in ${file}, until a later start removes it: ${String(error)}`);
  }
}
