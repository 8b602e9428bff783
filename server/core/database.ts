import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import sqlite from 'node-sqlite3-wasm';

export type Value = string | number | null | Uint8Array;
export type Row = Record<string, Value>;

/** The one way to the stored data. Values always travel as parameters, never inside the SQL. */
export interface Database {
  all<T extends object = Row>(sql: string, values?: Value[]): T[];
  get<T extends object = Row>(sql: string, values?: Value[]): T | undefined;
  /** The number of rows that changed. */
  run(sql: string, values?: Value[]): number;
  /** Everything or nothing. May be nested. */
  transaction<T>(work: () => T): T;
  close(): void;
}

function isAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

/** When a process began, which tells it from a later one with the same id; empty where only Linux could say. */
function startOf(pid: number): string | undefined {
  if (!isAlive(pid)) return undefined;
  if (process.platform !== 'linux') return '';
  const [state, ...numbers] = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ').at(-1)?.split(' ') ?? [];
  // A killed process stays listed until its parent asks after it.
  return state === 'Z' ? undefined : numbers[18];
}

/** One server owns a file at a time; the lock of one that was killed is taken over. */
function takeOver(file: string): void {
  const owner = `${file}.owner`;
  if (existsSync(owner)) {
    const [pid, start] = readFileSync(owner, 'utf8').split(' ');
    const isInUse = pid !== String(process.pid) && start !== undefined && startOf(Number(pid)) === start;
    if (isInUse) throw new Error(`${file} is in use by the server with process id ${pid}.`);
    rmSync(`${file}.lock`, { recursive: true, force: true });
  }
  writeFileSync(owner, `${process.pid} ${startOf(process.pid)}`);
}

/** Opens the data file, or a database in memory without one, and brings its tables up to date. */
export function openDatabase(file: string | undefined, tables: readonly string[]): Database {
  if (file) {
    mkdirSync(dirname(file), { recursive: true });
    takeOver(file);
  }
  const db = new sqlite.Database(file);
  // This build never rolls an interrupted write back; in a log, which needs the lock first, there is nothing to roll back.
  if (file) db.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL');
  db.exec('PRAGMA foreign_keys = ON');
  for (const table of tables) db.exec(table);

  return {
    all: <T extends object>(sql: string, values: Value[] = []) => db.all(sql, values) as T[],
    get: <T extends object>(sql: string, values: Value[] = []) => (db.get(sql, values) ?? undefined) as T | undefined,
    run: (sql, values = []) => db.run(sql, values).changes,
    transaction(work) {
      if (db.inTransaction) return work();
      db.exec('BEGIN');
      try {
        const result = work();
        db.exec('COMMIT');
        return result;
      } catch (error) {
        db.exec('ROLLBACK');
        throw error;
      }
    },
    close() {
      db.close();
      if (file) rmSync(`${file}.owner`, { force: true });
    },
  };
}
