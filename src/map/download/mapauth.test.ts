/*
 * Measures how long an answer about a signature is reused, by moving a faked clock and counting
 * the requests that reach a fake server. Each test loads the module anew, since the answers are
 * kept in a map inside it and would otherwise serve the next test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Answer } from '../../foundation/testing/fakeserver';
import { fakeServer } from '../../foundation/testing/fakeserver';

const T = 1_800_000_000;

beforeEach(() => {
  vi.resetModules();
  // Only Date is faked, so real timers go on running while the code awaits.
  vi.useFakeTimers({ now: T * 1000, toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/**
 * The config is imported after the reset, so that the spies sit on the same object that mapauth
 * then reads.
 */
async function load(api = 'https://api.example') {
  const { CONFIG } = await import('../../foundation/config/config');
  vi.spyOn(CONFIG.maps, 'baseUrl', 'get').mockReturnValue('https://maps.example/');
  vi.spyOn(CONFIG.api, 'baseUrl', 'get').mockReturnValue(api);
  return import('./mapauth');
}

const URL_OF_MAP = 'https://maps.example/hu.map';
const SIGNED = `${URL_OF_MAP}?token=a`;

// `reused` is the last second at which the first answer still serves, -1 if it never does; `asked`
// is the first at which a new request goes out. An end at T + 3600 less 60 seconds must be later
// than now: true at 3539, no longer at 3540.
test.each<[string, Answer, string, { reused: number; asked: number }]>([
  [
    'a signature, until a minute before its end',
    [200, { query: 'token=a', expires: T + 3600 }],
    SIGNED,
    { reused: 3539, asked: 3540 },
  ],
  ['a signature without an end, once', [200, { query: 'token=a' }], SIGNED, { reused: -1, asked: 0 }],
  ['a server that signs nothing, for five minutes', [200, { query: '' }], URL_OF_MAP, { reused: 299, asked: 300 }],
  ['no answer, not at all', null, URL_OF_MAP, { reused: -1, asked: 0 }],
  ['a refusal, not at all', [429, {}], URL_OF_MAP, { reused: -1, asked: 0 }],
])('keeps %s', async (_, answer, url, { reused, asked }) => {
  const sent = fakeServer(() => answer);
  const { signedMapUrl } = await load();
  expect(await signedMapUrl('HU')).toBe(url);
  expect(sent).toMatchObject([{ url: 'https://api.example/maps/token?path=%2Fhu.map', bearer: undefined }]);
  if (reused >= 0) {
    vi.setSystemTime((T + reused) * 1000);
    // 'HU' and 'hu' lead to the same path, under which the answer is kept, so the second spelling
    // needs no request.
    expect(await signedMapUrl('hu')).toBe(url);
    expect(sent).toHaveLength(1);
  }
  vi.setSystemTime((T + asked) * 1000);
  await signedMapUrl('hu');
  expect(sent).toHaveLength(2);
});

test('without a game server nothing is asked', async () => {
  const sent = fakeServer(() => null);
  const { signedMapUrl } = await load('');
  expect(await signedMapUrl('hu')).toBe(URL_OF_MAP);
  expect(sent).toEqual([]);
});
