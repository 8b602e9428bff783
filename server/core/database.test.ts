import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sqlite from 'node-sqlite3-wasm';
import { afterAll, expect, test } from 'vitest';
import { openDatabase } from './database';

const folder = mkdtempSync(join(tmpdir(), 'kestrine-'));
const file = join(folder, 'game.sqlite');
afterAll(() => rmSync(folder, { recursive: true }));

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

test('a server killed while it writes loses nothing that was saved', () => {
  // As earlier servers stored it.
  const earlier = new sqlite.Database(file);
  earlier.exec(`CREATE TABLE purse (coins INTEGER, note TEXT);
    WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100)
    INSERT INTO purse SELECT 1, hex(zeroblob(2000)) FROM n`);
  earlier.close();

  const command = ['--import', 'tsx', '--input-type=module', '-e', VICTIM, file];
  const runVictim = () => spawnSync(process.execPath, command, { encoding: 'utf8' });
  expect(runVictim().signal).toBe('SIGKILL');
  // Another program has got its process id since.
  writeFileSync(`${file}.owner`, `${process.ppid} 1`);

  const db = openDatabase(file, []);
  expect(db.all('PRAGMA integrity_check')).toEqual([{ integrity_check: 'ok' }]);
  expect(db.all('SELECT coins, count(*) AS n FROM purse GROUP BY coins')).toEqual([{ coins: 2, n: 100 }]);
  expect(runVictim().stderr).toContain('in use');
  db.close();
  expect(readdirSync(folder)).toEqual(['game.sqlite']);
});
