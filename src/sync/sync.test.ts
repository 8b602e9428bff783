import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Answer, fakeServer, type SentRequest } from '../foundation/testing/fakeserver';
import type { ProgressBundle } from '../foundation/client/wire';
import { conquer, mill, MILL, startChronicle } from '../game/chronicle/testing';
import type { SyncState } from './memory';

const PROGRESS = { xp: 0, coins: 70, hp: 30, elixir: 50, deaths: 0, daily: null, eagle: 0, seq: 1, exists: true };
const STAMP = '2026-03-07T10:00:00.000Z';

type Answers = Record<string, Answer | ((request: SentRequest) => Answer | Promise<Answer>)>;

/** The answers, by method and path, of a server that knows a player with 70 coins. */
const SERVER: Answers = {
  'GET /me/progress': [200, PROGRESS],
  'PUT /me/progress': ({ body }) => [200, { ...(body as object), seq: 2 }],
  'GET /inbox': [200, { rows: [], cursor: '' }],
  'GET /me/inventory': [200, { items: {}, spent: {} }],
  'GET /me/avatar': [404],
  'GET /chronicle': [200, { rows: [], cursor: '', more: false }],
};

const picture = { stamp: 0, isRefused: false };

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse(STAMP) });
  vi.stubGlobal('document', new EventTarget());
  // Newer versions of Node have locks, which would outlive the page that a test has left.
  vi.stubGlobal('navigator', undefined);
  Object.assign(picture, { stamp: 0, isRefused: false });
  vi.doMock('../game/avatar/avatar', () => ({
    avatarStamp: () => picture.stamp,
    exportAvatar: () => ({ builtin: 'farkas' }),
    adoptRemote({ at }: { at: number }) {
      if (!picture.isRefused) picture.stamp = at;
      return !picture.isRefused;
    },
  }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.doUnmock('../game/avatar/avatar');
});

/** An answer that comes when the test says so. */
function lateAnswer() {
  const door: { open?: (answer: Answer) => void } = {};
  const answer = new Promise<Answer>((resolve) => (door.open = resolve));
  return { late: () => answer, come: (given: Answer) => door.open?.(given) };
}

/** The game with its sync running, nobody signed in yet. */
async function start(answers: Answers = {}, settings = {}) {
  const device = await startChronicle({}, '');
  const { CONFIG } = await import('../foundation/config/config');
  Object.assign(CONFIG.sync, settings);
  const { announce } = await import('../foundation/events');
  const sync = await import('./sync');
  const { wipeGame } = await import('./wipe');
  const server = { ...SERVER, ...answers };
  const sent = fakeServer((request) => {
    const { [nameOf(request)]: answer = [200, {}] as const } = server;
    return typeof answer === 'function' ? answer(request) : answer;
  });
  const synced = vi.fn();
  sync.afterFirstSync(synced);
  sync.start();
  await sync.idle();
  return {
    ...device,
    sync,
    server,
    sent,
    synced,
    wipeGame,
    /** The requests since the last call. */
    requests: () => sent.splice(0).map(nameOf),
    signIn: async (id: string) => {
      device.signIn(id);
      announce('kestrine:auth');
      await sync.idle();
    },
  };
}

const nameOf = ({ method, url }: SentRequest) => `${method} ${new URL(url).pathname}`;

test('a new device takes the account’s state before it sends its own', async () => {
  const { player, requests, signIn, sync, synced } = await start();
  expect([sync.settled(), sync.hasAccountState(), synced.mock.calls.length]).toEqual([false, false, 0]);
  await signIn('ilka');
  expect(requests().slice(0, 6)).toEqual([
    ...Object.keys(SERVER).filter((name) => name.startsWith('GET')),
    'PUT /me/progress',
  ]);
  expect([player.coins, sync.hasAccountState(), synced.mock.calls.length]).toEqual([70, true, 1]);
});

/** Every value differs from a new player's. */
const SAVED: Required<Omit<ProgressBundle, 'agreed' | 'wipes' | 'change'>> = {
  xp: 900,
  coins: 70,
  hp: 31,
  elixir: 40,
  name: 'Ilka',
  daily: '2026-03-07',
  deaths: 2,
  streak: { last: '2026-03-07', n: 3 },
  guards: { pool: 4, hired: 5, spent: 1, places: { [MILL]: { n: 1, until: Date.parse(STAMP) + 1, at: 1 } } },
  eagle: Date.parse(STAMP),
  missions: { rev: 5 },
};

test('all that the server keeps of a player comes to a new device, and a new value goes up alone', async () => {
  const { player, sent, signIn, sync } = await start({ 'GET /me/progress': [200, { ...SAVED, exists: true }] });
  await signIn('ilka');
  const saves = sent.filter((request) => nameOf(request) === 'PUT /me/progress');
  expect(saves.map(({ body }) => body)).toMatchObject([SAVED]);

  expect(await sync.push()).toBe(false);
  const news = Object.assign(player.snapshot(), { steps: { today: 1 } });
  vi.spyOn(player, 'snapshot').mockReturnValue(news);
  expect([await sync.push(), await sync.push()]).toEqual([true, false]);
});

test('after a first pull without progress nothing goes up, and the timer tries again', async () => {
  const items = { makk: 3 };
  const { player, requests, server, signIn, sync } = await start({
    'GET /me/progress': [503],
    'GET /me/inventory': [200, { items, spent: {} }],
  });
  await signIn('ilka');
  player.addCoins(5);
  expect(await sync.push(true)).toBe(false);
  expect(requests().filter((name) => !name.startsWith('GET'))).toEqual([]);

  server['GET /me/progress'] = [200, PROGRESS];
  await vi.advanceTimersByTimeAsync(15_000);
  expect(requests()).toContain('PUT /me/progress');
  expect([player.coins, sync.hasAccountState()]).toEqual([70, true]);
});

test('a death before the account’s experience has loaded costs none of it', async () => {
  const { player, sent, server, signIn } = await start({ 'GET /me/progress': [503] });
  await signIn('ilka');
  player.die();
  server['GET /me/progress'] = [200, { ...PROGRESS, xp: 900 }];
  await vi.advanceTimersByTimeAsync(15_000);
  expect(player.xp).toBe(900);
  expect(sent.find((request) => nameOf(request) === 'PUT /me/progress')?.body).toMatchObject({ xp: 900, deaths: 1 });
});

test('data from a failed first pull is never uploaded for another player', async () => {
  const items = { makk: 3 };
  const { sent, server, signIn } = await start({
    'GET /me/progress': [503],
    'GET /me/inventory': [200, { items, spent: {} }],
  });
  await signIn('ilka');
  Object.assign(server, SERVER);
  await signIn('bors');
  const bags = sent.filter((request) => nameOf(request) === 'PUT /me/inventory');
  expect(bags.map(({ bearer, body }) => [bearer, body])).toEqual([['bors', { items: {}, spent: {} }]]);
});

test('a player who signs in during a sync gets a new one, without the other’s data', async () => {
  const { late, come } = lateAnswer();
  const { player, sent, server, signIn } = await start({
    'GET /me/progress': late,
  });
  const first = signIn('ilka');
  await expect.poll(() => sent).toHaveLength(1);
  server['GET /me/progress'] = [200, { ...PROGRESS, coins: 20 }];
  const second = signIn('bors');
  come([200, PROGRESS]);
  await Promise.all([first, second]);
  expect(player.coins).toBe(20);
  expect(sent.slice(1).every(({ bearer }) => bearer === 'bors')).toBe(true);
});

const idsOf = ({ body }: SentRequest) => (body as { rows: { id: string }[] }).rows.map(({ id }) => id);

test('each row of a long chronicle goes up once, and none that came down', async () => {
  const theirs = { id: 'theirs', key: 'k', type: 'mill', name: '', kind: 'quiz', at: STAMP };
  const { chronicle, player, sent, signIn, sync } = await start({ 'GET /chronicle': [200, { rows: [theirs] }] });
  const rows = Array.from({ length: 2100 }, (_, n) => {
    return { id: `row${n}`, place: `p${n % 100}`, type: 'mill', name: '', at: n, by: 'Ilka', kind: 'quiz' };
  });
  chronicle.mergeRemote(rows);
  await signIn('ilka');
  player.addCoins(1);
  await sync.push();
  const uploads = sent.filter((request) => nameOf(request) === 'POST /chronicle');
  const batches = uploads.map(idsOf);
  expect(batches.map((ids) => ids.length)).toEqual([...Array<number>(10).fill(200), 100]);
  expect(batches.flat().toSorted()).toEqual(rows.map(({ id }) => id).toSorted());
});

test('rows blocked by a proxy are sent again, at first one alone; a picture isn’t', async () => {
  const { chronicle, player, sent, server, signIn, sync } = await start({
    'POST /chronicle': [403],
    'PUT /me/avatar': [403],
  });
  const row = { place: 'p', type: 'mill', name: '', by: 'Ilka', kind: 'quiz' };
  chronicle.mergeRemote(['a', 'b', 'c'].map((id, at) => ({ ...row, id, at })));
  picture.stamp = 5;
  await signIn('ilka');
  player.addCoins(1);
  await sync.push();
  server['POST /chronicle'] = [200, {}];
  await vi.advanceTimersByTimeAsync(30_000);
  const uploads = sent.filter((request) => nameOf(request) === 'POST /chronicle');
  expect(uploads.map(idsOf)).toEqual([['a', 'b', 'c'], ['a'], ['a'], ['b', 'c']]);
  expect(sent.filter((request) => nameOf(request) === 'PUT /me/avatar')).toHaveLength(1);
});

test('a long chronicle gets through a line that carries only short lists in time', async () => {
  const arrived = new Set<string>();
  const { chronicle, signIn } = await start({
    'POST /chronicle'(request) {
      const ids = idsOf(request);
      if (ids.length > 150) return null;
      for (const id of ids) arrived.add(id);
      return [200, {}];
    },
  });
  const row = { type: 'mill', name: '', by: 'Ilka', kind: 'quiz' };
  chronicle.mergeRemote(
    Array.from({ length: 900 }, (_, at) => ({ ...row, id: `row${at}`, place: `p${at % 100}`, at })),
  );
  await signIn('ilka');
  await vi.advanceTimersByTimeAsync(120_000);
  expect(arrived.size).toBe(900);
});

/** A chronicle of 40 pages, each with a place that the player won. */
function pageOf({ url }: SentRequest): Answer {
  const n = Number(new URL(url).searchParams.get('after'));
  const row = { id: `claim${n}`, key: `mill${n}`, type: 'mill', name: '', kind: 'claim', by: 'Ilka', at: STAMP };
  return [200, { rows: [row], cursor: String(n + 1), more: n < 39 }];
}

test('a chronicle of any length comes at once, and goes on soon where an answer got lost', async () => {
  let answers = 30;
  const { chronicle, requests, signIn } = await start({
    'GET /chronicle': (request) => (answers-- === 0 ? [503] : pageOf(request)),
  });
  await signIn('ilka');
  expect(chronicle.myPlaces()).toHaveLength(30);
  requests();
  await vi.advanceTimersByTimeAsync(15_000);
  expect(chronicle.myPlaces()).toHaveLength(40);
  const asked = requests();
  expect(asked.filter((name) => name === 'GET /chronicle')).toHaveLength(10);
  // The server may know other owners of the new places.
  expect(asked.slice(asked.lastIndexOf('GET /chronicle'))).toContain('POST /places/mine');
  await vi.advanceTimersByTimeAsync(15_000);
  expect(requests()).not.toContain('GET /chronicle');
});

test('what a full device can’t store of the chronicle comes again in the next run', async () => {
  const { chronicle, requests, signIn, store } = await start({ 'GET /chronicle': pageOf });
  const { syncState } = await import('./memory');
  const setItem = store.setItem.bind(store);
  store.setItem = (key, value) => {
    if (key === 'kestrine.chronicle') throw new Error('The store is full.');
    setItem(key, value);
  };
  await signIn('ilka');
  expect(chronicle.myPlaces()).toHaveLength(40);
  expect(syncState()).toMatchObject({ cursor: '', missing: true });
  requests();
  await signIn('ilka');
  expect(requests().filter((name) => name === 'GET /chronicle')).toHaveLength(1);
});

const WON_ELSEWHERE: Answer = [200, { ...PROGRESS, xp: 900 }];

test.each<[string, Answers, boolean]>([
  ['while the chronicle comes', { 'GET /chronicle': lateAnswer().late }, false],
  ['unless experience came', { 'GET /me/progress': WON_ELSEWHERE, 'GET /chronicle': lateAnswer().late }, true],
  ['also by the answer to a save', { 'PUT /me/progress': WON_ELSEWHERE, 'GET /me/progress': lateAnswer().late }, true],
  ['once its answer got lost', { 'GET /chronicle': [503] }, true],
  ['without a network', { 'GET /me/progress': null, 'GET /chronicle': null }, false],
])('whether places may be missing on a device that had them all: %s', async (_, answers, missing) => {
  const { player, sent, server, signIn } = await start();
  const { syncState } = await import('./memory');
  await signIn('ilka');
  Object.assign(server, answers);
  player.addCoins(1);
  sent.length = 0;
  void signIn('ilka');
  await vi.advanceTimersByTimeAsync(100);
  expect(sent.length).toBeGreaterThan(1);
  expect(syncState().missing).toBe(missing);
});

test('a row that the server refuses holds up no other, and isn’t sent again', async () => {
  const arrived: string[] = [];
  const { chronicle, player, requests, signIn, sync } = await start({
    'POST /chronicle'(request) {
      if (idsOf(request).includes('row7')) return [422];
      arrived.push(...idsOf(request));
      return [200, {}];
    },
  });
  const rows = Array.from({ length: 300 }, (_, n) => {
    return { id: `row${n}`, place: `p${n}`, type: 'mill', name: '', at: n, by: 'Ilka', kind: 'quiz' };
  });
  chronicle.mergeRemote(rows);
  await signIn('ilka');
  expect([new Set(arrived).size, arrived.length]).toEqual([299, 299]);
  requests();
  player.addCoins(1);
  await sync.push();
  expect(requests()).not.toContain('POST /chronicle');
});

test('a picture that the store refused is fetched again, one that it took never', async () => {
  picture.isRefused = true;
  const { signIn } = await start({ 'GET /me/avatar': [200, { avatar: { builtin: 'farkas', updated_at: STAMP } }] });
  await signIn('ilka');
  expect(picture.stamp).toBe(0);
  picture.isRefused = false;
  await signIn('ilka');
  expect(picture.stamp).toBe(Date.parse(STAMP));
  picture.isRefused = true;
  await signIn('ilka');
  expect(picture.stamp).toBe(Date.parse(STAMP));
});

test.each([
  [1000, 4999, 5000],
  [0, 14_999, 15_000],
  [20_000, 19_999, 20_000],
])('with %i ms between saves, nothing is saved after %i ms but after %i', async (everyMs, before, after) => {
  const { player, requests, signIn } = await start({}, { everyMs });
  const begun = Date.now();
  await signIn('ilka');
  requests();
  player.addCoins(1);
  await vi.advanceTimersByTimeAsync(before - (Date.now() - begun));
  expect(requests()).toEqual([]);
  await vi.advanceTimersByTimeAsync(after - before);
  expect(requests()).toContain('PUT /me/progress');
});

const LETTER = { id: 'x'.repeat(36), at: STAMP, key: 'msg.lost', params: {}, read: false };

test.each<[string, Answers, (page: Document) => Promise<unknown> | void]>([
  [
    'at the player’s return',
    {},
    (page) => {
      for (const visibilityState of ['hidden', 'visible']) {
        Object.assign(page, { visibilityState });
        page.dispatchEvent(new Event('visibilitychange'));
      }
    },
  ],
  [
    'when a letter tells of it',
    { 'GET /inbox/ping': [200, { seq: 1 }], 'GET /inbox': [200, { rows: [LETTER], cursor: '1' }] },
    () => vi.advanceTimersByTimeAsync(60_000),
  ],
])('a place lost while the game was open is lost here %s', async (_, news, happens) => {
  const device = await start();
  await device.signIn('ilka');
  conquer(device, mill, Date.now());
  const results = [{ key: MILL, status: 'lost', owner: 'Bors', since: null }];
  Object.assign(device.server, { 'POST /places/mine': [200, { results, extra: [] }], ...news });
  expect(device.chronicle.isMine(mill)).toBe(true);
  await happens(document);
  // Today's gift waits while the server is being asked.
  await expect.poll(() => [device.chronicle.isMine(mill), device.sync.isAskingServer()]).toEqual([false, false]);
});

test('today’s gift waits until the server is asked anew, or is found out of reach', async () => {
  const [before, after] = [lateAnswer(), lateAnswer()];
  const { sent, server, signIn, sync } = await start();
  await signIn('ilka');
  Object.assign(server, {
    'PUT /me/progress': before.late,
    'GET /me/progress': after.late,
    'GET /inbox': lateAnswer().late,
  });
  sent.length = 0;
  void sync.push(true);
  await expect.poll(() => sent).toHaveLength(1);
  for (const visibilityState of ['hidden', 'visible']) {
    Object.assign(document, { visibilityState });
    document.dispatchEvent(new Event('visibilitychange'));
  }
  // A request that failed while the player was away says nothing about the network now.
  before.come(null);
  await expect.poll(() => sent.map(nameOf)).toContain('GET /me/progress');
  expect(sync.isAskingServer()).toBe(true);
  after.come(null);
  await expect.poll(() => sync.isAskingServer()).toBe(false);
});

test('a wipe in another tab stops this tab’s sync', async () => {
  const { late, come } = lateAnswer();
  const { player, sent, server, signIn, store } = await start();
  await signIn('ilka');
  server['GET /me/progress'] = late;
  const pass = signIn('ilka');
  const asked = sent.length;
  await expect.poll(() => sent).toHaveLength(asked + 1);
  const state = JSON.parse(store.getItem('kestrine.sync') ?? '') as { life: number };
  store.setItem('kestrine.sync', JSON.stringify({ ...state, life: state.life + 1, owed: { ilka: 'wipe' } }));
  store.setItem('kestrine.coins', '10');
  window.dispatchEvent(Object.assign(new Event('storage'), { key: 'kestrine.coins' }));
  come([200, PROGRESS]);
  await pass;
  expect(player.coins).toBe(10);
  expect(sent).toHaveLength(asked + 1);
});

test('an offline wipe clears only this device, and is sent first when back online', async () => {
  const { player, requests, server, signIn, wipeGame } = await start();
  await signIn('ilka');
  server['DELETE /me/data'] = null;
  requests();
  expect(await wipeGame()).toBe(false);
  expect(player.coins).toBe(10);
  server['DELETE /me/data'] = [200, { wipes: 1 }];
  server['GET /me/progress'] = [200, { exists: false, wipes: 1 }];
  requests();
  await vi.advanceTimersByTimeAsync(15_000);
  // This server keeps no sums: the bag is sent separately.
  expect(requests().slice(0, 3)).toEqual(['DELETE /me/data', 'PUT /me/progress', 'PUT /me/inventory']);
  expect(player.coins).toBe(10);
});

const changeOf = (body: unknown) => (body as ProgressBundle).change;
const sums = (coins: number) => ({ purse: { coins, elixir: 50, hired: 0, spent: 0 }, items: {}, spent: {} });

test.each([
  [
    'the unfinished change, and then the rest',
    { ledger: 'phone', change: { id: 'old', to: sums(80), gifts: {} } },
    [
      { id: 'old', from: sums(70), to: sums(80) },
      { from: sums(80), to: sums(85) },
    ],
  ],
  ['plain values without a ledger', { ledger: '' }, [undefined]],
])('after an update, the server is told %s', async (_, left, told) => {
  const { player, sent, signIn, store, sync } = await start({
    'PUT /me/progress': ({ body }) => [200, { ...(body as object), sums: changeOf(body)?.to }],
  });
  await signIn('ilka');
  const { user, joined } = JSON.parse(store.getItem('kestrine.sync') ?? '') as SyncState;
  store.setItem('kestrine.sync', JSON.stringify({ user, joined, sums: sums(70), ...left }));
  sent.length = 0;
  player.setCoins(85);
  await sync.push();
  const saves = sent.filter((request) => nameOf(request) === 'PUT /me/progress');
  expect(saves.map(({ body }) => changeOf(body))).toMatchObject(told);
  expect(player.coins).toBe(85);
});

test('if the sync engine fails to load, a new player gets a new game, saved once it loads', async () => {
  const engine = { isLost: true };
  vi.doMock('./engine', async (original) => {
    if (engine.isLost) throw new TypeError('Failed to fetch dynamically imported module');
    return original();
  });
  const { player, requests, server, signIn, sync } = await start();
  await signIn('ilka');
  player.addCoins(500);
  await signIn('bors');
  expect([player.coins, sync.isSyncMissing(), await sync.push(), requests()]).toEqual([10, true, false, []]);
  server['GET /me/progress'] = [200, { exists: false }];
  engine.isLost = false;
  await vi.advanceTimersByTimeAsync(15_000);
  await sync.idle();
  expect([sync.isSyncMissing(), requests()]).toEqual([false, expect.arrayContaining(['PUT /me/progress'])]);
  vi.doUnmock('./engine');
});

test('with a full store, the server still gets changes, not totals', async () => {
  let coins = 70;
  const { player, signIn, store, sync } = await start({
    'GET /me/progress': () => [200, { ...PROGRESS, coins, sums: sums(coins) }],
    'PUT /me/progress': ({ body }) => {
      const { from, to } = changeOf(body) ?? { from: sums(0), to: sums(0) };
      coins += to.purse.coins - from.purse.coins;
      return [200, { ...(body as object), coins, sums: sums(coins) }];
    },
  });
  await signIn('ilka');
  store.full = true;
  for (const _ of ['a first change', 'a second one']) {
    player.addCoins(8);
    // Meanwhile the player's other device wins.
    coins += 50;
    await sync.push();
  }
  expect([player.coins, coins]).toEqual([186, 186]);
});
