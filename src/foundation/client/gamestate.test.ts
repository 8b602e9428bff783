/*
 * Runs the game settings module against a mocked server, with a map in place of localStorage and a
 * clock that moves when a test moves it. A test stages an answer, calls load() and then looks at
 * the getters, the stored text or the announced events. The map and the mocks outlive a reload of
 * the module, so a second start() within a test plays a restart on the same device. Afterwards the
 * map, the mocks and the clock are reset.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiResult } from './api';

/**
 * vi.mock is lifted above the rest of the file, so the functions its factories hand out are made
 * in a hoisted block. They stay the same after a module reset, and call counts therefore run on
 * across restarts.
 */
const server = vi.hoisted(() => ({ call: vi.fn<() => Promise<ApiResult | null>>(), announce: vi.fn() }));
vi.mock('./api', () => ({ enabled: () => true, call: server.call }));
vi.mock('../events', () => ({ announce: server.announce }));

const HOUR = 3_600_000;
const store = new Map<string, string>();

/** Loads the module as at a start of the game, with the values stored on the device. */
async function start() {
  // The module reads the store once, while it is evaluated. Without the reset, the import would
  // return the cached module with the settings it already holds.
  vi.resetModules();
  return import('./gamestate');
}

/**
 * The answer stays in force for later calls until another replaces it; values queued with a Once
 * method go first.
 */
const answer = (data: object, status = 200) => server.call.mockResolvedValue({ status, data });

beforeEach(() => {
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => store.get(key) ?? null,
    setItem: (key: string, value: string) => store.set(key, value),
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.resetAllMocks();
  store.clear();
});

// The first four give no usable record. The last has a numeric time far in the future, which
// counts as fresh, so its nulls come from the wrongly typed fields and not from age.
test.each([undefined, '{', '[]', '{"at":"1"}', '{"at":1e99,"weather":7,"leaderboard":true,"notice":{"id":1}}'])(
  'a start with %s stored has no settings',
  async (stored) => {
    if (stored) store.set('kestrine.game', stored);
    const game = await start();
    expect([game.weatherFor('hu'), game.seasonFor('hu'), game.leaderboardOn(), game.pendingNotice()]).toEqual([
      null,
      null,
      false,
      null,
    ]);
  },
);

test('only what is allowed is taken from an answer', async () => {
  const game = await start();
  // HU, aut and HUN break the rule of two small letters, storm and auto aren't allowed values, and
  // a body of mere white space voids the notice.
  answer({
    weather: { hu: 'snow', HU: 'rain', aut: 'rain', at: 'storm' },
    season: { hu: 'on', at: 'auto' },
    leaderboard: ['hu', 'HUN', 4],
    notice: { id: 'n1', body: ' \n' },
  });
  expect(await game.load()).toBe(true);
  expect(JSON.parse(store.get('kestrine.game') ?? '')).toEqual({
    at: Date.now(),
    lang: 'en',
    weather: { hu: 'snow' },
    season: { hu: 'on' },
    leaderboard: ['hu'],
    notice: null,
  });
  // An answer replaces the settings as a whole: true is no list and becomes an empty one, so hu
  // doesn't survive from before.
  answer({ leaderboard: true });
  await game.load();
  expect(game.leaderboardOn()).toBe(false);
});

test('overrides lapse after twelve hours, also over a restart; the leaderboard list stays', async () => {
  answer({ weather: { hu: 'rain' }, leaderboard: ['hu'] });
  await (await start()).load();
  vi.advanceTimersByTime(12 * HOUR - 60_000);
  const game = await start();
  expect(game.weatherFor('hu')).toBe('rain');
  // The age is now exactly 43,200,000 ms. The comparison is a strict "less than", so the override
  // lapses at this very moment.
  vi.advanceTimersByTime(60_000);
  expect([game.weatherFor('hu'), game.leaderboardOn('hu')]).toEqual([null, true]);
});

test('the game hears of a change once, and again when lapsed overrides return', async () => {
  const game = await start();
  answer({ weather: { hu: 'rain' } });
  await game.load();
  await game.load();
  expect(server.announce).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(12 * HOUR);
  // The answer is the same, but the held weather has lapsed and counts as empty in the comparison,
  // so rain is a change again.
  await game.load();
  expect(server.announce).toHaveBeenCalledTimes(2);
});

test('a failed fetch keeps what is held, and the next one asks anew', async () => {
  const game = await start();
  answer({ season: { hu: 'off' } });
  await game.load();
  server.call.mockRejectedValueOnce(new Error('no way')).mockResolvedValueOnce({ status: 500, data: {} });
  const first = game.load();
  expect(game.load()).toBe(first);
  // The order matters: once the first load has ended, the next one starts a request of its own.
  // With the load at the top that makes three calls, as the shared one added none.
  expect([await first, await game.load(), game.seasonFor('hu')]).toEqual([false, false, 'off']);
  expect(server.call).toHaveBeenCalledTimes(3);
});

// Snow keeps the wind between 4 and 8, so 20 becomes 8 and 2 becomes 4; rain raises 5 to 12, clear
// lowers 15 to 8. An unknown wind counts as 8.
test.each([
  ['snow', 20, { wind: 8, snow: 0.8, cloudCover: 0.9 }],
  ['snow', 2, { wind: 4 }],
  ['snow', undefined, { wind: 8 }],
  ['rain', 5, { wind: 12, rain: 0.8, snow: 0, fog: false, thunder: false, temperature: 3, code: 95 }],
  ['clear', 15, { wind: 8, cloudCover: 0, rain: 0 }],
] as const)('forced %s, real wind %s', async (kind, wind, drawn) => {
  const real = { cloudCover: 0.5, rain: 0.2, snow: 0.1, fog: true, thunder: true, wind, temperature: 3, code: 95 };
  const { conditionsFor } = await start();
  expect(conditionsFor(kind, real)).toMatchObject(drawn);
  expect(conditionsFor(null, real)).toBe(real);
});

test('a notice shows until this device has seen it, and only in its language', async () => {
  const game = await start();
  answer({ notice: { id: 'n1', body: 'The ferry rests.' } });
  await game.load();
  expect(game.pendingNotice()).toEqual({ id: 'n1', lang: 'en', title: '', body: 'The ferry rests.' });
  game.acknowledge('n1');
  // The seen ids have a record of their own, so the notice is still stored but no longer pending.
  expect((await start()).pendingNotice()).toBeNull();

  answer({ notice: { id: 'n2', lang: 'hu', body: 'Pihen a komp.' } });
  await game.load();
  expect(game.pendingNotice()).toBeNull();
});

test('the last thirty notices seen are remembered', async () => {
  const { acknowledge } = await start();
  for (let n = 1; n <= 31; n++) acknowledge(`n${n}`);
  // The loop has pushed out n1 and left n2 to n31. Seeing n2 again moves it to the end instead of
  // adding it twice, so n3 is now the oldest.
  acknowledge('n2');
  const seen = JSON.parse(store.get('kestrine.sysmsg') ?? '') as string[];
  expect([seen.length, seen[0], seen.at(-1)]).toEqual([30, 'n3', 'n2']);
});

test('the leaderboard page corrects a country’s switch', async () => {
  const game = await start();
  game.noteLeaderboard('hu', false);
  // The country was off already, so the call returns before anything is stored.
  expect(store.has('kestrine.game')).toBe(false);
  game.noteLeaderboard('hu', true);
  game.noteLeaderboard('at', true);
  game.noteLeaderboard('hu', false);
  expect([(await start()).leaderboardOn('at'), game.leaderboardOn('hu')]).toEqual([true, false]);
});
