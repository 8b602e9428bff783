import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startPlayer } from './testing';

const noon = (date: string) => Date.parse(`${date}T12:00:00Z`);

beforeEach(() => void vi.useFakeTimers({ now: noon('2026-03-01') }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['without a place', 0, [5, 6, 7, 8, 9, 10, 22 + 15, 5]],
  ['with three places', 3, [8, 9, 10, 11, 12, 13, 28 + 15, 8]],
])('the gifts of eight days in a row %s', async (_, places, gifts) => {
  const { player, hold } = await startPlayer();
  hold(places);
  const days = gifts.map((__, i) => noon('2026-02-26') + i * 86_400_000);
  expect(days.map((now) => player.claimDaily(now, () => 0).n)).toEqual(gifts);
});

const ZONES: Record<string, string> = { '-07:00': 'America/Phoenix', '+09:00': 'Asia/Tokyo' };

test.each([
  [
    'every day, though on every other the gift of that date was taken the evening before',
    ['04T17:30-07:00', '05T16:30-07:00', '06T17:30-07:00', '07T16:30-07:00', '08T17:30-07:00'],
    [1, 0, 2, 0, 3],
  ],
  ['with a day left out', ['04T16:30-07:00', '06T17:30-07:00'], [1, 1]],
  ['before and after a journey that leaves out a date', ['04T15:00-07:00', '06T10:00+09:00'], [1, 2]],
  ['before and after one that repeats a date', ['04T08:00+09:00', '05T12:00-07:00'], [1, 2]],
])('the streak of a player who comes %s', async (_, visits, days) => {
  const { player } = await startPlayer();
  const counted = visits.map((visit) => {
    vi.stubEnv('TZ', ZONES[visit.slice(-6)]);
    const now = Date.parse(`2026-03-${visit}`);
    player.noteVisit(now);
    return player.claimDaily(now).nap;
  });
  vi.unstubAllEnvs();
  expect(counted).toEqual(days);
});

test('the last day of the streak adds a chest', async () => {
  const { player } = await startPlayer({ daily: '2026-02-28', dailyStreak: { last: '2026-02-28', n: 6 } });
  expect(player.claimDaily(noon('2026-03-01'), () => 0.5)).toEqual({
    n: 45,
    alap: 5,
    birtok: 0,
    helyek: 0,
    nap: 7,
    napok: 7,
    raadas: 6,
    szorzo: 2,
    lada: 23,
  });
});

test.each([
  ['yesterday', '2026-02-28', 5],
  ['today', '2026-03-01', 0],
  ['tomorrow, by a clock a little ahead', '2026-03-02', 0],
  ['a date that no clock can have reached', '2026-03-03', 5],
  ['no date', 'soon', 5],
])('a last gift of %s', async (_, daily, n) => {
  const { player, stored } = await startPlayer({ daily });
  expect(player.claimDaily().n).toBe(n);
  expect(player.claimDaily().n).toBe(0);
  expect(stored('daily')).toBe(n ? '2026-03-01' : daily);
});

test('the date is the one of UTC', async () => {
  const { player } = await startPlayer({ daily: '2026-02-28' });
  expect(player.claimDaily(Date.parse('2026-03-01T01:00:00+02:00')).n).toBe(0);
  expect(player.claimDaily(Date.parse('2026-03-01T02:00:00+02:00')).n).toBe(5);
});

test('a full store pays only once', async () => {
  const { player, store } = await startPlayer();
  store.full = true;
  expect([player.claimDaily().n, player.claimDaily().n, player.coins]).toEqual([5, 0, 15]);
});

test.each([
  ['a day after ours continues the streak', '2026-02-28', '2026-03-01', '2026-03-01', 4],
  ['a gap begins a new one', '2026-02-27', '2026-03-01', '2026-03-01', 1],
  ['an earlier one changes nothing', '2026-02-28', '2026-02-27', '2026-02-28', 3],
  ['one beyond tomorrow is none', '2026-02-28', '2027-01-01', '2026-02-28', 3],
])('the date of another device: %s', async (_, ours, theirs, daily, n) => {
  const { player, stored } = await startPlayer({ daily: ours, dailyStreak: { last: ours, n: 3 } });
  expect(player.adopt({ daily: theirs })).toBe(daily !== ours);
  expect(stored('daily')).toBe(daily);
  expect(stored('dailyStreak')).toBe(JSON.stringify({ last: daily, n }));
});

test('the streak of another device goes on here', async () => {
  const came = { day: '2026-02-28', at: noon('2026-02-28') };
  const { player } = await startPlayer({ daily: '2026-02-25', dailyStreak: { last: '2026-02-25', n: 1 } });
  player.adopt({ daily: '2026-02-27', streak: { last: '2026-02-27', n: 3, came } });
  expect(player.claimDaily().nap).toBe(4);
});
