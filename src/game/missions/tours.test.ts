import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { WalkRoute, WalkStart } from '../../map/walks/types';
import { startPlayer } from '../player/testing';
import { loadMissions } from './testing';

const MINUTE = 60_000;
const NOON = Date.parse('2026-10-20T12:00:00+02:00');
const LON = 19;

/** The latitude so many metres north of the start. */
const north = (meters: number) => 47 + meters / 110_540;
/** The longitude so many metres east of the route. */
const east = (meters: number) => LON + meters / (111_320 * Math.cos((47 * Math.PI) / 180));

const START: WalkStart = { lon: LON, lat: 47, kind: 'corner', names: ['Mill', 'Well', 'Oak'], dist: 0 };

/** Straight north, with a checkpoint every 100 metres. */
function route(count: number, { length = 200, dist = count * 100 } = {}): WalkRoute {
  const checkpoints = Array.from({ length: count }, (_, i) => ({
    lon: LON,
    lat: north((i + 1) * 100),
    kind: 'mid' as const,
    names: [],
    at: (i + 1) * 100,
  }));
  const path: WalkRoute['path'] = [
    [LON, 47],
    [LON, north(count * 100)],
  ];
  return { length, dist, path, checkpoints };
}

beforeEach(() => void vi.stubEnv('TZ', 'Europe/Budapest'));
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

async function start(content: Record<string, unknown> = {}) {
  const device = await startPlayer(content);
  const missions = await loadMissions();
  const bag = await import('../bag/inventory');
  /** Positions as [seconds since noon, metres north, metres east]. */
  const go = (...fixes: [number, number, number?][]) =>
    fixes.map(([s, y, x = 0]) => missions.tourStep(east(x), north(y), NOON + s * 1000));
  return { ...device, missions, bag, go };
}

test.each([
  [14.9, true],
  [16, false],
])('a tour starts %d m away: %s', async (meters, starts) => {
  const { missions, go, store } = await start();
  missions.tourAccept(START, route(2), NOON);
  const before = store.entries.get('kestrine.missions');
  expect(go([0, 0, meters])[0]?.started ?? false).toBe(starts);
  expect(store.entries.get('kestrine.missions') !== before).toBe(starts);
});

const stop = (i: number, coins = 2, fast = false, end = false) => ({ i, coins, fast, end });

// prettier-ignore
test.each<[string, [number, number, number?][], ReturnType<typeof stop>[], number]>([
  ['passed between two positions', [[50, 70], [60, 130]], [stop(0)], 0],
  ['passed too far beside', [[50, 70, 16], [60, 130, 16]], [], 0],
  ['one left out', [[50, 50, 60], [100, 200]], [stop(1)], 1],
  ['two left out', [[50, 50, 60], [100, 300]], [stop(2)], 2],
  ['too far ahead', [[50, 50, 60], [100, 400]], [], 0],
  ['at 6 metres a second', [[16.67, 100]], [stop(0)], 0],
  ['at 7 metres a second', [[14.28, 100]], [stop(0, 0, true)], 0],
  ['two at once: the second took no time', [[100, 210]], [stop(0), stop(1, 0, true)], 0],
  ['far ahead after minutes in the pocket', [[30, 50, 60], [300, 500]], [stop(4)], 4],
  ['far ahead after minutes in the pocket, with old positions first',
    [[30, 100], [298, 104], [299, 97], [300, 500]], [0, 1, 2, 3, 4].map((i) => stop(i)), 0],
  ['far ahead after minutes in the pocket, with an old position at the next checkpoint first',
    [[30, 50], [299, 100], [300, 500]], [0, 1, 2, 3, 4].map((i) => stop(i)), 0],
  ['after two gaps, with an old position between them', [[30, 50], [300, 120], [420, 500]],
    [0, 1, 2, 3, 4].map((i) => stop(i)), 0],
  ['further than one walks in that time', [[30, 50, 60], [150, 500]], [], 0],
  ['one passed in the pocket, one far ahead after it',
    [[50, 84, 10], [400, 450, 60], [410, 500]], [stop(0), stop(4)], 3],
  ['far ahead again with the phone in hand',
    [[100, 100], [130, 100], [150, 250, 60], [200, 250, 60], [250, 250, 60], [300, 250, 60], [350, 600]], [stop(0)], 0],
])('checkpoints: %s', async (_, fixes, reached, missed) => {
  const { missions, go, player } = await start();
  missions.tourAccept(START, route(6), NOON);
  const steps = go([0, 0], ...fixes).filter((step) => step !== null);
  expect(steps.flatMap((step) => step.reached)).toEqual(reached);
  expect(steps.reduce((sum, step) => sum + step.missed, 0)).toBe(missed);
  expect(player.coins).toBe(10 + reached.reduce((sum, { coins }) => sum + coins, 0));
});

test('no checkpoint across a GPS gap', async () => {
  const { missions, go } = await start();
  missions.tourAccept(START, route(2), NOON);
  go([0, 0], [40, 70]);
  expect(missions.tourStep(Number.NaN, 47, NOON)).toBeNull();
  expect(go([60, 130])).toEqual([null]);
});

test('after a new start of the game a stop far ahead counts too', async () => {
  const { missions, go } = await start();
  missions.tourAccept(START, route(6), NOON);
  go([0, 0]);
  missions.tourStep(Number.NaN, 47, NOON);
  expect(go([400, 500])[0]?.reached).toEqual([stop(4)]);
});

/** Five stops on the way out, and five on the way back across the street. */
function outAndBack(): WalkRoute {
  const way = route(10);
  const checkpoints = way.checkpoints.map((point, i) =>
    i < 5 ? point : { ...point, lon: east(12), lat: north((9.1 - i) * 100) },
  );
  return { ...way, checkpoints };
}

test.each<[string, [number, number, number?], number[]]>([
  ['standing still for an hour', [3600, 5, 5], []],
  ['between two stops of the way out', [400, 380], [0, 1, 2]],
  ['at a stop of the way out', [400, 400], [0, 1, 2, 3]],
])('a way that comes back to its start: %s', async (_, fix, reached) => {
  const { missions, go } = await start();
  missions.tourAccept(START, outAndBack(), NOON);
  const steps = go([0, 0], fix);
  expect(steps.flatMap((step) => step?.reached.map(({ i }) => i) ?? [])).toEqual(reached);
});

/** A walk past ten checkpoints; the ones in `fast` are reached too fast. */
function ten(fast: number[]): [number, number][] {
  let seconds = 0;
  return [
    [0, 0],
    ...Array.from({ length: 10 }, (_, i): [number, number] => {
      seconds += fast.includes(i) ? 10 : 80;
      return [seconds, (i + 1) * 100];
    }),
  ];
}

test.each([
  ['at leisure', [], 0, { coins: 15, total: 20 + 15, xp: 52 }, true],
  ['three of ten too fast', [1, 2, 3], 0, { coins: 15, total: 14 + 15, xp: 52 }, true],
  ['four of ten too fast', [1, 2, 3, 4], 0, { coins: 0, total: 12, xp: 0 }, false],
  ['the finish too fast', [9], 0, { coins: 0, total: 18, xp: 52 }, false],
  ['the fourth tour of the day', [], 3, { coins: 0, total: 0, xp: 52 }, false],
])('the finish: %s', async (_, fast, tourPaid, done, hasGift) => {
  const { missions, go, player, bag } = await start({ missions: { day: '2026-10-20', tourPaid } });
  missions.tourAccept(START, route(10, { length: 1000, dist: 1030 }), NOON);
  const last = go(...ten(fast)).at(-1);
  expect(last?.done).toMatchObject({ ...done, got: 10, missed: 0, len: 1000, dist: 1030 });
  expect([player.coins, player.xp]).toEqual([10 + done.total, done.xp]);
  const gift = last?.done?.gift ?? '';
  expect([gift !== '', bag.total(), bag.count(gift)]).toEqual(hasGift ? [true, 1, 1] : [false, 0, 0]);
  expect(missions.tourPaidLeft(NOON)).toBe(tourPaid ? 0 : 2);
});

test('one tour at a time, with a rest after it and a wait after a drop', async () => {
  const { missions, go } = await start();
  const accept = (minutes: number) => missions.tourAccept(START, route(1), NOON + minutes * MINUTE);
  expect(missions.tourAccept(START, route(0), NOON)).toEqual({ ok: false, reason: 'bad' });
  expect([accept(0), accept(0)]).toEqual([{ ok: true }, { ok: false, reason: 'busy' }]);
  expect(missions.tour(NOON)).toMatchObject({
    id: 'tour|2026-10-20|1900000,4700000|200',
    start: { names: ['Mill', 'Well'] },
    paid: null,
  });
  expect(missions.tourDrop(NOON)).toBe(true);
  expect([accept(9.9), accept(10)]).toEqual([{ ok: false, reason: 'cooldown' }, { ok: true }]);
  go([600, 0], [660, 100]);
  expect([accept(20.9), missions.tourRestLeft(NOON + 11.5 * MINUTE)]).toEqual([{ ok: false, reason: 'rest' }, 10]);
  const offered = (minutes: number) =>
    missions.offers({ key: 'b|1,1' }, {}, { now: NOON + minutes * MINUTE }).some(({ kind }) => kind === 'tour');
  expect([offered(20.9), offered(21)]).toEqual([false, true]);
  expect(accept(21)).toEqual({ ok: true });
  expect(missions.tour(NOON + 12 * 60 * MINUTE)).toBeNull();
  expect(accept(12 * 60)).toEqual({ ok: true });
});

test('a route’s reward and time', async () => {
  const { missions } = await start();
  const walk = route(10, { length: 1000, dist: 1030 });
  expect([missions.tourCoins(walk), missions.tourXp(walk), missions.tourMinutes(walk)]).toEqual([35, 52, 14]);
  expect([missions.tourCoins(null), missions.tourXp(null), missions.tourMinutes(null)]).toEqual([0, 0, 0]);
});
