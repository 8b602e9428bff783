/*
 * Runs the missions module as the game does: boards and their offers, taking, advancing, dropping
 * and losing a mission, and reading or merging stored states. A test calls `start` for a device
 * with a player and a store, then usually `take` to carry a mission, and goes on with the module's
 * own functions. Time is nearly always passed in as a number instead of read from the clock, so
 * the limits can be checked to the millisecond. Expected orders, coins and models follow from the
 * board's key and the date, so a change to `BOARD`, to the day or to the order of `KINDS` changes
 * them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { today } from '../../foundation/day';
import type { SiteRecord } from '../../map/worker/messages';
import { startPlayer } from '../player/testing';
import { loadMissions } from './testing';

const MINUTE = 60_000;
/**
 * The offset is written out because Budapest still has summer time on this day. `at('24:00')` is
 * valid ISO time and means the first moment of 21 October.
 */
const at = (time: string) => Date.parse(`2026-10-20T${time}:00+02:00`);
const NOON = at('12:00');
const BOARD = { key: 'b|19.04012,47.49801', name: '', cat: 'poi/pub', lon: 19.04012, lat: 47.49801 };

// In this time zone midnight isn't midnight UTC, so a test fails if the wrong date is used.
beforeEach(() => void vi.stubEnv('TZ', 'Europe/Budapest'));
// Without this, the `fetch` and the time zone stubbed in one test would still be in place in the
// next.
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

/**
 * `content` is what the device has stored before the game starts. `settings` is the configuration
 * object itself, so a test can write to it and the missions follow, as the test of the daily
 * number does.
 */
async function start(content: Record<string, unknown> = {}) {
  const device = await startPlayer(content);
  const { CONFIG } = await import('../../foundation/config/config');
  return { ...device, settings: CONFIG.missions, missions: await loadMissions() };
}

type Missions = Awaited<ReturnType<typeof start>>['missions'];

/** Takes a mission of this kind, as a board would offer it. */
function take(missions: Missions, kind: string, now = NOON, more: object = {}) {
  // The same form as the ids that `offers` builds, such as `b|19.04012,47.49801|2026-10-20|win`.
  // Only thus does a mission taken here hide the matching offer, and count as one of this day when
  // it is dropped or failed.
  const id = `${BOARD.key}|${today(now)}|${kind}`;
  // With `n` 1 a single matching event completes the mission. The 12 coins and 30 experience are
  // fixed here and don't come from the table of kinds, so tests of payment don't depend on level
  // or rank.
  const offer = { id, kind, n: 1, coins: 12, xp: 30, ...more } as Parameters<Missions['accept']>[0];
  return missions.accept(offer, BOARD, now);
}

const site = (cat: SiteRecord['cat'], name: string, lon: number, lat = 47.5): SiteRecord => ({ cat, name, lon, lat });

// At this latitude one cell reaches from 18.9983 to 19.0028 degrees east.
const PUB = site('poi/pub', 'Stag', 19.001);
/**
 * It has no name, yet it beats the named pub, because the order of categories is compared before
 * names.
 */
const POST = site('poi/post-office', '', 19.002);
/**
 * The board stands a little south of the hall itself: latitude 47.5003 becomes 47.50001 in the key
 * below.
 */
const HALL = { name: ' Town Hall ', lon: 19.0025, lat: 47.5003 };
const HALL_KEY = 'b|19.00250,47.50001';

// Each row gives the sites, the town halls, the ground tests and the keys expected. Longitude
// 19.003 is just past the cell's edge at 19.0028, so the café keeps its own board, and the result
// isn't in the order of the input. In the last row 19.001 and 19.001001 both round to the key
// 19.00100: `foglalt` refuses only the first position, but the second must not bring the same key
// back.
test.each([
  ['a town hall beats every site', [PUB, POST], [HALL], {}, [HALL_KEY]],
  ['an earlier category beats a name', [PUB, POST], [], {}, ['b|19.00200,47.50000']],
  ['a name beats none', [site('poi/pub', ' ', 19.0005), PUB], [], {}, ['b|19.00100,47.50000']],
  ['then the smaller key', [site('poi/pub', 'Ox', 19.0012), PUB], [], {}, ['b|19.00100,47.50000']],
  [
    'the next cell has its own',
    [site('poi/cafe', '', 19.003), PUB],
    [],
    {},
    ['b|19.00100,47.50000', 'b|19.00300,47.50000'],
  ],
  ['other sites and broken positions', [site('poi/bank', 'Bank', 19.001), site('poi/pub', '', Number.NaN)], [], {}, []],
  [
    'a hall’s board on water gives way',
    [PUB],
    [HALL],
    { vizen: (lon: number) => lon === 19.0025 },
    ['b|19.00100,47.50000'],
  ],
  [
    'a refused key is refused for all',
    [PUB, site('poi/post-office', '', 19.001001)],
    [],
    { foglalt: (lon: number) => lon === 19.001 },
    [],
  ],
])('boards: %s', async (_, sites, halls, tests, keys) => {
  const { missions } = await start();
  expect(missions.boardPoints(sites, halls, tests).map(({ key }) => key)).toEqual(keys);
});

/**
 * Columns: kind, count, coins, experience, and the model or points if there are any. The order is
 * the shuffle for this board and day. At level 1 a base of 7 gives 12 coins and a base of 8 gives
 * 13.
 */
const FIXED = [
  ['tour', 1, 13, 30, undefined],
  ['chase', 1, 12, 25, 'pickpocket'],
  ['target', 1, 13, 30, 120],
  ['makao', 1, 12, 25, undefined],
  ['dice', 1, 12, 25, undefined],
];

// With nothing around, only `win`, `battle`, `quizPerfect` and `riddle` remain to be drawn, and
// three of them are shown. Surroundings filter the list after the shuffle, so `win` stays first in
// both rows. Five items in the bag are enough for `sell`, which asks for 3 here, but it comes too
// late in the order to be among the three.
test.each([
  [
    'nothing around',
    {},
    [
      ['win', 2, 12, 30, undefined],
      ['riddle', 1, 12, 25, undefined],
      ['quizPerfect', 1, 14, 30, undefined],
    ],
  ],
  [
    'places around and at home',
    { tipusok: ['church', 'castle'], birtok: 2, zsak: 5 },
    [
      ['win', 2, 12, 30, undefined],
      ['guard', 1, 12, 20, undefined],
      ['type', 1, 14, 30, 'church'],
    ],
  ],
])('a board’s missions with %s', async (_, around, drawn) => {
  const { missions } = await start();
  // One column can hold the model, the points or the type, because an offer has at most one of
  // them.
  const rows = missions
    .offers(BOARD, around, { now: NOON, level: 1 })
    .map(({ kind, n, coins, xp, model, points, type }) => [kind, n, coins, xp, model ?? points ?? type]);
  expect(rows).toEqual([...FIXED, ...drawn]);
});

// The count and the points rise with the difficulty, the coins with the rank as well. At levels 1
// and 3 two wins have the base 3 + 2 × 2 = 7, but pay 12 and then 13 coins. At 7 and 18 three wins
// have the base 9 and pay 15 and then 17.
test.each([
  [1, 'win', 2, 12, 120],
  [3, 'win', 2, 13, 120],
  [7, 'win', 3, 15, 140],
  [18, 'win', 3, 17, 140],
  [19, 'win', 4, 20, 160],
])('at level %i a board asks for %s × %i', async (level, kind, n, coins, points) => {
  const { missions } = await start();
  const offers = missions.offers(BOARD, {}, { now: NOON, level });
  expect(offers.find((offer) => offer.kind === kind)).toMatchObject({ n, coins });
  expect(offers.find((offer) => offer.kind === 'target')).toMatchObject({ points });
});

test('a dropped mission makes room for the next one until midnight', async () => {
  const { missions } = await start();
  const kinds = (now: number) => missions.offers(BOARD, {}, { now, level: 1 }).map(({ kind }) => kind);
  const before = kinds(NOON);
  expect(take(missions, 'win')).toEqual({ ok: true });
  // The carried mission leaves the board at once, and `battle`, the fourth in the draw, moves up
  // into the free place.
  expect(kinds(NOON)).toEqual([...before.filter((kind) => kind !== 'win'), 'battle']);
  expect(take(missions, 'dice')).toEqual({ ok: false, reason: 'busy' });
  expect([missions.drop(NOON), missions.drop(NOON)]).toEqual([true, false]);
  // The block lasts while its end is later than now: one millisecond before ten minutes it still
  // holds, and at ten minutes exactly it is over. Started minutes count as whole ones, hence 10 on
  // the next line.
  expect(take(missions, 'dice', NOON + 10 * MINUTE - 1)).toEqual({ ok: false, reason: 'cooldown' });
  expect(missions.cooldownLeft(NOON + 1)).toBe(10);
  // The cooldown is over, but the dropped id stays refused for the rest of the day. After midnight
  // the id has a new date in it.
  expect(take(missions, 'win', NOON + 10 * MINUTE)).toEqual({ ok: false, reason: 'dropped' });
  expect(kinds(at('23:59'))).not.toContain('win');
  expect(take(missions, 'win', at('24:00'))).toEqual({ ok: true });
});

test('a lost game comes back after an hour and blocks no other', async () => {
  const { missions } = await start();
  take(missions, 'dice');
  expect(missions.fail(NOON)).toBe(true);
  const offered = (now: number) => missions.offers(BOARD, {}, { now }).some(({ kind }) => kind === 'dice');
  expect([offered(NOON + 60 * MINUTE - 1), offered(NOON + 60 * MINUTE)]).toEqual([false, true]);
  // A lost game that is still resting is refused with the same reason as a dropped one.
  expect(take(missions, 'dice', NOON)).toEqual({ ok: false, reason: 'dropped' });
  expect(take(missions, 'makao', NOON)).toEqual({ ok: true });
});

// The blocks end nine hours ahead, as a device with a wrong clock might have set them. They must
// shrink to the usual ten minutes, or to an hour for the lost game. The shortened end has to be
// saved too: if each load cut it anew from the current time, nine minutes later there would still
// be 10 left instead of 1.
test.each(['stored', 'from the server'])('blocks set by a fast clock last no longer than usual: %s', async (from) => {
  const id = `${BOARD.key}|${today(NOON)}|dice`;
  const late = NOON + 9 * 60 * MINUTE;
  const blocks = { cooldownUntil: late, tourCooldownUntil: late, tourRestUntil: late, chaseBack: { [id]: late } };
  const ahead = { rev: 4, day: today(NOON), ...blocks };
  const { missions } = await start(from === 'stored' ? { missions: ahead } : {});
  if (from !== 'stored') missions.adopt(ahead, NOON);
  const left = (now: number) => [
    missions.cooldownLeft(now),
    missions.tourCooldownLeft(now),
    missions.tourRestLeft(now),
    missions.hajszaPihen(missions.load(now), id, now),
  ];
  expect(left(NOON)).toEqual([10, 10, 10, true]);
  expect(left(NOON + 9 * MINUTE)).toEqual([1, 1, 1, true]);
  expect(left(NOON + 60 * MINUTE)).toEqual([0, 0, 0, false]);
  // The corrected state has a higher revision, so that the player's other devices take it over.
  expect(missions.load(NOON).rev).toBe(5);
});

test('a mission lapses at the local midnight, without a block', async () => {
  const { missions } = await start();
  take(missions, 'treasure', at('11:00'));
  // This completes the treasure mission, so there is a count and a finished id for midnight to
  // reset.
  missions.jel('treasure', {}, at('11:00'));
  take(missions, 'win', at('23:50'));
  expect(missions.active(at('23:59'))).toMatchObject({ kind: 'win' });
  expect(missions.state(at('24:00'))).toMatchObject({ active: null, day: '2026-10-21', done: 0, finished: [] });
  expect(take(missions, 'win', at('24:00'))).toEqual({ ok: true });
});

const won = {
  kind: 'battle' as const,
  placeType: 'castle',
  claimed: false,
  owner: 'Anna',
  mine: false,
  firstOfType: false,
};

// Each row sends one event to a mission of the given kind and states how far it advances. Note
// that `forage` without a number counts one, while `sell` without a number counts none.
test.each([
  ['win', 'won', won, 1],
  ['battle', 'won', won, 1],
  ['battle', 'won', { ...won, kind: 'quiz' }, 0],
  ['quizPerfect', 'won', { ...won, kind: 'quiz' }, 1],
  ['riddle', 'won', won, 0],
  ['type', 'won', won, 1],
  ['type', 'won', { ...won, placeType: 'church' }, 0],
  ['claim', 'won', won, 0],
  ['claim', 'won', { ...won, claimed: true }, 1],
  ['siege', 'won', won, 1],
  ['siege', 'won', { ...won, mine: true }, 0],
  ['siege', 'won', { ...won, owner: null }, 0],
  ['newType', 'won', { ...won, firstOfType: true }, 1],
  ['forage', 'forage', {}, 1],
  ['forage', 'forage', { n: 3 }, 3],
  ['sell', 'sell', {}, 0],
  ['sell', 'sell', { n: 2 }, 2],
  ['dice', 'makao', {}, 0],
  ['dice', 'dice', {}, 1],
] as const)('%s: %s %o counts %i', async (kind, event, detail, have) => {
  const { missions } = await start();
  // With `n` 5 no row completes its mission. A completed one would no longer be active, and its
  // progress couldn't be read.
  take(missions, kind, NOON, { n: 5, type: kind === 'type' ? 'castle' : undefined });
  // `jel` returns null for an event that doesn't count as well as for a step that isn't the last,
  // so only the next line tells them apart.
  expect(missions.jel(event, detail, NOON)).toBeNull();
  expect(missions.active(NOON)).toMatchObject({ have });
});

test('a finished mission pays once, even when the store is full; above the daily number only experience', async () => {
  const { missions, player, settings, store } = await start();
  settings.dailyRewarded = 1;
  take(missions, 'forage', NOON, { n: 2 });
  // The state can't be written from here on, but the mission must still be gone from memory, or
  // the second event would pay again.
  store.full = true;
  // Three finds for a mission of two: progress stops at 2, and the surplus is lost.
  expect(missions.jel('forage', { n: 3 }, NOON)).toMatchObject({
    mission: { kind: 'forage', have: 2 },
    coins: 12,
    xp: 30,
    capped: false,
  });
  expect(missions.jel('forage', { n: 3 }, NOON)).toBeNull();
  expect([player.coins, player.xp, missions.rewardedLeft(NOON)]).toEqual([22, 30, 0]);
  expect(take(missions, 'forage')).toEqual({ ok: false, reason: 'dropped' });
  take(missions, 'guard');
  expect(missions.jel('guard', {}, NOON)).toMatchObject({ coins: 0, xp: 30, capped: true });
  expect([player.coins, player.xp]).toEqual([22, 60]);
});

test('of two devices’ states the newer one is kept', async () => {
  const { missions, store } = await start();
  const heard: number[] = [];
  // This listener is registered first and throws, so the second one hears anything only if one
  // failure doesn't stop the others.
  missions.onChange(() => {
    throw new Error('A screen failed.');
  });
  missions.onChange(({ rev }) => heard.push(rev));
  take(missions, 'win');
  const sent = missions.state(NOON);
  expect([missions.adopt({ ...sent, active: null }, NOON), missions.adopt('none'), missions.adopt({})]).toEqual([
    false,
    false,
    false,
  ]);
  // The other device has the same revision with another state: a higher revision decides which one is kept.
  expect(missions.state(NOON)).toMatchObject({ rev: 2, active: { kind: 'win' } });
  missions.adopt(missions.state(NOON), NOON);
  expect(missions.state(NOON).rev).toBe(2);
  // The higher revision wins although two members are damaged: they become empty, and the rest is
  // taken over.
  expect(missions.adopt({ rev: 7, day: sent.day, dropped: 'x', chaseBack: [] })).toBe(true);
  expect(missions.state(NOON)).toMatchObject({ rev: 7, active: null, dropped: [], chaseBack: {} });
  store.full = true;
  expect(missions.adopt({ ...sent, rev: 8 })).toBe(false);
  missions.clear();
  // Neither the refused states nor the rise to revision 2 were announced. The 0 comes from
  // `clear`.
  expect(heard).toEqual([1, 7, 0]);
});

// Each damage fails another check in `asMission`: the kind, a number, the board's position.
test.each([
  ['a kind that is gone', (mission: object) => ({ ...mission, kind: 'juggle' })],
  ['a reward that is no number', (mission: object) => ({ ...mission, coins: '12' })],
  ['no board', (mission: object) => ({ ...mission, board: null })],
])('a stored mission with %s reads as none', async (_, damage) => {
  const { missions } = await start();
  take(missions, 'win');
  const stored = missions.state(NOON);
  // A second device starts with the damaged state. Only the mission may be lost; the day, the
  // lists and the revision must survive.
  const next = await start({ missions: { ...stored, active: damage(stored.active ?? {}) } });
  expect(next.missions.state(NOON)).toEqual({ ...stored, active: null });
});

test('a mission’s texts', async () => {
  // `english` is declared on the next line. That works because the function runs only when the
  // strings are loaded, after the import has finished.
  vi.stubGlobal('fetch', async () => Response.json(english));
  const { default: english } = await import('../../../public/i18n/en.json');
  const { missions } = await start();
  const { loadStrings } = await import('../../foundation/text/strings');
  await loadStrings();
  const told = (kind: string, more: object = {}) =>
    missions.text({ kind, n: 1, ...more } as Parameters<Missions['text']>[0]);
  // `dragon` is no known model, so its text falls back to the first one, the bandit.
  expect([
    told('win', { n: 2 }),
    told('type', { type: 'church' }),
    told('chase', { model: 'pickpocket' }),
    told('chase', { model: 'dragon' }),
    told('target', { points: 140 }),
    missions.rewardText({ coins: 12, xp: 30 }),
    missions.rewardText({ coins: 12, xp: 30 }, true),
  ]).toEqual([
    'Win 2 trials.',
    'Win a trial at a location of this kind: Church.',
    'Catch the pickpocket.',
    'Catch the bandit.',
    'Score at least 140 points on the target.',
    '+12 gold · +30\u00a0experience',
    '+30 experience',
  ]);
});
