import { afterEach, expect, test, vi } from 'vitest';
import { fakeServer, type Answer } from '../../foundation/testing/fakeserver';
import { conquer, mill, MILL, startChronicle } from './testing';

afterEach(() => void vi.unstubAllGlobals());

const NOW = Date.parse('2026-03-07T10:00:00Z');
const ok: Answer = [200, { stale: false, place: { owner: 'Ilka', owned_since: null } }];
const stale = (owner: string | null): Answer => {
  return [200, { stale: true, place: { owner, owned_since: new Date(NOW + 5000).toISOString() } }];
};
const paths = (sent: { url: string }[]) => sent.map(({ url }) => new URL(url).pathname);

test.each<[string, Answer, { left: number; requests: number }]>([
  ['no answer', null, { left: 2, requests: 1 }],
  ['a broken server', [503], { left: 2, requests: 1 }],
  ['403', [403], { left: 2, requests: 1 }],
  ['a time-out', [408], { left: 2, requests: 1 }],
  ['too early', [425], { left: 2, requests: 1 }],
  ['too many requests', [429], { left: 2, requests: 1 }],
  ['a refusal', [404], { left: 0, requests: 2 }],
  ['a conflict', [409], { left: 0, requests: 2 }],
  ['success', ok, { left: 0, requests: 2 }],
])('the queue after %s', async (_, answer, { left, requests }) => {
  const ops = ['a', 'b'].map((key) => ({ u: 'u1', op: 'claim', key, at: NOW }));
  const { placeops, stored } = await startChronicle({ placeops: ops });
  const sent = fakeServer(() => answer);
  await placeops.flush();
  expect(sent).toHaveLength(requests);
  expect(JSON.parse(stored('placeops') ?? '[]')).toHaveLength(left);
});

test('only the latest operation of a place is sent, with the time of the win', async () => {
  const { placeops, stored } = await startChronicle();
  let answer: Answer = null;
  const sent = fakeServer(() => answer);
  placeops.claim({ key: 'a', at: NOW });
  placeops.claim({ key: MILL, at: NOW });
  placeops.release({ key: 'a', lon: 1, lat: 2 });
  await placeops.flush();
  sent.length = 0;
  answer = ok;
  await placeops.flush();
  expect(paths(sent)).toEqual(['/places/claim', '/places/release']);
  expect(sent[0]?.body).toEqual({ key: MILL, type: '', name: '', claimed_at: '2026-03-07T10:00:00.000Z' });
  expect(stored('placeops')).toBeUndefined();
});

test('what is queued while a request is under way goes out too, and a late answer undoes nothing newer', async () => {
  const device = await startChronicle();
  const { placeops, chronicle } = device;
  conquer(device, mill, NOW);
  const answers = [stale('Bors'), ok];
  const sent = fakeServer(() => {
    // The player wins the place again before the first answer comes.
    if (answers.length === 2) placeops.claim({ key: MILL, at: NOW + 9000 });
    return answers.shift() ?? null;
  });
  placeops.claim({ key: MILL, at: NOW + 2000 });
  await placeops.flush();
  expect(paths(sent)).toEqual(['/places/claim', '/places/claim']);
  expect(chronicle.isMine(mill)).toBe(true);
});

test.each([
  ['somebody else’s later win takes the place', 'Bors', 'Bors', 1],
  ['the player’s own earlier request is no loss', 'Ilka', 'Ilka', 0],
  ['a place released since is free', null, null, 1],
])('a claim that came late: %s', async (_, holder, owner, told) => {
  const device = await startChronicle();
  conquer(device, mill, NOW);
  fakeServer(() => stale(holder));
  device.placeops.claim({ key: MILL, at: NOW + 2000 });
  await device.placeops.flush();
  expect(device.chronicle.ownerOf(mill)?.name ?? null).toBe(owner);
  expect(device.news.filter(([name]) => name === 'kestrine:reconciled')).toHaveLength(told);
});

test('the answer to a late claim doesn’t undo a newer one of another device', async () => {
  const device = await startChronicle();
  const { placeops, chronicle } = device;
  conquer(device, mill, NOW);
  const { type, name, lon, lat } = mill;
  chronicle.mergeRemote([{ id: 'a', at: NOW + 9000, by: 'Ilka', kind: 'claim', place: MILL, type, name, lon, lat }]);
  fakeServer(() => stale('Bors'));
  placeops.claim({ key: MILL, at: NOW + 2000 });
  await placeops.flush();
  expect(chronicle.isMine(mill)).toBe(true);
});

test('an operation belongs to the account that was signed in', async () => {
  const { placeops, signIn, signOut, stored } = await startChronicle();
  const sent = fakeServer(() => null);
  placeops.claim({ key: 'a', at: NOW });
  await placeops.flush();
  signOut();
  placeops.claim({ key: 'b', at: NOW });
  await placeops.flush();
  expect(sent).toHaveLength(1);
  expect(JSON.parse(stored('placeops') ?? '')).toMatchObject([{ u: 'u1' }, { u: '' }]);

  signIn('u2');
  const later = fakeServer(() => ok);
  await placeops.flush();
  expect(later.map(({ body }) => (body as { key: string }).key)).toEqual(['b']);
});

test('the 501st operation drops the oldest', async () => {
  const ops = Array.from({ length: 500 }, (_, i) => ({ u: '', op: 'claim', key: `k${i}`, at: NOW }));
  const { placeops, stored } = await startChronicle({ placeops: ops }, '');
  placeops.claim({ key: 'new' });
  const kept = JSON.parse(stored('placeops') ?? '') as { key: string }[];
  expect([kept.length, kept[0]?.key, kept.at(-1)?.key]).toEqual([500, 'k1', 'new']);
});

test('once a run the places are compared with the server’s', async () => {
  const device = await startChronicle();
  const { placeops, chronicle, news } = device;
  const church = { type: 'church', name: 'St Anne', lon: 19.1, lat: 47.5 };
  conquer(device, mill, NOW);
  conquer(device, church, NOW);
  const CHURCH = chronicle.poiKey(church);
  chronicle.releasePlace(CHURCH, 'vanished', NOW + 9000);
  const since = (ms: number) => new Date(NOW + ms).toISOString();
  const castle = { type: 'castle', name: 'Keep', lon: 19.2, lat: 47.5 };
  const CASTLE = chronicle.poiKey(castle);
  conquer(device, castle, NOW);
  chronicle.adoptServerState(CASTLE, { status: 'lost', owner: 'Bors', since: since(9000) }, NOW + 9000);

  const results = [{ key: MILL, status: 'lost', owner: 'Bors', since: since(5000) }];
  const extra = [
    { key: CHURCH, since: since(2000) },
    { key: CASTLE, since: since(5000) },
    { key: 'unknown', since: since(0) },
  ];
  let mine: Answer = [500];
  const sent = fakeServer(({ url }) => (url.endsWith('mine') ? mine : ok));
  expect(await placeops.reconcile()).toBe(false);
  mine = [200, { results, extra }];
  expect(await placeops.reconcile()).toBe(true);
  expect(sent[0]?.body).toEqual({ places: [{ key: MILL, ...mill, since: NOW + 2000 }] });
  expect(chronicle.ownerOf(mill)?.name).toBe('Bors');
  expect(chronicle.isMine(castle)).toBe(true);
  expect(news.at(-1)?.[0]).toBe('kestrine:reconciled');
  await placeops.flush();
  expect(paths(sent)).toEqual(['/places/mine', '/places/mine', '/places/release']);
  expect(sent.at(-1)?.body).toEqual({ key: CHURCH, lon: 19.1, lat: 47.5, released_at: since(9000) });

  expect(await placeops.reconcile()).toBe(false);
  placeops.clear();
  expect(await placeops.reconcile()).toBe(true);
});
