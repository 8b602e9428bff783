/*
 * Runs the check for vanished places against a mocked map and a fake server. The mocks read the
 * shared `device` at each call, so a test fills it from `PLAIN` before it calls `start`, which
 * conquers the held mills and returns `check`. Afterwards the tests compare the holdings, coins,
 * trials and the stored record of a complete check.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { PlaceWithOwner } from '../../foundation/client/wire';
import { fakeServer } from '../../foundation/testing/fakeserver';
import { conquer, MILL, mill, startChronicle } from '../../game/chronicle/testing';
import { lat2ty, lon2tx } from '../../map/earth/geo';
import type { TileFeature } from '../../map/tiles/types';
import type { DisplayTile } from '../../map/worker/messages';

/**
 * Hoisted because vitest also moves the `vi.mock` calls above the imports, and their functions use
 * this object.
 */
const device = vi.hoisted(() => ({
  /** The mills on the map, by detail. Each record holds what differs from `mill`, even the type of place. */
  mills: {} as Record<number, object[]>,
  /** The tile that can't be read, and the one outside every map, as "x,y" from the mill's tile. */
  failed: '',
  empty: '',
  published: ['hu'],
  near: ['hu'],
  /** Whether a place's card is open. */
  card: false,
}));

const ZOOM = 15;
const HOME = [lon2tx(mill.lon, ZOOM), lat2ty(mill.lat, ZOOM)] as const;

function tile(z: number, x: number, y: number, dz: number): Promise<DisplayTile> {
  const way = [x - HOME[0], y - HOME[1]].join();
  if (way === device.failed) return Promise.reject(new Error('unreadable'));
  // Only the mill's own tile has features. Its neighbours are readable but empty, unless `failed`
  // or `empty` names them.
  const mills = (way === '0,0' && device.mills[dz]) || [];
  const features = mills.map((other): TileFeature => {
    const { lon, lat, name, s } = { s: 'windmill', ...mill, ...other };
    return {
      type: 'Feature',
      geometry: { type: 'Point', coordinates: [lon, lat] },
      properties: { g: 'poi', s, name, area: false },
    };
  });
  // With no maps in `meta`, `tileReader` turns the tile into null, which means outside every map;
  // the rejection above becomes undefined, which means unreadable.
  const maps = way === device.empty ? [] : ['hu'];
  return Promise.resolve({ type: 'FeatureCollection', meta: { z, x, y, dz, maps, ms: 0 }, features });
}

vi.mock('../../maps/openmaps', () => ({
  maps: () => [{ code: 'hu', size: 1, comment: 'v:1' }],
  mapClient: { tile },
  getCountries: () => Promise.resolve({ codeAt: () => 'hu', codesNear: () => device.near }),
  isCovered: (code: string) => code === 'hu',
}));
vi.mock('../../maps/published', () => ({ upToDateCountries: () => Promise.resolve(new Set(device.published)) }));
vi.mock('../../windows/calm', () => ({ isShown: () => device.card }));
vi.mock('../../sync/sync', () => ({ settled: () => true, hasAccountState: () => true }));

afterEach(() => void vi.unstubAllGlobals());

/**
 * Names every field of `device`, so that nothing set by one test reaches the next.
 */
const PLAIN = { mills: {}, failed: '', empty: '', published: ['hu'], near: ['hu'], card: false };

/** A device whose player holds these mills, while the server tells of others. */
async function start(held: readonly (typeof mill)[], others: readonly PlaceWithOwner[] = []) {
  const game = await startChronicle();
  fakeServer(({ url }) => (url.includes('/places/area') ? [200, { places: others }] : null));
  const { initPoiTypes } = await import('../list/placetypes');
  initPoiTypes();
  // The wins lie five seconds apart, beginning a minute ago, so the order of `held` is the order
  // of winning.
  for (const [i, place] of held.entries()) conquer(game, place, Date.now() - 60_000 + i * 5000);
  const { checkVanishedPlaces } = await import('./vanished');
  return { ...game, check: () => checkVanishedPlaces(ZOOM) };
}

const here = {};
/**
 * At about 75,200 metres per degree of longitude here, 3e-4 degrees are 23 m, within the 30 m that
 * a place may move; the 5e-4 below are 38 m, too far.
 */
const near = { lon: mill.lon + 3e-4 };
const far = { lon: mill.lon + 5e-4 };

// An empty neighbour is skipped, but an empty middle tile stops the search, since it is read
// first. An outdated map leaves the check incomplete, whereas a place near a country without a map
// isn't counted at all, so that check still counts as done.
test.each<[string, Partial<typeof device>, { held: string; paid?: number; done?: boolean }]>([
  ['still there', { mills: { 17: [here] } }, { held: 'here' }],
  ['there at the last detail only', { mills: { 15: [here] } }, { held: 'here' }],
  ['gone', {}, { held: '', paid: 100 }],
  ['gone, beside a tile outside the map', { empty: '1,0' }, { held: '', paid: 100 }],
  ['drawn 23 m away', { mills: { 17: [near] } }, { held: 'there' }],
  ['another one 38 m away', { mills: { 17: [far] } }, { held: '', paid: 100 }],
  ['one of another name close by', { mills: { 17: [{ ...near, name: 'New Mill' }] } }, { held: '', paid: 100 }],
  ['without its name', { mills: { 17: [{ name: '' }] } }, { held: 'there' }],
  ['an unreadable tile beside it', { failed: '1,1' }, { held: 'here', done: false }],
  ['outside every map', { empty: '0,0' }, { held: 'here', done: false }],
  ['not the newest map', { published: [] }, { held: 'here', done: false }],
  ['close to a country without a map', { near: ['hu', 'sk'] }, { held: 'here' }],
])('a held mill: %s', async (_, state, { held, paid = 0, done = true }) => {
  Object.assign(device, PLAIN, state);
  const { check, chronicle, player, stored } = await start([mill]);
  const { coins } = player;
  await check();
  const [place] = chronicle.myPlaces();
  // The key changes with the name as well as the position, so a mill that only lost its name is
  // also `there`.
  const where = place?.key === MILL ? 'here' : 'there';
  expect([place ? where : '', player.coins - coins]).toEqual([held, paid]);
  expect(stored('placecheck') !== undefined).toBe(done);
  // A single id that is too long would keep the device from sending anything to the server.
  expect(chronicle.exportAll().filter(({ id }) => !/^[\da-f-]{36}$/.test(id))).toEqual([]);
});

// Church to monastery is the one change of type that `isAlike` accepts, in that direction and with
// the same name. An undefined type means that the holding was released.
test.each([
  ['church', { s: 'monastery' }, 'monastery'],
  ['church', { s: 'monastery', name: 'Blue Mosque' }, undefined],
  ['church', { s: 'castle' }, undefined],
  ['monastery', { s: 'place-of-worship' }, undefined],
])('a %s where the map has %o now is held as a %s', async (type, now, after) => {
  Object.assign(device, PLAIN, { mills: { 17: [now] } });
  const { check, chronicle } = await start([{ ...mill, type }]);
  await check();
  expect(chronicle.myPlaces()[0]?.type).toBe(after);
});

test('a place that is won again and gone again is paid for twice, on whatever device', async () => {
  Object.assign(device, PLAIN);
  const game = await start([mill]);
  await game.check();
  // Without this the second check would return at once, as neither the maps nor the player
  // changed.
  game.store.removeItem('kestrine.placecheck');
  conquer(game, mill, Date.now());
  await game.check();
  // Gifts are named after the claim's id, not the place's key, so the second win adds a second
  // entry instead of falling together with the first.
  expect(Object.values(game.player.takeGifts())).toEqual([100, 100]);
});

/** A mill without a name, so many metres further east. */
const nameless = (metres: number) => ({ ...mill, name: '', lon: mill.lon + metres / 75_200 });

/**
 * The inverse of `nameless`. A missing longitude gives NaN, which equals no expected distance.
 */
const metresOf = ({ lon }: { lon: number | null }) => Math.round(((lon ?? NaN) - mill.lon) * 75_200);

// With mills at 0 and 20 and spots at 4 and 24, the two moves of 4 m are settled first and block
// those of 16 and 24 m. With one spot at 12, the mill at 20 wins by 8 m against 12. A rival's
// missing mill competes too: from 25 to 21 is 4 m, so the player's mill at 0 gets nothing.
test.each<[string, { held: number[]; rival?: number[]; map: number[]; kept: number[] }]>([
  ['each goes to the nearest', { held: [0, 20], map: [4, 24], kept: [4, 24] }],
  ['whichever was won first', { held: [20, 0], map: [24, 4], kept: [4, 24] }],
  ['a tiny difference doesn’t decide', { held: [10], map: [0, 20 + 1e-7], kept: [20] }],
  ['two can’t become one', { held: [0, 20], map: [12], kept: [12] }],
  ['the player’s other one doesn’t count twice', { held: [0, 25], map: [25], kept: [25] }],
  ['a rival’s stays the rival’s', { held: [0], rival: [25], map: [25], kept: [] }],
  ['a rival keeps a mill that has moved', { held: [0], rival: [25], map: [21], kept: [] }],
])('nameless mills: %s', async (_, { held, rival = [], map, kept }) => {
  Object.assign(device, PLAIN, { mills: { 17: map.map(nameless) } });
  const { poiKey } = await import('../../game/chronicle/key');
  const others = rival.map(nameless).map(({ lon, lat, ...place }) => {
    return { key: poiKey({ lon, lat, ...place }), owner: 'Bors', owned_since: '2025-01-01', claims: 1, lon, lat };
  });
  const { check, chronicle } = await start(held.map(nameless), others);
  await check();
  expect(
    chronicle
      .myPlaces()
      .map(metresOf)
      .toSorted((a, b) => a - b),
  ).toEqual(kept);
});

test('nothing is given away or taken while the server can’t say whose the places beside are', async () => {
  Object.assign(device, PLAIN, { mills: { 17: [nameless(4)] } });
  const { check, chronicle, stored } = await start([nameless(0)]);
  // Must follow `start`, which sets up a server of its own. When the owners can't be learnt, the
  // search is dropped and the check isn't recorded, so the next one tries again.
  fakeServer(() => null);
  await check();
  expect([chronicle.myPlaces().map(metresOf), stored('placecheck')]).toEqual([[0], undefined]);
});

test('trials won at a place move with it, once, and never to a place that the player holds', async () => {
  const last = Date.now() - 30_000;
  Object.assign(device, PLAIN, { mills: { 17: [nameless(8)] } });
  const game = await start([]);
  const { check, chronicle, store } = game;
  const besiege = (place: typeof mill) => {
    chronicle.record(place, { kind: 'quiz' }, last);
    chronicle.record(place, { kind: 'riddle' }, last + 1000);
  };
  const wonAt = (metres: number) => chronicle.siegeState(nameless(metres)).have;
  besiege(nameless(0));
  await check();
  expect([wonAt(0), wonAt(8)]).toEqual([0, 2]);

  // The siege at 8 is nearer to 12 than the holding at 2, but holdings are settled first. The spot
  // is then the player's own and no longer free, so the trials stay at 8.
  Object.assign(device, { mills: { 17: [nameless(12)] } });
  store.removeItem('kestrine.placecheck');
  conquer(game, nameless(2), last);
  await check();
  expect([wonAt(8), wonAt(12), chronicle.myPlaces().map(metresOf)]).toEqual([2, 0, [12]]);

  // The spot at 16 is free, so the trials waiting at 8 can move there.
  Object.assign(device, { mills: { 17: [nameless(12), nameless(16)] } });
  store.removeItem('kestrine.placecheck');
  await check();
  expect([wonAt(8), wonAt(16)]).toEqual([0, 2]);
  // The two moved trials count towards the claim: one more wins the place.
  expect(chronicle.record(nameless(16), { kind: 'battle' })).toMatchObject({ claimedNow: true });
});

test.each([
  ['when it is closed', false, 0],
  ['never after the player signed out', true, 1],
])('a place that is gone stays while a card is open, and goes %s', async (_, leaves, kept) => {
  // Only `setTimeout` is faked, so the check's waiting can be skipped while the clock behind
  // `Date.now` runs on.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  Object.assign(device, PLAIN, { card: true });
  const { check, chronicle, signOut, stored } = await start([mill]);
  // Not awaited yet: the check can't finish while the card is open.
  const checked = check();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(chronicle.myPlaces()).toHaveLength(1);
  // Signing out before the card closes makes the waiting check find another state. It starts over,
  // stops at once without a login, and neither releases the place nor stores a record.
  if (leaves) signOut();
  device.card = false;
  // The check looks at the card every 4 seconds, so it notices the closing at 12 seconds, within
  // this second stretch of 10.
  await vi.advanceTimersByTimeAsync(10_000);
  await checked;
  vi.useRealTimers();
  expect([chronicle.myPlaces().length, stored('placecheck') === undefined]).toEqual([kept, leaves]);
});
