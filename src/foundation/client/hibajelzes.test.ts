/*
 * Checks which uncaught errors are reported, how often, and in what form they leave. The beacon,
 * fetch, the page's address and the server's presence are all stubbed; by default the beacon
 * accepts and fetch fails. The reports sent, the keys of known errors and the listening flag live
 * in the module, so each load() begins a new run with an empty count.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

/**
 * The mock reads this at each call, so a test can switch the server off and on within one run.
 */
const server = { there: true };
vi.mock('./api', () => ({ enabled: () => server.there, urlFor: (key: string) => `https://api.test/${key}` }));

const sendBeacon = vi.fn<(url: string, content: string) => boolean>();
const fetch = vi.fn<(url: string, options: RequestInit) => Promise<void>>();

async function load() {
  vi.resetModules();
  return import('./hibajelzes');
}

beforeEach(() => {
  server.there = true;
  sendBeacon.mockReset().mockReturnValue(true);
  fetch.mockReset().mockRejectedValue(new Error('offline'));
  vi.stubGlobal('location', new URL('https://game.test/play/'));
  vi.stubGlobal('navigator', { sendBeacon });
  vi.stubGlobal('fetch', fetch);
});
afterEach(() => void vi.unstubAllGlobals());

// The script error pattern is anchored at both ends, so further text lets a message through, while
// "failed to fetch" matches anywhere. A relative file is resolved against the page and counts as
// its own; another port is another host, and an address that can't be parsed is foreign.
test.each([
  ['Script error.', '', false],
  ['script ERROR', '', false],
  ['Script error. And more', '', true],
  ['TypeError: failed to fetch', '', false],
  ['  ', '', false],
  ['broken', 'app.js?v=1', true],
  ['broken', 'https://game.test:444/app.js', false],
  ['broken', 'https://extension.test/app.js', false],
  ['broken', 'https://', false],
])('"%s" in "%s" is reported: %s', async (message, file, reported) => {
  const { jelez } = await load();
  expect(jelez('error', message, file)).toBe(reported);
  expect(sendBeacon).toHaveBeenCalledTimes(reported ? 1 : 0);
});

test('the installed app tells its own scripts by scheme and host', async () => {
  vi.stubGlobal('location', new URL('capacitor://localhost/index.html'));
  const { jelez } = await load();
  expect(jelez('error', 'broken', 'capacitor://localhost/app.js')).toBe(true);
  expect(jelez('error', 'broken', 'capacitor://elsewhere/app.js')).toBe(false);
});

test('an error goes out once, and a run sends no more than ten', async () => {
  const { jelez, naplo } = await load();
  server.there = false;
  // An error turned away for want of a server takes no place in the count, as the ten entries at
  // the end show.
  expect(jelez('error', 'broken')).toBe(false);
  server.there = true;
  expect(jelez('error', 'broken', 'a.js', 1, 1)).toBe(true);
  // The column isn't part of the key, so the same message on the same line is a repeat.
  expect(jelez('error', 'broken', 'a.js', 1, 2)).toBe(false);
  for (let line = 2; line <= 10; line++) expect(jelez('error', 'broken', 'a.js', line)).toBe(true);
  expect(jelez('error', 'broken', 'a.js', 11)).toBe(false);
  expect(naplo).toHaveLength(10);
});

test('a refused beacon is followed by a request, whose failure nobody hears', async () => {
  const { jelez, naplo } = await load();
  sendBeacon.mockReturnValue(false);
  // The cut at 600 characters leaves 599 letters and the space, which the trimming then removes.
  expect(jelez('promise', `${'x'.repeat(599)} ${'y'.repeat(100)}`, 'https://game.test/a.js?secret#part', 3, 4)).toBe(
    true,
  );
  const report = { k: 'promise', m: 'x'.repeat(599), s: 'https://game.test/a.js', l: 3, c: 4, v: 'dev', p: 'web' };
  expect(naplo).toEqual([report]);
  // Sending runs as far as the fetch before jelez returns, so there is nothing to wait for. The
  // fetch rejects; if that went uncaught, Vitest would fail the run.
  const [url, { body, headers }] = fetch.mock.lastCall ?? ['', {}];
  expect([url, body, headers]).toEqual(['https://api.test/clientErrors', JSON.stringify(report), undefined]);
});

test('uncaught errors are reported with text and position', async () => {
  const page = new EventTarget();
  vi.stubGlobal('window', page);
  const { init, naplo } = await load();
  init();
  init();
  // A plain Event has no fields for the error or its position, so they are put onto it.
  const raise = (type: string, detail: object) => page.dispatchEvent(Object.assign(new Event(type), detail));
  const thrown = new TypeError('no tile');
  thrown.stack = 'TypeError: no tile\n at f (chrome://x/y.js:1:1)\n at g (https://game.test/b.js?v=2:7:9)';

  raise('error', { error: thrown, filename: 'https://game.test/a.js', lineno: 5, colno: 6 });
  raise('error', { error: null, message: 'Uncaught Error: plain', filename: '', lineno: 0, colno: 0 });
  // The same error as above, but kind, file and line belong to the key, so it isn't a repeat.
  raise('unhandledrejection', { reason: thrown });
  raise('unhandledrejection', { reason: 'just text' });
  raise('unhandledrejection', { reason: undefined });
  // This object has no toString, so the attempt to get a text throws and yields an empty one. Like
  // undefined, it goes unreported: six events, four reports.
  raise('unhandledrejection', { reason: Object.create(null) });
  expect(naplo.map(({ k, m, s, l, c }) => [k, m, s, l, c])).toEqual([
    ['error', 'TypeError: no tile', 'https://game.test/a.js', 5, 6],
    ['error', 'plain', '', 0, 0],
    ['promise', 'TypeError: no tile', 'https://game.test/b.js', 7, 9],
    ['promise', 'just text', '', 0, 0],
  ]);
});
