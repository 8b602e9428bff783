import { afterEach, expect, test, vi } from 'vitest';
import type { TrialKind } from '../../foundation/config/config.quests';
import { claimCost, costText, fajtakItt, parban, zsoldFelar } from './siege';
import { conquer, mill, MILL, startChronicle, wins } from './testing';

afterEach(() => void vi.unstubAllGlobals());

const DAY = 86_400_000;
const NOW = Date.parse('2026-03-07T10:00:00Z');
const BOX = { minLon: 19, minLat: 47, maxLon: 20, maxLat: 48 };
const church = { type: 'church', name: 'St Anne', lon: 19.1, lat: 47.5 };

const bors = (since: number) => ({
  key: MILL,
  owner: 'Bors',
  owned_since: new Date(since).toISOString(),
  claims: 4,
  lon: mill.lon,
  lat: mill.lat,
});

test.each([
  [0, [1, 1, 1]],
  [1, [2, 1, 1]],
  [2, [2, 2, 1]],
  [3, [2, 2, 2]],
  [4, [3, 2, 2]],
  [8, [4, 4, 3]],
])('%d guards make a place cost %j', (n, cost) => expect(claimCost('windmill', n)).toEqual(wins(...cost)));

test('only offered trials are required', () => {
  expect(zsoldFelar(3, new Set(['quiz', 'battle']))).toEqual(wins(2, 1, 0));
  expect(zsoldFelar(3, new Set())).toEqual(wins(0, 0, 0));
  expect([...fajtakItt('windmill')]).toEqual(['quiz', 'battle', 'riddle']);
  expect(parban(2, wins(1, 1, 1))).toMatchObject({ quiz: 2, battle: 2, riddle: 2 });
  expect(parban({ battle: 3 }, wins(1, 1, 1))).toEqual(wins(1, 3, 1));
  expect(costText(wins(0, 2, 0))).toBe('claim.needBattle');
  expect(costText(wins(0, 0, 0))).toBe('');
});

test('one win of each kind claims a free place; two of one kind don’t', async () => {
  const { chronicle, news } = await startChronicle();
  expect(chronicle.record(mill, { kind: 'quiz' }, NOW)).toMatchObject({ claimedNow: false, firstOfType: true });
  chronicle.record(mill, { kind: 'quiz' }, NOW + 1);
  chronicle.record(mill, { kind: 'battle', foe: 'Bandit' }, NOW + 2);
  expect(chronicle.siegeState(mill)).toMatchObject({
    have: 3,
    need: 3,
    leftBy: wins(0, 0, 1),
    owner: null,
    mine: false,
  });
  expect([...chronicle.siegeKeys()]).toEqual([MILL]);
  expect(news).toEqual([]);

  const won = chronicle.record(mill, { kind: 'riddle', quiz: 'Runes' }, NOW + 3);
  expect(won).toEqual({ entries: 5, owner: 'Ilka', claimedNow: true, firstOfType: false });
  expect(news).toEqual([['kestrine:claim', { key: MILL, owner: 'Ilka', ...mill, at: NOW + 3 }]]);
  const [claim] = chronicle.claimsFor(mill);
  expect(claim).toMatchObject({ at: NOW + 4, by: 'Ilka', from: '', won: 'riddle', foe: '', quiz: 'Runes' });
  expect(chronicle.ownerOf(mill)).toEqual({ name: 'Ilka', since: NOW + 3 });
  expect(chronicle.siegeKeys().size).toBe(0);
  expect(chronicle.summary()).toEqual({
    places: 1,
    owned: 1,
    types: 1,
    byType: { windmill: 4 },
    ownedByType: { windmill: 1 },
  });

  // A win at a place that the player already holds isn't a claim.
  expect(chronicle.record(mill, { kind: 'quiz' }, NOW + 9000)).toMatchObject({ claimedNow: false, owner: 'Ilka' });
  expect(news).toHaveLength(1);
});

test('a place with a trial of its own isn’t won without it', async () => {
  const path = '../../foundation/config/config.quests';
  vi.doMock(path, async (original) => {
    const { QUESTS } = await original<typeof import('../../foundation/config/config.quests')>();
    const defs = { ...QUESTS.defs, joust: { kind: 'joust' } };
    return { QUESTS: { ...QUESTS, defs, byType: { ...QUESTS.byType, castle: ['joust'] } } };
  });
  const device = await startChronicle();
  vi.doUnmock(path);
  const castle = { ...mill, type: 'castle' };
  expect(conquer(device, mill, NOW)?.claimedNow).toBe(true);
  expect(conquer(device, castle, NOW)?.claimedNow).toBe(false);
  expect(device.chronicle.siegeState(castle)).toMatchObject({ owner: null, leftBy: { joust: 1 } });
  expect(device.chronicle.record(castle, { kind: 'joust' as TrialKind }, NOW + 9000).claimedNow).toBe(true);
});

test('a lost place costs the whole siege again', async () => {
  const device = await startChronicle();
  const { chronicle, news } = device;
  expect(chronicle.releaseOne()).toBeNull();
  conquer(device, mill, NOW);
  conquer(device, church, NOW + 9000);
  expect(chronicle.releaseOne('death', NOW + 20_000)).toMatchObject({ name: 'St Anne' });
  expect(chronicle.releasePlace(MILL, undefined, NOW + 20_000)).toEqual({ key: MILL, ...mill });
  expect(chronicle.releasePlace(MILL)).toBeNull();
  expect(news.slice(2)).toMatchObject([
    ['kestrine:lost', { type: 'church', reason: 'death', at: NOW + 20_000, by: '' }],
    ['kestrine:lost', { key: MILL, reason: 'vanished' }],
  ]);
  expect(chronicle.siegeState(mill)).toMatchObject({ have: 0, need: 3, owner: null, claims: 1 });
  expect(chronicle.record(mill, { kind: 'quiz' }, NOW + 30_000).claimedNow).toBe(false);
});

test.each([
  ['a later claim wins', 1, 'Bors'],
  ['at equal times the log wins', 0, 'Ilka'],
])('two owners: %s', async (_, later, owner) => {
  const device = await startChronicle();
  conquer(device, mill, NOW);
  device.chronicle.setRemoteArea(BOX, [bors(NOW + 2000 + later)]);
  expect(device.chronicle.ownerOf(mill)?.name).toBe(owner);
  expect(device.chronicle.isMine(mill)).toBe(owner === 'Ilka');
});

test('what was won before the present owner came doesn’t count', async () => {
  const { chronicle } = await startChronicle();
  chronicle.record(mill, { kind: 'quiz' }, NOW);
  chronicle.setRemoteArea(BOX, [bors(NOW + 500)]);
  expect(chronicle.siegeState(mill)).toMatchObject({ have: 0, owner: 'Bors', claims: 4 });
  expect(chronicle.siegeKeys().size).toBe(0);
});

test('a device whose clock is behind wins places all the same, and can lose them', async () => {
  const device = await startChronicle();
  const { chronicle, news } = device;
  const since = NOW + 10 * 60_000;
  chronicle.setRemoteArea(BOX, [bors(since)]);
  expect(conquer(device, mill, NOW)).toMatchObject({ claimedNow: true, owner: 'Ilka' });
  expect(news).toMatchObject([['kestrine:claim', { at: since + 1000 }]]);
  expect(chronicle.claimsFor(mill)).toMatchObject([{ from: 'Bors', at: since + 1001 }]);
  expect(chronicle.siegeState(mill)).toMatchObject({ mine: true, claims: 5 });

  chronicle.releaseOne('penalty', NOW);
  expect(chronicle.placeEvent(MILL)).toMatchObject({ kind: 'lost', at: since + 1002 });
  expect(chronicle.isOwned(mill)).toBe(false);
});

test('wins of a device whose clock is ahead don’t count again after the claim that they helped to', async () => {
  const device = await startChronicle();
  const { chronicle } = device;
  const { type, name, lon, lat } = mill;
  const win = { id: 'a', at: NOW + 60_000, by: 'Ilka', kind: 'quiz', place: MILL, type, name, lon, lat };
  chronicle.mergeRemote([win]);
  conquer(device, mill, NOW);
  const rows = chronicle.exportAll();
  const other = (await startChronicle()).chronicle;
  other.mergeRemote(rows);
  expect(other.siegeState(mill)).toMatchObject({ mine: true, have: 0 });
});

test('guards raise the price until the claim', async () => {
  const device = await startChronicle();
  const { chronicle, guards } = device;
  guards.setRemote(MILL, { n: 10, until: new Date(Date.now() + DAY).toISOString() });
  expect(chronicle.siegeState(mill).needBy).toEqual(wins(4, 4, 3));
  guards.setRemote(MILL, { n: 1, until: new Date(Date.now() + DAY).toISOString() });
  expect(conquer(device, mill, Date.now())?.claimedNow).toBe(false);
  expect(chronicle.record(mill, { kind: 'quiz' }).claimedNow).toBe(true);
  expect(guards.guardsAt(MILL)).toBeNull();
});

test('the owners of an area are replaced by what the server tells now', async () => {
  const { chronicle } = await startChronicle();
  const far = { ...bors(NOW), key: 'far', lon: 25 };
  expect(chronicle.setRemoteArea(BOX, [bors(NOW), far])).toBe(true);
  expect(chronicle.setRemoteArea(BOX, [bors(NOW)])).toBe(false);
  expect(chronicle.setRemoteArea(BOX, [bors(NOW + 1)])).toBe(true);
  expect(chronicle.setRemoteArea(BOX, [])).toBe(true);
  expect(chronicle.isOwned(mill)).toBe(false);
  expect(chronicle.setRemoteArea({ ...BOX, maxLon: 26 }, [])).toBe(true);
});

const heldBy = (owner: string, since: number) => [{ ...bors(since), owner }];

test.each<[string, ReturnType<typeof heldBy>, string | null, typeof BOX?]>([
  ['nobody holds it', [], null],
  ['no owners, but the place lies on the edge', [], 'Bors', { ...BOX, maxLon: mill.lon + 0.0001 }],
  ['the rival has another name', heldBy('Boris', NOW + 9000), 'Boris'],
  ['a third player owns it, by a slow clock', heldBy('Csaba', NOW + 4000), 'Csaba'],
  ['the player still owns it', heldBy('Ilka', NOW + 2000), 'Bors'],
])('the log gives a place to Bors, the server says: %s', async (_, answer, owner, box = BOX) => {
  const device = await startChronicle();
  conquer(device, mill, NOW);
  conquer(device, church, NOW);
  const { chronicle, stored } = device;
  chronicle.adoptServerState(MILL, { status: 'lost', owner: 'Bors' }, NOW + 9000);
  chronicle.record(mill, { kind: 'quiz' }, NOW + 20_000);
  chronicle.setRemoteArea(box, answer);
  expect(chronicle.setRemoteArea(box, answer)).toBe(false);
  // Bors isn't the owner again after an answer for an area with the mill on its edge, nor after more owners than a
  // device stores.
  chronicle.setRemoteArea({ ...BOX, minLat: mill.lat }, []);
  const far = Array.from({ length: 4000 }, (_, i) => ({ ...bors(NOW), key: `p|x|${i},0`, lon: 25 }));
  chronicle.setRemoteArea({ ...BOX, minLon: 25, maxLon: 25 }, far, undefined, Date.now() + DAY);

  const content = { chronicle: stored('chronicle'), 'places.remote': stored('places.remote') };
  const { chronicle: later } = await startChronicle(content);
  expect(later.ownerOf(mill)?.name ?? null).toBe(owner);
  expect(later.siegeState(mill)).toMatchObject({ have: 1, need: 3, mine: false });
  expect(later.claimsFor(mill).map(({ by }) => by)).toEqual(['Bors', 'Ilka']);
  expect(later.isMine(church)).toBe(true);
});
