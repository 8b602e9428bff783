import { afterEach, expect, test } from 'vitest';
import { signUp, testServer } from '../testing';
import { progress } from './progress';

let server: ReturnType<typeof testServer>;
afterEach(() => server.app.close());

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

async function newPlayer(name: string) {
  server = testServer();
  const { headers } = await signUp(server, name);
  return async (method: Method, url: string, payload?: object) => {
    const answer = await server.app.inject({ method, url, headers, ...(payload && { payload }) });
    return answer.statusCode === 200 ? answer.json<Record<string, unknown>>() : answer.statusCode;
  };
}

const event = (n: number, kind: string) => ({ id: `row-${n}`, key: '|mill|1,2', kind, by: 'Ilka', at: n * 1000 });
const message = (n: number) => ({
  id: `local-${n}`,
  at: n,
  key: 'msg.level',
  params: { level: n },
  kind: 'good',
  up: true,
});

test('state is merged, named by the account and gone after a wipe', async () => {
  const send = await newPlayer('Ilka');
  expect(await send('GET', '/me/progress')).toEqual({ exists: false, seq: 0, wipes: 0 });
  const state = { xp: 500, coins: 20, hp: 30, elixir: 50, deaths: 0, daily: '2031-01-01', eagle: 0 };
  const sent = {
    ...state,
    name: 'Wayfarer',
    guards: { pool: 3, places: {} },
    missions: { rev: 2, active: [{ id: 'a' }] },
  };
  const kept = { ...sent, name: 'Ilka', daily: null, exists: true, wipes: 0 };
  expect(await send('PUT', '/me/progress', sent)).toMatchObject({ ...kept, seq: 1 });
  expect(await send('PUT', '/me/progress', { ...sent, xp: 400, coins: 5 })).toMatchObject({
    ...kept,
    coins: 5,
    seq: 2,
  });
  expect(await send('GET', '/me/progress')).toMatchObject({ xp: 500, seq: 2, exists: true });

  await send('PUT', '/me/inventory', { items: { makk: 5, constructor: 1 }, spent: { makk: 3 } });
  const bag = { items: { makk: 7 }, spent: { makk: 3 } };
  expect(await send('PUT', '/me/inventory', { items: { makk: 7 }, spent: { makk: 1 } })).toEqual(bag);

  expect(await send('GET', '/me/avatar')).toBe(404);
  expect(await send('PUT', '/me/avatar', { data: 'data:image/svg+xml;base64,PHN2Zz4=' })).toBe(422);
  await send('PUT', '/me/avatar', { builtin: 'farkas' });
  expect(await send('GET', '/me/avatar')).toMatchObject({ avatar: { builtin: 'farkas' } });

  expect(await send('DELETE', '/me/data')).toEqual({ wipes: 1 });
  expect(await send('GET', '/me/progress')).toEqual({ exists: false, seq: 3, wipes: 1 });
  expect(await send('GET', '/me/inventory')).toEqual({ items: {}, spent: {} });
});

test('a wipe is carried out once, and the game from before it is refused', async () => {
  const send = await newPlayer('Ilka');
  const state = { xp: 500, coins: 20, hp: 30, elixir: 50, deaths: 0 };
  expect(await send('PUT', '/me/progress', { ...state, wipes: 0 })).toMatchObject({ xp: 500, wipes: 0 });
  expect(await send('DELETE', '/me/data?id=first')).toEqual({ wipes: 1 });
  expect(await send('PUT', '/me/progress', { ...state, wipes: 0 })).toEqual({ exists: false, seq: 2, wipes: 1 });

  const begun = { ...state, xp: 10, wipes: 1 };
  expect(await send('PUT', '/me/progress', begun)).toMatchObject(begun);
  expect(await send('DELETE', '/me/data?id=first')).toEqual({ wipes: 1 });
  expect(await send('PUT', '/me/progress', { ...state, wipes: 0 })).toMatchObject({ ...begun, seq: 3 });
  expect(await send('DELETE', '/me/data?id=second')).toEqual({ wipes: 2 });
  // A device that doesn't send the number of wipes is always believed.
  expect(await send('PUT', '/me/progress', state)).toMatchObject({ xp: 500, wipes: 2 });
});

test('whatever a player can reach is taken, and no more', async () => {
  const send = await newPlayer('Ilka');
  const most = { xp: 1e9, coins: 1e9, hp: 88, elixir: 2000, deaths: 1e6 };
  expect(await send('PUT', '/me/progress', most)).toMatchObject(most);
  for (const beyond of [{ hp: 89 }, { elixir: 2001 }, { coins: Number.MAX_SAFE_INTEGER }, { xp: -1 }]) {
    expect(await send('PUT', '/me/progress', { ...most, ...beyond })).toBe(422);
  }
});

test('a record of guards has room for all places of a player, and doesn’t grow with each write', async () => {
  const send = await newPlayer('Ilka');
  for (const batch of ['mill', 'keep']) {
    const posted = { n: 1, until: server.clock.now + 1e6, [batch]: 'anything' };
    const places = Object.fromEntries(Array.from({ length: 6000 }, (_, n) => [`${batch} ${n}`, posted]));
    await send('PUT', '/me/progress', { xp: 1, coins: 1, hp: 1, elixir: 1, deaths: 0, guards: { places } });
  }
  const { guards } = (await send('GET', '/me/progress')) as { guards: { places: Record<string, object> } };
  expect(Object.keys(guards.places)).toHaveLength(8000);
  expect(Object.keys(guards.places['keep 5999'] ?? {})).toEqual(['n', 'until']);
});

test('a state that an earlier server let grow loses its guards, and none keeps the server from starting', async () => {
  await newPlayer('Ilka');
  const { db } = server.game;
  const restart = (coins: string) => {
    const state = `{"coins":${coins},"guards":{"pool":2,"places":{"${'x'.repeat(2 ** 21)}":{"n":1}}}}`;
    db.run('INSERT OR REPLACE INTO progress SELECT id, 1, ? FROM accounts', [state]);
    for (const table of progress.tables) if (typeof table === 'string') db.run(table);
    return db.get<{ state: string }>('SELECT state FROM progress')?.state;
  };
  expect(restart('3')).toBe('{"coins":3,"guards":{"pool":2,"places":{}}}');
  expect(restart('['.repeat(2000) + ']'.repeat(2000))).toContain('xxx');
});

test('the chronicle takes each row once, page by page, and follows a new name', async () => {
  const send = await newPlayer('Ilka');
  const rows = [event(1, 'claim'), event(2, 'quiz'), event(3, 'claim')];
  await send('POST', '/chronicle', { rows });
  await send('POST', '/chronicle', { rows: [...rows, { ...event(4, 'lost'), at: null }] });
  await send('PUT', '/me/name', { name: 'Ilona' });

  const first = await send('GET', '/chronicle?limit=3');
  expect(first).toMatchObject({
    rows: [{ id: 'row-1', by: 'Ilona', at: '1970-01-01T00:00:01.000Z' }, {}, {}],
    more: true,
  });
  const { cursor } = first as { cursor: string };
  expect(await send('GET', `/chronicle?limit=3&after=${cursor}`)).toMatchObject({
    rows: [{ id: 'row-4' }],
    more: false,
  });

  const claims = `/chronicle?limit=20&place=${encodeURIComponent('|mill|1,2')}&kind=claim&before=`;
  expect(await send('GET', claims)).toMatchObject({ rows: [{ id: 'row-1' }, { id: 'row-3' }] });
  expect(await send('GET', `${claims}1970-01-01T00:00:03.000Z`)).toMatchObject({ rows: [{ id: 'row-1' }] });
});

test('the inbox takes each message once and pages both ways', async () => {
  const send = await newPlayer('Ilka');
  const rows = Array.from({ length: 105 }, (_, i) => message(i + 1));
  await send('POST', '/inbox', { rows });
  await send('POST', '/inbox', { rows });

  // A new device begins with the hundred messages that it can keep.
  type Page = { rows: { id: string; cid: string; read: boolean }[]; cursor: string };
  const newest = (await send('GET', '/inbox?limit=20')) as Page;
  expect(newest.rows.map((row) => row.cid).slice(0, 2)).toEqual(['local-6', 'local-7']);
  const next = (await send('GET', `/inbox?limit=200&after=${newest.cursor}`)) as Page;
  expect(next.rows).toHaveLength(80);
  expect(await send('GET', `/inbox?limit=20&after=${next.cursor}`)).toEqual({ rows: [], cursor: next.cursor });

  const [first] = newest.rows;
  await send('POST', '/inbox/read', { until: first?.id });
  const older = (await send('GET', `/inbox?limit=20&before=${first?.id}`)) as Page;
  expect(older.rows.map((row) => [row.cid, row.read])).toEqual([1, 2, 3, 4, 5].map((n) => [`local-${n}`, true]));
  expect(await send('GET', '/inbox?limit=1&before=')).toMatchObject({ rows: [{ cid: 'local-105', read: false }] });
});

test('the blessing is given once, by the server’s clock unless it is tested, and again when its answer was lost', async () => {
  const send = await newPlayer('Ilka');
  const claim = (now?: string, id?: string) => send('POST', '/sunday/claim', { tz: 'Europe/Budapest', now, id });
  expect(await claim()).toEqual({ ok: false, reason: 'closed' });
  expect(await claim('2026-06-07T08:00:00')).toEqual({ ok: true, coins: 30 });
  expect(await claim('2026-06-07T11:59:59')).toEqual({ ok: false, reason: 'claimed' });
  const next = '2026-06-14T08:00:00';
  for (const id of ['one', 'one']) expect(await claim(next, id)).toEqual({ ok: true, coins: 30 });
  expect(await claim(next, 'another')).toEqual({ ok: false, reason: 'claimed' });
  server.game.settings.testMode = false;
  expect(await claim('2026-06-21T08:00:00')).toEqual({ ok: false, reason: 'closed' });
});
