import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setAuth } from '../../foundation/client/api';
import { CONFIG } from '../../foundation/config/config';
import { fakeServer, type Answer, type SentRequest } from '../../foundation/testing/fakeserver';
import { fakeStore } from '../../foundation/testing/fakestore';
import {
  add,
  clearMessages,
  earlier,
  exportAll,
  list,
  markAllRead,
  markSent,
  mergeRemote,
  pending,
  poll,
  sync,
  unreadCount,
} from './messages';

const nothing = () => undefined;

beforeEach(() => {
  fakeStore();
  CONFIG.api.baseUrl = 'https://game.example';
  setAuth({
    token: async () => 't',
    isLoggedIn: () => true,
    account: () => 'u1',
    retry: async () => null,
    replaced: nothing,
    banned: nothing,
  });
});
afterEach(() => {
  clearMessages();
  vi.unstubAllGlobals();
});

const serverId = (n: number) => `${n}`.padStart(36, '0');
const wire = (n: number, members: object = {}) => {
  return {
    id: serverId(n),
    at: new Date(n * 1000).toISOString(),
    key: 'msg.lost',
    params: {},
    read: false,
    ...members,
  };
};

/** A server with this many rows, whose cursor is the number of the last row sent. */
function serverWith(count: number) {
  const state = { count, failing: false };
  const sent = fakeServer(({ url }: SentRequest): Answer => {
    const { pathname, searchParams } = new URL(url);
    if (pathname.endsWith('ping')) return [200, { seq: state.count }];
    if (state.failing) return [500];
    const from = Number(searchParams.get('after')) + 1;
    const to = Math.min(state.count, from + Number(searchParams.get('limit')) - 1);
    const rows = Array.from({ length: Math.max(0, to - from + 1) }, (_, i) => wire(from + i));
    return [200, { rows, cursor: String(Math.max(to, from - 1)) }];
  });
  return { state, sent };
}

test('rows are sorted by time, unique, and 100 at most', () => {
  add('msg.level', { level: 2 }, { at: 5, id: 'a' });
  expect(add('msg.level', {}, { id: 'a' })).toBeNull();
  add('msg.rank', {}, { at: 3, id: 'b' });
  add('msg.rank', {}, { at: 5, id: 'c' });
  expect(list().map(({ id }) => id)).toEqual(['c', 'a', 'b']);
  for (let i = 0; i < 98; i++) add('msg.rank', {}, { at: 10 + i });
  expect(list()).toHaveLength(100);
  expect(list().at(-1)?.id).toBe('a');
});

test('marking as read tells the server its newest row', async () => {
  const sent = fakeServer(() => [200, {}]);
  add('msg.rank');
  markAllRead();
  mergeRemote([
    { id: serverId(1), at: 1, key: 'msg.lost', params: {}, kind: 'bad', lon: null, lat: null, read: false },
  ]);
  expect(unreadCount()).toBe(1);
  markAllRead();
  markAllRead();
  await expect.poll(() => sent).toHaveLength(1);
  expect(sent[0]?.body).toEqual({ until: serverId(1) });
  expect(unreadCount()).toBe(0);
});

test('an uploaded row comes back once', async () => {
  add('msg.rank', { rank: 'x' }, { id: 'own', at: 5 });
  expect(pending().map(({ id }) => id)).toEqual(['own']);
  markSent(['own']);
  expect(pending()).toEqual([]);
  fakeServer(() => [200, { rows: [wire(1, { cid: 'own', read: true }), wire(2)], cursor: '2' }]);
  expect(await sync()).toBe(1);
  expect(exportAll()).toMatchObject([
    { id: serverId(1), at: 5, key: 'msg.rank', read: false, up: true },
    { id: serverId(2), kind: 'bad', up: true },
  ]);
});

test.each([
  ['a short page is the last', 7, 1],
  ['a full page is not the last', 45, 3],
  ['two full pages take 3 requests', 40, 3],
  ['after 25 pages the rest waits', 600, 25],
])('%s', async (_, rows, requests) => {
  const { sent } = serverWith(rows);
  expect(await sync()).toBe(Math.min(rows, 500));
  expect(sent).toHaveLength(requests);
  expect(list()[0]?.id).toBe(serverId(Math.min(rows, 500)));
});

test('the server’s number counts as seen only when its rows have come', async () => {
  const { state, sent } = serverWith(3);
  state.failing = true;
  expect(await poll()).toBe(0);
  state.failing = false;
  expect(await poll()).toBe(3);
  expect(await poll()).toBe(0);
  expect(sent.filter(({ url }) => !url.endsWith('ping'))).toHaveLength(2);
  state.count = 4;
  expect(await poll()).toBe(1);
});

test('an answer for an inbox that was emptied meanwhile is dropped', async () => {
  fakeServer(() => {
    clearMessages();
    return [200, { rows: [wire(1)], cursor: '1' }];
  });
  expect(await sync()).toBe(0);
  expect(list()).toEqual([]);
});

test('earlier pages are shown, not kept', async () => {
  const sent = fakeServer(() => [200, { rows: [wire(1), wire(2, { cid: 'own' }), wire(3), wire(9)] }]);
  expect(await earlier()).toHaveLength(4);
  expect(sent[0]?.url).toMatch(/\?limit=20&before=$/);

  const own = add('msg.rank', {}, { id: 'own' });
  expect(await earlier(own ?? undefined)).toEqual([]);
  expect(sent).toHaveLength(1);

  mergeRemote([{ id: serverId(9), at: 9, key: 'msg.lost', params: {}, kind: '', lon: null, lat: null, read: false }]);
  const page = await earlier(own ?? undefined);
  expect(sent[1]?.url).toContain(`before=${serverId(9)}`);
  expect(page.map(({ id, read, remote }) => [id, read, remote])).toEqual([
    [serverId(3), true, true],
    [serverId(1), true, true],
  ]);
  expect(list()).toHaveLength(2);
});
