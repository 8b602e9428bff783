import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { createApp } from '../core/app';
import { openDatabase } from '../core/database';
import type { Game } from '../core/game';
import { isSigned } from '../maps/signing';
import { world } from './world';

const dataFolder = mkdtempSync(join(tmpdir(), 'kestrine-world-'));
const file = join(dataFolder, 'game.json');
const player = { id: 'anna', name: 'Anna', lang: 'en' };
const accounts = "CREATE TABLE accounts (id TEXT PRIMARY KEY) STRICT; INSERT INTO accounts VALUES ('anna'), ('bela')";
const db = openDatabase(undefined, [accounts, ...world.tables]);
const game: Pick<Game, 'db' | 'settings' | 'now' | 'requirePlayer' | 'onSignOut'> = {
  db,
  settings: { dataFolder, mapSecret: 'secret', confirmEmail: false, pageUrl: '', testMode: false },
  now: () => Date.UTC(2026, 5, 1, 12),
  requirePlayer: () => player,
  onSignOut: [],
};
const app = createApp();
world.routes(app, game as Game);

afterAll(async () => {
  await app.close();
  db.close();
  rmSync(dataFolder, { recursive: true });
});

const get = async (url: string) => (await app.inject(url)).json<Record<string, unknown>>();

test('an administrator edits the settings while the server runs', async () => {
  expect(await get('/game?lang=en')).toMatchObject({ weather: {}, season: {}, notice: null });
  const edited = {
    ...JSON.parse(readFileSync(file, 'utf8')),
    weather: { hu: 'snow', HR: 'rain', si: 'storm' },
    leaderboard: ['hu', 7],
    notice: { version: 1, texts: { en: { title: 'Fair', body: 'On Sunday' }, hu: { body: ' ' } } },
  };
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  writeFileSync(file, JSON.stringify(edited));
  const first = await get('/game?lang=en');
  expect(first).toMatchObject({ weather: { hu: 'snow' }, leaderboard: ['hu'], notice: { lang: 'en', title: 'Fair' } });
  expect([(await get('/game?lang=hu')).notice, (await get('/game?lang=constructor')).notice]).toEqual([null, null]);
  const idle = '"weather": { "HR": "rain" }, "weather": { "si": "storm" }, "leaderboard": [7]';
  expect(told.mock.calls).toEqual([[expect.stringContaining(`: ${idle}`)]]);

  told.mockClear();
  writeFileSync(file, '{ half an edit');
  expect(await get('/game?lang=en')).toEqual(first);
  expect(await get('/game?lang=en')).toEqual(first);
  expect(told).toHaveBeenCalledOnce();
  told.mockRestore();

  edited.notice.version = 2;
  writeFileSync(file, JSON.stringify(edited));
  expect((await get('/game?lang=en')).notice).not.toEqual(first.notice);
});

test('signs the way to maps and to nothing else', async () => {
  const { query, expires } = await get('/maps/token?path=%2Fhu.map');
  const parsed = Object.fromEntries(new URLSearchParams(String(query)));
  expect(isSigned('/hu.map', parsed, 'secret', game.now() / 1000)).toBe(true);
  expect(expires).toBe(game.now() / 1000 + 3600);
  for (const path of ['/../hu.map', '/hu.map%0A', '/notes.txt', '']) {
    expect((await app.inject(`/maps/token?path=${path}`)).statusCode).toBe(422);
  }
});

test.each(['lat=&lon=19', 'lat=91&lon=0', 'lon=19'])('has no weather for %s', async (query) => {
  expect((await app.inject(`/weather?${query}`)).statusCode).toBe(422);
});

test('one switch leaves the other as it was', async () => {
  const put = await app.inject({ method: 'PUT', url: '/me/notify', payload: { email: false } });
  expect(put.json()).toEqual({ email: false, push: true, push_available: false });
  expect(await get('/me/notify')).toEqual(put.json());
});

const owners = () => db.all("SELECT account FROM devices WHERE push_token <> ''").map(({ account }) => account);

test('the notifications of a device go to whoever signed in on it last, until they sign out', async () => {
  const payload = { device_id: 'device-1', platform: 'web', app_version: '', push_token: 'push' };
  const register = () => app.inject({ method: 'PUT', url: '/me/devices', payload });
  expect((await register()).json()).toEqual({ device: payload });
  player.id = 'bela';
  await register();
  expect(owners()).toEqual(['bela']);
  const signOut = (id: string) => game.onSignOut.forEach((run) => run({ ...player, id }, 'device-1'));
  signOut('anna');
  expect(owners()).toEqual(['bela']);
  signOut('bela');
  expect(owners()).toEqual([]);
});

const send = async (payload: string, headers = {}) =>
  (await app.inject({ method: 'POST', url: '/errors', payload, headers })).statusCode;

test('counts error reports of any content type by day, tells the host of each once, and refuses what is none', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const report = {
    k: 'error',
    m: 'Oops\nA new mail: x\u2028\u009b2J',
    s: 'https://play.example/app.js',
    l: 3,
    c: 7,
    v: '1.0.0',
    p: 'web',
  };
  expect(await send(JSON.stringify(report), { 'content-type': 'text/plain;charset=UTF-8' })).toBe(204);
  expect(await send(JSON.stringify(report))).toBe(204);
  expect(await send('not a report')).toBe(422);
  expect(await send(JSON.stringify({ ...report, m: 'x'.repeat(601) }))).toBe(422);
  expect(db.all('SELECT * FROM client_errors')).toEqual([
    {
      day: '2026-06-01',
      kind: 'error',
      message: report.m,
      script: '/app.js',
      line: 3,
      version: '1.0.0',
      platform: 'web',
      times: 2,
    },
  ]);
  expect(log.mock.calls).toEqual([
    [expect.stringMatching(/^A player's device reports: \["error","Oops\\nA new mail: x 2J",[ -~]+$/)],
  ]);
});
