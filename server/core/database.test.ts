import { spawnSync } from 'node:child_process';
import {
  chmodSync,
  chownSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sqlite from 'node-sqlite3-wasm';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { openDatabase } from './database';

vi.mock('node:child_process', async (original) => {
  const processes = await original<typeof import('node:child_process')>();
  return { ...processes, spawnSync: vi.fn(processes.spawnSync) };
});
const hasLocks = spawnSync('flock', ['--help']).error === undefined;
const folder = mkdtempSync(join(tmpdir(), 'kestrine-'));
const file = join(folder, 'game.sqlite');
afterAll(() => rmSync(folder, { recursive: true }));
afterEach(() => void vi.restoreAllMocks());

/** The text of a file; empty for a folder, such as the database's lock. */
const readIfFile = (path: string) => (statSync(path).isFile() ? readFileSync(path, 'latin1') : '');

/** Commits a change, then dies in the middle of one that has partly reached the file. */
const VICTIM = `
  import { openDatabase } from ${JSON.stringify(new URL('database.ts', import.meta.url).href)};
  const db = openDatabase(process.argv[1], []);
  db.run("PRAGMA cache_size = 10");
  db.run("UPDATE purse SET coins = 2");
  db.transaction(() => {
    db.run("UPDATE purse SET coins = 3, note = hex(randomblob(2000))");
    process.kill(process.pid, 'SIGKILL');
  });`;
const runVictim = (path: string) =>
  spawnSync(process.execPath, ['--import', 'tsx', '--input-type=module', '-e', VICTIM, path], { encoding: 'utf8' });

test('a server killed while it writes loses nothing that was saved', () => {
  // The data file as earlier servers stored it.
  const earlier = new sqlite.Database(file);
  earlier.exec(`CREATE TABLE purse (coins INTEGER, note TEXT);
    WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100)
    INSERT INTO purse SELECT 1, hex(zeroblob(2000)) FROM n`);
  earlier.close();

  // Windows doesn't report signals.
  expect(runVictim(file).signal).toBe(process.platform === 'win32' ? null : 'SIGKILL');
  // Another program has the killed server's process id now.
  writeFileSync(`${file}.owner`, `${process.ppid} 1`);

  const db = openDatabase(file, []);
  expect(db.all('PRAGMA integrity_check')).toEqual([{ integrity_check: 'ok' }]);
  expect(db.all('SELECT coins, count(*) AS n FROM purse GROUP BY coins')).toEqual([{ coins: 2, n: 100 }]);
  expect(runVictim(file).stderr).toContain('in use');
  db.close();
  expect(readdirSync(folder)).toEqual(['game.sqlite']);
});

test.skipIf(!hasLocks)('of two containers, where both servers have the same process id, one gets the file', () => {
  const first = openDatabase(file, []);
  expect(() => openDatabase(file, [])).toThrow('in use');
  // The first server ends just after the second has opened the `.owner` file.
  vi.mocked(spawnSync).mockImplementationOnce((...command) => {
    first.close();
    return spawnSync(...command);
  });
  const second = openDatabase(file, []);
  expect(() => openDatabase(file, [])).toThrow('in use');
  second.close();
});

test('what was deleted is readable nowhere, nor what an earlier server deleted', async () => {
  const left = () => readdirSync(folder).flatMap((name) => readIfFile(join(folder, name)).match(/[a-z]+@home/g) ?? []);
  const other = join(folder, 'other.sqlite');
  const earlier = new sqlite.Database(other);
  earlier.exec(`CREATE TABLE mails (mail TEXT); INSERT INTO mails VALUES ('ilka@home'), ('bors@home');
    DELETE FROM mails WHERE mail = 'ilka@home'`);
  earlier.close();
  expect(left()).toContain('ilka@home');
  // Where root starts the server, the file may belong to another user, and must stay theirs.
  if (process.getuid?.() === 0) chownSync(other, 7, 8);
  chmodSync(other, 0o640);
  const rights = () => (({ uid, gid, mode }) => [uid, gid, mode])(statSync(other));
  const before = rights();

  // A full disk doesn't keep the server from starting, and the next start tries again.
  const told = vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(sqlite.Database.prototype, 'run').mockImplementationOnce(() => {
    throw new Error('database or disk is full');
  });
  openDatabase(other, []).close();
  expect(told).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('disk is full'));
  expect(left()).toContain('ilka@home');
  const db = openDatabase(other, []);
  expect(left()).toEqual(['bors@home']);
  expect(rights()).toEqual(before);

  db.run('DELETE FROM mails');
  await expect.poll(left).toEqual([]);
  db.close();
  expect(told).toHaveBeenCalledTimes(1);
});

test('where processes don’t tell when they began, the server starts again after a power cut', () => {
  vi.stubGlobal('process', Object.create(process, { platform: { value: 'win32' } }));
  const note = `${file}.owner`;
  writeFileSync(note, `${process.ppid} `);
  expect(() => openDatabase(file, [])).toThrow('in use');
  utimesSync(note, 1, 1);
  openDatabase(file, []).close();
  // The note of a copy names the server that works on the original.
  writeFileSync(note, `${process.ppid}  1 ${folder}/original/game.sqlite.owner`);
  openDatabase(file, []).close();
  vi.unstubAllGlobals();
});

test('who starts with a damaged copy of a running game is told so', () => {
  const told = vi.spyOn(console, 'error').mockReturnValue();
  const copy = join(folder, 'copy.sqlite');
  const pages = readFileSync(file);
  writeFileSync(copy, pages.fill(7, 4096, 8192));
  openDatabase(copy, []).close();
  expect(told).not.toHaveBeenCalled();
  writeFileSync(`${copy}.owner`, '1 1');
  openDatabase(copy, []).close();
  expect(told).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('copy.sqlite is damaged'));
  // If nothing in the file can be read, the server doesn't start.
  writeFileSync(copy, pages.fill(7));
  writeFileSync(`${copy}.owner`, '1 1');
  expect(runVictim(copy).stderr).toMatch(/Error: .*copy\.sqlite is damaged/);
});

test('a text that the database would cut is refused, and the next one taken', () => {
  const db = openDatabase(undefined, ['CREATE TABLE words (word TEXT PRIMARY KEY)']);
  const add = (word: string) => db.run('INSERT INTO words VALUES (?)', [word]);
  for (const word of ['oak\0a', 'oak\0b']) expect(() => add(word)).toThrow('validation_failed');
  add('oak');
  expect(() => add('oak')).toThrow('UNIQUE');
  add('ash');
  expect(db.all('SELECT word FROM words ORDER BY word')).toEqual([{ word: 'ash' }, { word: 'oak' }]);
  db.close();
});

test('what can’t be undone waits until all is stored', () => {
  const db = openDatabase(undefined, ['CREATE TABLE words (word TEXT PRIMARY KEY)']);
  const sent: string[] = [];
  const tell = (word: string) =>
    db.transaction(() => {
      db.whenStored(() => sent.push(word));
      db.run('INSERT INTO words VALUES (?)', [word]);
    });
  const tellBoth = (...words: string[]) => db.transaction(() => words.forEach(tell));
  tellBoth('oak', 'ash');
  expect(() => tellBoth('elm', 'oak')).toThrow('UNIQUE');
  tell('fir');
  expect(sent).toEqual(['oak', 'ash', 'fir']);
  db.close();
});
