import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../config/config';
import { type Answer, fakeServer } from '../testing/fakeserver';
import { call, leaderboard, onNetworkResult, type PathOrKey, ping, placesArea, request, setAuth, urlFor } from './api';

const hooks = {
  token: vi.fn(async (): Promise<string | null> => 'old'),
  isLoggedIn: () => true,
  account: vi.fn(() => 'u1'),
  retry: vi.fn(async (): Promise<string | null> => 'new'),
  replaced: vi.fn(),
  banned: vi.fn(),
};

beforeEach(() => {
  CONFIG.api.baseUrl = 'https://game.example//';
  setAuth(hooks);
  vi.clearAllMocks();
});
afterEach(() => void vi.unstubAllGlobals());

test.each<[PathOrKey, string]>([
  ['place?key=a%20b', 'https://game.example/places?key=a%20b'],
  ['/me/inventory', 'https://game.example/me/inventory'],
  ['constructor' as PathOrKey, 'https://game.example/constructor'],
])('%s is at %s', (path, url) => expect(urlFor(path)).toBe(url));

const refused = (status: number, code: string): Answer => [status, { error: { code } }];

test.each<[string, Answer[], { requests: number; status: number; retry: number; replaced: number; banned: number }]>([
  ['an expired token', [[401], [200, {}]], { requests: 2, status: 200, retry: 1, replaced: 0, banned: 0 }],
  ['a token refused twice', [[401], [401]], { requests: 2, status: 401, retry: 1, replaced: 0, banned: 0 }],
  [
    'a replaced session',
    [refused(401, 'session_replaced')],
    { requests: 1, status: 401, retry: 0, replaced: 1, banned: 0 },
  ],
  [
    'a disabled account',
    [refused(403, 'account_disabled')],
    { requests: 1, status: 403, retry: 0, replaced: 0, banned: 1 },
  ],
])('a call with %s', async (_, answers, { requests, status, retry, replaced, banned }) => {
  const sent = fakeServer(() => answers.shift() ?? null);
  expect((await call('progress'))?.status).toBe(status);
  expect(sent.map(({ bearer }) => bearer)).toEqual(['old', 'new'].slice(0, requests));
  expect(hooks.retry).toHaveBeenCalledTimes(retry);
  expect(hooks.replaced).toHaveBeenCalledTimes(replaced);
  expect(hooks.banned).toHaveBeenCalledTimes(banned);
});

test.each<[string, Answer]>([
  ['an expired token', [401]],
  ['a replaced session', refused(401, 'session_replaced')],
])('a late answer about %s doesn’t affect an account that has signed in since', async (_, answer) => {
  const sent = fakeServer(() => {
    hooks.account.mockReturnValue('u2');
    return answer;
  });
  await call('progress');
  hooks.account.mockReturnValue('u1');
  expect(sent).toHaveLength(1);
  expect([hooks.retry.mock.calls, hooks.replaced.mock.calls]).toEqual([[], []]);
});

test('without a server or a player nothing is sent', async () => {
  const sent = fakeServer(() => [200, {}]);
  hooks.token.mockResolvedValueOnce(null);
  expect(await call('progress')).toBeNull();
  CONFIG.api.baseUrl = '';
  expect([await request('captcha'), await call('game', { auth: false }), await ping()]).toEqual([null, null, null]);
  expect(sent).toEqual([]);
});

test('any answer, even an error, counts as online; silence doesn’t', async () => {
  const heard: boolean[] = [];
  onNetworkResult((answered) => void heard.push(answered));
  fakeServer(({ url }) => (url.endsWith('/health') ? [503] : null));
  expect(await ping()).toBe(false);
  expect(await request('captcha')).toBeNull();
  expect(heard).toEqual([true, false]);
});

test.each([
  [200, undefined],
  [401, undefined],
  [413, 413],
  [502, 502],
])('an HTML answer with status %i counts as %s', async (status, counted) => {
  const heard = vi.fn();
  onNetworkResult(heard);
  const headers = { 'Content-Type': 'Text/HTML; charset=utf-8' };
  vi.stubGlobal('fetch', async () => new Response('<h1>Blocked</h1>', { status, headers }));
  expect((await request('verify'))?.status).toBe(counted);
  expect(heard).toHaveBeenCalledTimes(counted ? 1 : 0);
});

test('a request that hangs is given up', async () => {
  vi.stubGlobal(
    'fetch',
    (_: string, { signal }: RequestInit) =>
      new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(new Error('aborted')))),
  );
  expect(await request('captcha', { timeoutMs: 5 })).toBeNull();
});

test('without a token the leaderboard is loaded as a guest; 503 means not ready', async () => {
  hooks.token.mockResolvedValueOnce(null);
  const sent = fakeServer(() => [503, {}]);
  expect(await leaderboard('hu')).toEqual({ nemKesz: true });
  expect(sent).toHaveLength(1);
  expect(sent[0]).toMatchObject({ url: 'https://game.example/leaderboard?country=hu', bearer: undefined });
});

test('an area’s bounds have five decimals', async () => {
  const sent = fakeServer(() => [200, { places: 'none' }]);
  expect(await placesArea({ minLon: 17, minLat: 47.1, maxLon: 18, maxLat: 47.123456 })).toBeNull();
  expect(sent[0]?.url).toBe('https://game.example/places/area?bbox=17.00000,47.10000,18.00000,47.12346');
});
