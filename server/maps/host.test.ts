import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { testServer } from '../testing';
import { createMapHost } from './host';
import { isSigned, signedQuery } from './signing';

const home = mkdtempSync(join(tmpdir(), 'kestrine-maps-'));
const folder = join(home, 'maps');
/** A map file whose header lists one zoom interval. The tiles of this interval end with the file. */
const map = Buffer.from(Array.from({ length: 100_000 }, (_, i) => i % 251));
map.fill(0, map.write('mapsforge binary OSM'), 100);
map[68] = 1;
map.writeUInt32BE(map.length, 84);
const open = createMapHost({ folder });
const closed = createMapHost({ folder, secret: 'secret' });
let port = 0;

beforeAll(async () => {
  await open.listen({ host: '127.0.0.1', port: 0 });
  port = (open.server.address() as AddressInfo).port;
  writeFileSync(join(folder, 'hu.map'), map);
  writeFileSync(join(folder, 'notes.txt'), 'private');
  writeFileSync(join(home, 'hr.map'), 'outside');
});
afterAll(async () => {
  await Promise.all([open.close(), closed.close()]);
  // Windows keeps the folder until the last answer has closed its file.
  await rm(home, { recursive: true, maxRetries: 5 });
});

const get = (path: string, init: RequestInit = {}) => fetch(`http://127.0.0.1:${port}${path}`, init);
const offered = async () => (await get('/maps.json')).json();

test.each([
  ['the whole file', undefined, 200, map, null],
  ['its first bytes', 'bytes=0-19', 206, map.subarray(0, 20), 'bytes 0-19/100000'],
  ['a range past its end', 'bytes=99990-200000', 206, map.subarray(99_990), 'bytes 99990-99999/100000'],
  ['its last bytes', 'bytes=-5', 206, map.subarray(-5), 'bytes 99995-99999/100000'],
  ['nothing behind its end', 'bytes=100000-', 416, undefined, 'bytes */100000'],
])('serves %s', async (_, range, status, bytes, contentRange) => {
  const answer = await get('/hu.map', { headers: { Origin: 'http://localhost:8080', ...(range && { Range: range }) } });
  expect(answer.status).toBe(status);
  expect(answer.headers.get('content-range')).toBe(contentRange);
  expect(answer.headers.get('access-control-allow-origin')).toBeTruthy();
  const body = Buffer.from(await answer.arrayBuffer());
  if (!bytes) return;
  expect(answer.headers.get('content-length')).toBe(String(bytes.length));
  expect(answer.headers.get('content-type')).toBe('application/octet-stream');
  expect(body.equals(bytes)).toBe(true);
});

test('lists what the folder holds at the moment, for pages of other origins too', async () => {
  writeFileSync(join(folder, 'li.map'), map);
  const list = await get('/maps.json', { headers: { Origin: 'https://kestrine.example' } });
  expect(list.headers.get('access-control-allow-origin')).toBeTruthy();
  expect(list.headers.get('cache-control')).toBe('no-store');
  expect(await list.json()).toEqual({ hu: 100_000, li: 100_000 });
  rmSync(join(folder, 'li.map'));
  expect(await offered()).toEqual({ hu: 100_000 });
});

const file = (code: string) => join(folder, `${code}.map`);

test('offers a map once all of it has come, and names other files in the log, each once', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  writeFileSync(file('at'), map.subarray(0, 50_000));
  writeFileSync(file('be'), '');
  writeFileSync(file('bg'), 'a text file');
  mkdirSync(file('cz'));
  // The one kind of link that Windows allows everybody.
  symlinkSync(join(home, 'nowhere'), file('ch'), 'junction');
  const codes = ['at', 'be', 'bg', 'cz', 'ch'];

  expect(await offered()).toEqual({ hu: 100_000 });
  for (const code of codes) {
    expect((await get(`/${code}.map`)).status).toBe(404);
    expect(told.mock.calls.join('\n')).toContain(file(code));
  }
  writeFileSync(file('at'), map);
  expect(await offered()).toEqual({ at: 100_000, hu: 100_000 });
  expect((await get('/at.map')).status).toBe(200);
  expect(told).toHaveBeenCalledTimes(codes.length);
  told.mockRestore();
  for (const code of codes) rmSync(file(code), { recursive: true });
});

test('names no file of the server when something fails', async () => {
  const lost = createMapHost({ folder: join(home, 'lost') });
  rmSync(join(home, 'lost'), { recursive: true });
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { statusCode, body } = await lost.inject('/maps.json');
  expect([statusCode, body]).toEqual([500, '{"error":{"code":"server_error"}}']);
  told.mockRestore();
});

test('tells the size without the file, and allows pages of other origins to ask for ranges', async () => {
  const head = await get('/hu.map', { method: 'HEAD' });
  expect([head.status, head.headers.get('content-length')]).toEqual([200, '100000']);
  const asks = { Origin: 'http://localhost:8080', 'Access-Control-Request-Method': 'GET' };
  const preflight = await get('/hu.map', {
    method: 'OPTIONS',
    headers: { ...asks, 'Access-Control-Request-Headers': 'range' },
  });
  expect(preflight.ok).toBe(true);
  expect(preflight.headers.get('access-control-allow-headers')).toMatch(/range/i);
});

// `request` sends the path as it is, while `fetch` would normalise it first.
test.each(['/', '/si.map', '/notes.txt', '/../hr.map', '/%2e%2e%2fhr.map', '/..%5chr.map', '/hu.map/', '/hu.map%00'])(
  'has nothing at %s',
  async (path) => {
    const status = await new Promise((resolve, reject) => {
      request({ host: '127.0.0.1', port, path }, (answer) => resolve(answer.resume().statusCode))
        .on('error', reject)
        .end();
    });
    expect(status).toBe(404);
  },
);

test('with a secret, the game server’s word opens a map until its time has passed; the list is open', async () => {
  const server = testServer({ mapSecret: 'secret' }, { now: Date.now });
  const hosts = [server.app, closed].map((app) => app.listen({ host: '127.0.0.1', port: 0 }));
  const [gameServer, mapHost] = await Promise.all(hosts);
  const token = await fetch(`${gameServer}/maps/token?path=%2Fhu.map`);
  const { query, expires } = (await token.json()) as { query: string; expires: number };
  const statuses = () =>
    Promise.all(
      [`/hu.map?${query}`, '/hu.map', '/maps.json'].map(async (path) => (await fetch(mapHost + path)).status),
    );

  expect(await statuses()).toEqual([200, 403, 200]);
  vi.useFakeTimers({ now: expires * 1000, toFake: ['Date'] });
  expect(await statuses()).toEqual([403, 403, 200]);
  vi.useRealTimers();
  await server.app.close();
});

test.each([
  ['as it was made', {}, true],
  ['for another file', { path: '/hr.map' }, false],
  ['after its time', { now: 1000 }, false],
  ['with its time put off', { expires: '2000' }, false],
  ['with another secret', { secret: 'guess' }, false],
  ['with a cut token', { token: 'x' }, false],
  ['with two tokens', { token: ['a', 'b'] }, false],
])('a signature %s', (_, change, valid) => {
  const made = Object.fromEntries(new URLSearchParams(signedQuery('/hu.map', 1000, 'secret')));
  const { path, secret, now, ...query } = { path: '/hu.map', secret: 'secret', now: 999, ...made, ...change };
  expect(isSigned(path, query, secret, now)).toBe(valid);
});
