/*
 * Checks what is remembered about a country's map, for how long, and how little of the file is
 * read to find out. A stubbed fetch plays the map service, a fake store holds the findings, and
 * the clock stands still at `NOW` unless a finding is given an earlier or later time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeStore, type FakeStore } from '../../foundation/testing/fakestore';
import { felejt, meretMB, van } from './mapfind';
import { MAGIC } from './remote';

vi.mock('./mapauth', () => ({ signedMapUrl: async (code: string) => `https://maps.example/${code}.map?token=a` }));

const NOW = 1_800_000_000_000;
const MINUTE = 60_000;
let store: FakeStore;

beforeEach(() => {
  store = fakeStore();
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
});
afterEach(() => {
  // The module is loaded once for all tests here, and they ask about 'li' again and again: an
  // answer left over would spare the next test its request.
  felejt();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function serve(status: number, body: string | ReadableStream, headers: Record<string, string> = {}) {
  const asked = vi.fn(async () => new Response(body, { status, headers }));
  vi.stubGlobal('fetch', asked);
  return asked;
}

const stored = () => JSON.parse(store.entries.get('kestrine.mapfind') ?? 'null') as unknown;
/**
 * The size comes after the slash; bytes 0 to 19 are the 20 characters of `MAGIC`.
 */
const total = (size: number) => ({ 'Content-Range': `bytes 0-19/${size}` });

// A size is kept only for a map: 131,270,217 bytes are 125.2 MB, rounded to 125, while the wrong
// letter's 9 bytes are dropped. The refusal carries the right bytes, but its status alone decides.
test.each<[string, number, string, Record<string, string>, object]>([
  ['a map', 206, MAGIC, total(131_270_217), { van: true, bajt: 131_270_217 }],
  ['a map that hides its size', 206, MAGIC, {}, { van: true }],
  ['one wrong letter', 206, 'mapsforge binary OSN', total(9), { van: false }],
  ['too short a file', 206, MAGIC.slice(1), total(19), { van: false }],
  ['a login page', 200, '<html>'.repeat(9), {}, { van: false }],
  ['a refusal', 403, MAGIC, {}, { van: false }],
])('%s is remembered', async (_, status, body, headers, finding) => {
  const asked = serve(status, body, headers);
  const { van: exists } = finding as { van: boolean };
  // Two calls at once share one request, through the promise kept while it runs.
  expect(await Promise.all([van('li'), van('li')])).toEqual([exists, exists]);
  const request = expect.objectContaining({ headers: { Range: 'bytes=0-19' }, cache: 'no-store' }) as unknown;
  expect(asked).toHaveBeenCalledExactlyOnceWith('https://maps.example/li.map?token=a', request);
  expect(stored()).toEqual({ li: { ...finding, at: NOW } });
  expect(meretMB('li')).toBe('bajt' in finding ? 125 : null);
});

test('of a server that sends the whole file only the start is read', async () => {
  // The stream never closes, so reading it to the end would hang. With status 200 and no
  // Content-Range the size is taken from Content-Length: 5,242,880 bytes are 5 MB.
  let sent = 0;
  const cancel = vi.fn();
  const body = new ReadableStream({
    pull: (controller) => controller.enqueue(new TextEncoder().encode(sent++ ? 'x'.repeat(1000) : MAGIC)),
    cancel,
  });
  serve(200, body, { 'Content-Length': '5242880' });
  expect(await van('li')).toBe(true);
  expect(meretMB('li')).toBe(5);
  expect(cancel).toHaveBeenCalled();
  // Not exactly 1, because a stream may fetch chunks ahead of its reader.
  expect(sent).toBeLessThan(4);
});

// An age must be below its limit, so exactly 24 hours asks again. A finding dated in the future
// has a negative age and is not used either.
test.each([
  ['found 23 hours ago', true, 23 * 60, 0],
  ['found 24 hours ago', true, 24 * 60, 1],
  ['missing 29 minutes ago', false, 29, 0],
  ['missing 31 minutes ago', false, 31, 1],
  ['missing in the future', false, -1, 1],
])('asking again about a map %s', async (_, known, minutes, requests) => {
  store.entries.set('kestrine.mapfind', JSON.stringify({ li: { van: known, at: NOW - minutes * MINUTE } }));
  const asked = serve(206, MAGIC);
  // A missing map that is asked about again is now found, since the server has one.
  expect(await van('li')).toBe(known || requests > 0);
  expect(asked).toHaveBeenCalledTimes(requests);
});

test('a network error isn’t remembered; hu and us need no request', async () => {
  const asked = vi.fn(async () => Promise.reject(new TypeError('Failed to fetch')));
  vi.stubGlobal('fetch', asked);
  expect([await van('hu'), await van('us'), await van('')]).toEqual([true, false, false]);
  expect(asked).not.toHaveBeenCalled();
  // The failure leaves neither a finding nor a running request, so the second call asks again.
  expect([await van('li'), await van('li')]).toEqual([false, false]);
  expect(asked).toHaveBeenCalledTimes(2);
  expect(stored()).toBeNull();
});
