import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DEPLOYMENT } from '../config/deployment';
import { type Answer, fakeServer } from '../testing/fakeserver';
import { type FakeStore, fakeStore } from '../testing/fakestore';

const HOUR = 3_600_000;
const USER = { id: 'u1', name: 'Ilka' };

const tokens = (n: number, expires_in: unknown = 900) => ({
  tokens: {
    access_token: `access${n}`,
    refresh_token: `refresh${n}`,
    expires_in,
    refresh_expires_at: new Date(Date.now() + HOUR).toISOString(),
  },
  user: USER,
});

let store: FakeStore;
let events: string[];
/** Tells the page that another tab has written to the store. */
let hearTab: () => void;

/** Loads the client on a new page, with `session` stored on the device if given. */
async function page(session?: object) {
  vi.resetModules();
  store = fakeStore(session ? { 'kestrine.session': JSON.stringify({ v: 1, ...session }) } : {});
  events = [];
  vi.stubGlobal('window', {
    addEventListener: (name: string, listener: () => void) => name === 'storage' && (hearTab = listener),
    dispatchEvent: (e: Event) => events.push(e.type),
  });
  const { CONFIG } = await import('../config/config');
  CONFIG.api.baseUrl = 'https://game.example';
  return {
    ...(await import('./auth')),
    ...(await import('./signout')),
    ...(await import('./api')),
    ...(await import('./accounts')),
  };
}

const stored = { refresh: 'refresh0', refreshExp: 0, user: USER };

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each<[string, object | undefined, Answer, { signedIn: boolean; requests: number; events: string[] }]>([
  ['nothing stored', undefined, null, { signedIn: false, requests: 0, events: ['kestrine:auth'] }],
  [
    'an expired session',
    { ...stored, refreshExp: 1 },
    null,
    { signedIn: false, requests: 0, events: ['kestrine:auth'] },
  ],
  ['a good session', stored, [200, tokens(1)], { signedIn: true, requests: 1, events: ['kestrine:auth'] }],
  ['no network', stored, null, { signedIn: true, requests: 1, events: ['kestrine:auth', 'kestrine:auth'] }],
  ['a broken server', stored, [503], { signedIn: true, requests: 1, events: ['kestrine:auth'] }],
  ['an answer cut off', stored, [200], { signedIn: true, requests: 1, events: ['kestrine:auth'] }],
  ['a refusal', stored, [401], { signedIn: false, requests: 1, events: ['kestrine:auth'] }],
  ['an answer without tokens', stored, [200, {}], { signedIn: true, requests: 1, events: ['kestrine:auth'] }],
  ['a proxy that refuses', stored, [403], { signedIn: true, requests: 1, events: ['kestrine:auth'] }],
  [
    'a sign-in elsewhere',
    stored,
    [401, { error: { code: 'session_replaced' } }],
    { signedIn: false, requests: 1, events: ['kestrine:auth', 'kestrine:replaced', 'kestrine:auth'] },
  ],
])('a start with %s', async (_, session, answer, expected) => {
  const sent = fakeServer(() => answer);
  const { currentUser, kiesesOka, ready, restore } = await page(session);
  expect(await restore()).toBe(expected.signedIn);
  expect(ready()).toBe(true);
  expect(currentUser()).toEqual(expected.signedIn ? USER : null);
  expect(store.entries.has('kestrine.session')).toBe(expected.signedIn);
  expect({ requests: sent.length, events }).toEqual({ requests: expected.requests, events: expected.events });
  expect(kiesesOka()).toBe(events.includes('kestrine:replaced') ? 'replaced' : null);
  expect(kiesesOka()).toBeNull();
});

test('an access token is renewed in its last minute, once for all who ask', async () => {
  let n = 0;
  const sent = fakeServer(({ url }) => (url.includes('/auth/') ? [200, tokens(++n)] : [200, {}]));
  const { accessToken, call, login } = await page();
  await login('Ilka', 'secret-word');
  vi.setSystemTime(Date.now() + 839_000);
  expect(await accessToken()).toBe('access1');
  vi.setSystemTime(Date.now() + 1000);
  await Promise.all([call('progress'), call('inventory')]);
  expect(sent.filter(({ url }) => url.endsWith('/auth/refresh'))).toHaveLength(1);
  expect(sent.slice(-2).map(({ bearer }) => bearer)).toEqual(['access2', 'access2']);
});

test('a late renewal neither brings back a signed-out player nor ends the next one’s session', async () => {
  const renewals: ((answer: Answer) => void)[] = [];
  fakeServer(({ url }) => {
    if (url.endsWith('/auth/refresh')) return new Promise((resolve) => renewals.push(resolve));
    return url.endsWith('/auth/login') ? [200, tokens(7)] : [204];
  });
  const { isLoggedIn, login, logout, restore } = await page(stored);
  const restoring = restore();
  await expect.poll(isLoggedIn).toBe(true);
  await logout();
  expect(isLoggedIn()).toBe(false);
  await login('Ilka', 'secret-word');
  renewals[0]?.([401]);
  expect(await restoring).toBe(true);
  expect(store.entries.get('kestrine.session')).toContain('refresh7');
});

test('who signs out or in in another tab does so here too', async () => {
  const sent = fakeServer(() => [200, tokens(1)]);
  const { accessToken, currentUser, login } = await page();
  await login('Ilka', 'secret-word');
  events = [];
  const hear = (session?: object) => {
    if (session) store.setItem('kestrine.session', JSON.stringify({ v: 1, ...session }));
    else store.removeItem('kestrine.session');
    hearTab();
    return currentUser()?.id;
  };
  expect([hear({ ...stored, refresh: 'renewed' }), events]).toEqual(['u1', []]);
  expect([hear(), hear({ ...stored, user: { id: 'u2', name: 'Bors' } })]).toEqual([undefined, 'u2']);
  expect(events).toEqual(['kestrine:auth', 'kestrine:auth']);
  await accessToken();
  expect(sent.at(-1)?.body).toEqual({ refresh_token: 'refresh0' });
  store.setItem('kestrine.signout', JSON.stringify({ why: 'replaced' }));
  expect([hear(), events.slice(-2)]).toEqual([undefined, ['kestrine:auth', 'kestrine:replaced']]);
});

test('a tab’s outdated token doesn’t end the session that another tab began', async () => {
  const replaced: Answer = [401, { error: { code: 'session_replaced' } }];
  fakeServer(({ url, bearer }) => {
    if (url.endsWith('/auth/login')) return [200, tokens(1)];
    if (url.endsWith('/auth/refresh')) return [200, tokens(3)];
    return bearer === 'access1' ? replaced : [200, {}];
  });
  const { call, isLoggedIn, login } = await page();
  await login('Ilka', 'secret-word');
  // While this tab slept, another device ended the session, and the player signed in again in another tab.
  store.setItem('kestrine.session', JSON.stringify({ v: 1, ...stored, refresh: 'refresh2' }));
  hearTab();
  await call('progress');
  expect(isLoggedIn()).toBe(true);
  expect(await call('progress')).toMatchObject({ status: 200 });
});

test('tokens are renewed even if locks fail', async () => {
  let n = 0;
  fakeServer(() => [200, tokens(++n)]);
  vi.stubGlobal('navigator', { locks: { request: () => Promise.reject(new Error('denied')) } });
  const { accessToken, login } = await page();
  await login('Ilka', 'secret-word');
  vi.setSystemTime(Date.now() + HOUR / 2);
  expect(await accessToken()).toBe('access2');
});

test.each(['name', 'password'])('a new %s that is confirmed after the sign-out signs nobody in', async (changed) => {
  const changes: ((answer: Answer) => void)[] = [];
  fakeServer(({ url }) => {
    if (url.endsWith(`/me/${changed}`)) return new Promise((resolve) => changes.push(resolve));
    return url.endsWith('/auth/login') ? [200, tokens(1)] : [204];
  });
  const { changePassword, isLoggedIn, login, logout, rename } = await page();
  await login('Ilka', 'secret-word');
  const changing = changed === 'name' ? rename('Ilona') : changePassword('secret-word', 'another word');
  await expect.poll(() => changes).toHaveLength(1);
  await logout();
  changes[0]?.([200, { changed: true, ...tokens(2) }]);
  expect(await changing).toMatchObject({ ok: true });
  expect(isLoggedIn()).toBe(false);
});

test('another server in the address (?api=) has a session of its own', async () => {
  const sent = fakeServer(({ url }) => (url.endsWith('/auth/login') ? [200, tokens(7)] : null));
  const home = JSON.stringify({ v: 1, ...stored });
  store = fakeStore({ 'kestrine.session': home });
  vi.stubGlobal('__DEPLOYMENT__', { ...DEPLOYMENT, apiUrl: '/api' });
  async function start(query: string) {
    vi.resetModules();
    vi.stubGlobal('location', new URL(`http://localhost:8080/${query}`));
    const game = { ...(await import('./auth')), ...(await import('./accounts')) };
    sent.length = 0;
    await game.restore();
    return { ...game, told: sent.map(({ body }) => body) };
  }
  expect((await start('')).told).toEqual([{ refresh_token: 'refresh0' }]);
  expect((await start('?api=http://localhost:8080/api/')).told).toEqual([{ refresh_token: 'refresh0' }]);

  const { login, told } = await start('?api=http://other:1');
  expect(told).toEqual([]);
  await login('Ilka', 'secret-word');
  const again = await start('?api=http://other:1/');
  expect(again.told).toEqual([{ refresh_token: 'refresh7' }]);
  await again.logout();
  expect([...store.entries].filter(([key]) => key.startsWith('kestrine.'))).toEqual([['kestrine.session', home]]);
});

test.each<[string, Answer, Answer, string]>([
  ['ban', [403, { error: { code: 'account_disabled' } }], null, 'banned'],
  ['end of the session', [401], [401], 'ended'],
  ['sign-in elsewhere, told late', [401], [401, { error: { code: 'session_replaced' } }], 'replaced'],
])('many calls that meet the same %s sign out once', async (_, refusal, renewal, told) => {
  fakeServer(({ url }) => {
    if (url.endsWith('/auth/login')) return [200, tokens(1)];
    return url.endsWith('/auth/refresh') ? renewal : refusal;
  });
  const { call, isLoggedIn, kiesesOka, login } = await page();
  await login('Ilka', 'secret-word');
  await Promise.all([call('progress'), call('inventory')]);
  expect(isLoggedIn()).toBe(false);
  expect(events.filter((name) => name !== 'kestrine:auth')).toEqual([`kestrine:${told}`]);
  expect(kiesesOka()).toBe(told === 'ended' ? null : told);
});

const form = { email: ' i@k.example ', name: ' Ilka ', password: ' pass word ', lang: 'hu', terms: '2026-10-09' };

test('only a 201 is a registration, and the password is sent as it was typed', async () => {
  const answers: Answer[] = [
    [200, tokens(1)],
    [201, { verify_required: true }],
    [201, tokens(2)],
  ];
  const sent = fakeServer(() => answers.shift() ?? null);
  const { isLoggedIn, register } = await page();
  expect(await register(form)).toMatchObject({ ok: false, code: 'unknown' });
  expect(await register(form)).toEqual({ ok: true, verifyRequired: true });
  expect({ events, signedIn: isLoggedIn() }).toEqual({ events: [], signedIn: false });
  expect(await register(form)).toEqual({ ok: true });
  expect(events).toEqual(['kestrine:auth']);
  expect(sent[0]?.body).toMatchObject({ email: 'i@k.example', name: 'Ilka', password: ' pass word ' });
});

const taken: Answer = [409, { error: { code: 'already_exists', fields: { email: 'taken' } } }];
const refusal = (status: number, code: string): Answer => [status, { error: { code } }];

test.each<[string, Answer, Answer, object]>([
  ['signs in', null, [200, tokens(1)], { ok: true }],
  ['signs in behind a proxy that gave up', [504], [200, tokens(1)], { ok: true }],
  ['asks for the mailed link', null, refusal(403, 'email_unverified'), { ok: true, verifyRequired: true }],
  ['tells of a stranger’s account', null, refusal(401, 'invalid_credentials'), { code: 'already_exists' }],
  ['tells that no answer came either', null, null, { code: 'network' }],
])('a registration whose answer was lost %s at the next try', async (_, lost, signIn, expected) => {
  const answers = [taken, lost, taken, signIn];
  const sent = fakeServer(() => answers.shift() ?? null);
  const { register } = await page();
  expect(await register(form)).toMatchObject({ code: 'already_exists', fields: { email: 'taken' } });
  expect(await register(form)).toMatchObject({ code: 'network' });
  expect(await register(form)).toMatchObject(expected);
  expect(sent.map(({ url }) => url.split('/').at(-1))).toEqual(['register', 'register', 'register', 'login']);
});

test('a new Google user must add details before any token is accepted', async () => {
  const answers: Answer[] = [
    [200, { register: { email: 'i@k.example', name: 'Ilka' }, ...tokens(1) }],
    [201, tokens(1)],
  ];
  fakeServer(() => answers.shift() ?? null);
  const { google, isLoggedIn } = await page();
  expect(await google('ticket')).toEqual({ ok: false, register: { email: 'i@k.example', name: 'Ilka' } });
  expect(isLoggedIn()).toBe(false);
  expect(await google('ticket', { name: '', lang: 'hu', terms: 'x' })).toEqual({ ok: true, created: true });
});

test.each<[string, Answer, string]>([
  ['deleted the account', [401], 'kestrine:deleted'],
  ['still has the account', [200, tokens(2)], 'kestrine:ended'],
])('after a deletion’s answer got lost, the sign-out event tells that the server %s', async (_, first, told) => {
  const renewals = [null, first];
  fakeServer(({ url, method }) => {
    if (url.endsWith('/auth/login')) return [200, tokens(1)];
    if (url.endsWith('/auth/refresh')) return renewals.length > 0 ? (renewals.shift() ?? null) : [401];
    return method === 'DELETE' ? null : [401];
  });
  const { call, deleteAccount, isLoggedIn, login } = await page();
  await login('Ilka', 'secret-word');
  expect(await deleteAccount('secret-word')).toMatchObject({ code: 'network' });
  await call('progress');
  await call('progress');
  expect([isLoggedIn(), events.filter((name) => name !== 'kestrine:auth')]).toEqual([false, [told]]);
});

test('account changes update the stored user, and a deletion needs no sign-out', async () => {
  const answers: Answer[] = [
    [200, tokens(1)],
    [502],
    [200, {}],
    [200, { user: { ...USER, name: 'Ilona' } }],
    [200, { changed: true, sessions_closed: 0, ...tokens(2) }],
    // An earlier version of the server sends no new tokens.
    [200, { changed: true }],
    [200, { deleted: true, apple_revoked: false }],
  ];
  const sent = fakeServer(() => answers.shift() ?? null);
  const { changePassword, currentUser, deleteAccount, login, rename } = await page();
  await login('Ilka', 'secret-word');
  expect(await rename('Ilona')).toMatchObject({ ok: false, code: 'network' });
  expect(await rename('Ilona')).toMatchObject({ ok: false, code: 'unknown' });
  expect(await rename(' Ilona ')).toEqual({ ok: true, name: 'Ilona' });
  expect(store.entries.get('kestrine.session')).toContain('Ilona');
  expect(await changePassword('a', 'b')).toEqual({ ok: true, closed: 0 });
  expect(store.entries.get('kestrine.session')).toContain('refresh2');
  expect(await changePassword('b', 'c')).toEqual({ ok: true, closed: 0 });
  expect(await deleteAccount('secret-word', 'google-ticket')).toEqual({ ok: true, appleRevoked: false });
  expect(sent.at(-1)).toMatchObject({ bearer: 'access2', body: { google_id_token: 'google-ticket' } });
  expect([currentUser(), store.entries.has('kestrine.session'), sent.length]).toEqual([null, false, 7]);
});
