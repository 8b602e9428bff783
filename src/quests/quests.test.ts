import { afterEach, expect, test, vi } from 'vitest';
import { listen } from '../foundation/events';
import { conquer, mill, MILL, startChronicle, wins } from '../game/chronicle/testing';
import { levelStart } from '../game/player/levels';
import type { TrialNotice } from '../windows/notice/notice';

afterEach(() => void vi.unstubAllGlobals());

const MINUTE = 60_000;
const NOW = Date.parse('2026-03-07T10:00:00Z');
const church = { ...mill, type: 'church', name: 'St Anne', lon: 19.1 };
const NEWS = ['kestrine:claim', 'kestrine:jutalom', 'kestrine:won', 'kestrine:lost', 'kestrine:notice'] as const;

/** A device that stores this content, with the rules of the trials and the events since. Texts show as their keys. */
async function start(content: Record<string, unknown> = {}, owned = 0) {
  const device = await startChronicle(content);
  const { setOwnedPlaces } = await import('../game/player/player');
  setOwnedPlaces(owned);
  device.player.refreshLevel();
  const told: [name: string, detail: unknown][] = [];
  for (const name of NEWS) listen(name, (detail) => told.push([name, detail]));
  return {
    ...device,
    told,
    notice: () => told.findLast(([name]) => name === 'kestrine:notice')?.[1] as TrialNotice,
    ...(await import('./offers')),
    ...(await import('./quota')),
    ...(await import('./win')),
    ...(await import('./loss')),
  };
}

const minutesAgo = (...minutes: number[]) => ({ [MILL]: minutes.map((n) => NOW - n * MINUTE) });

test.each([
  ['none', 1, {}, { left: 2, freeInMs: 0 }],
  ['two', 1, minutesAgo(50, 10), { left: 0, freeInMs: 10 * MINUTE }],
  ['three, after a fall in level', 1, minutesAgo(50, 30, 10), { left: 0, freeInMs: 30 * MINUTE }],
  ['two, with a higher level', 6, minutesAgo(50, 10), { left: 1, freeInMs: 10 * MINUTE }],
  ['one an hour ago', 1, minutesAgo(60), { left: 2, freeInMs: 0 }],
  ['two noted while the clock ran ahead', 1, minutesAgo(-1, -99_999), { left: 2, freeInMs: 0 }],
  ['a broken log', 1, { [MILL]: 'x' }, { left: 2, freeInMs: 0 }],
])('starts that count: %s', async (_, level, quiz, standing) => {
  const { quizQuota } = await start({ quiz, xp: levelStart(level) }, 1);
  expect(quizQuota(mill, 'quiz', NOW)).toEqual(standing);
});

test('a start is noted for its kind, and the old ones of all places go', async () => {
  const riddle = { ...minutesAgo(120, 30), far: [NOW - 120 * MINUTE] };
  const { noteQuizStart, quizQuota, stored } = await start({ riddle });
  noteQuizStart(mill, 'riddle', NOW);
  expect(JSON.parse(stored('riddle') ?? '')).toEqual(minutesAgo(30, 0));
  expect([quizQuota(mill, 'riddle', NOW).left, quizQuota(mill, 'quiz', NOW).left]).toEqual([0, 2]);
});

test('only trials that are still missing are offered, all of them where none is', async () => {
  const device = await start();
  const { chronicle, missingQuests, questTitle } = device;
  const offered = () =>
    missingQuests('church', chronicle.siegeState(church).leftBy).map((quest) => questTitle(quest, church));
  expect(offered()).toEqual(['quest.quiz.faith', 'quest.siege', 'quest.riddle']);
  chronicle.record(church, { kind: 'quiz' }, NOW);
  expect(offered()).toEqual(['quest.siege', 'quest.riddle']);
  expect(missingQuests('church', wins())).toHaveLength(3);
});

test('the win that takes a rival’s place still names the rival', async () => {
  const { chronicle, player, told, notice, questWon, gainLines, claimNotice } = await start();
  const area = { minLon: 19, minLat: 47, maxLon: 20, maxLat: 48 };
  const { lon, lat } = mill;
  const owned_since = new Date(NOW).toISOString();
  chronicle.setRemoteArea(area, [{ key: MILL, owner: 'Bors', owned_since, claims: 1, lon, lat }]);

  const first = questWon(mill, { kind: 'quiz' }, 10);
  expect(first).toMatchObject({ xp: 35, claimed: false, firstOfType: true });
  expect(gainLines(first)).toEqual(['claim.theirs', 'chronicle.siege', 'quest.xp', 'quest.firstOfType']);
  questWon(mill, { kind: 'battle' }, 20);
  told.length = 0;

  const last = questWon(mill, { kind: 'riddle' }, 50);
  expect(told.map(([name]) => name)).toEqual(['kestrine:claim', 'kestrine:jutalom', 'kestrine:won']);
  const place = { key: MILL, ...mill };
  expect(told[2]?.[1]).toMatchObject({ kind: 'riddle', owner: 'Bors', mine: false, claimed: true, place });
  expect(player.xp).toBe(105);

  claimNotice('riddle.solved', ['quest.reward'], last);
  expect(notice()).toMatchObject({
    title: 'chronicle.claimed',
    lines: ['riddle.solved', 'quest.reward', 'quest.xp', 'level.up'],
    unnep: { lon, lat },
  });
});

test('a new rank and its gift stand on one line', async () => {
  const { questWon, gainLines } = await start({ xp: levelStart(3) - 1 }, 1);
  expect(gainLines(questWon(mill, { kind: 'quiz' }, 10)).slice(-2)).toEqual(['level.up', 'level.rank  level.gift']);
});

test.each([
  ['costs coins and health', 4, 20, 2, 18, ['quest.penalty', 'quest.penaltyHp']],
  ['takes the last coin', 9, 1, 7, 0, ['quest.penalty', 'quest.penaltyHp']],
  ['takes health alone from the poor', 9, 0, 7, 0, ['quest.penaltyHp']],
  ['takes a level with the gold that held it', 9, 20, 7, 18, ['quest.penalty', 'quest.penaltyHp', 'level.down'], 7],
  ['kills the weak, who pay for nothing else', 3, 20, 30, 10, ['death.coins', 'death.hp']],
])('a failure %s', async (_, hp, coins, hpLeft, coinsLeft, lines, level = 1) => {
  const { player, takePenalty, notice } = await start({ hp: { n: hp }, coins, xp: levelStart(level) }, 3);
  takePenalty('quest.failed', ['first'])();
  expect([player.hp, player.coins]).toEqual([hpLeft, coinsLeft]);
  expect(notice()).toMatchObject({ title: hp > 3 ? 'quest.failed' : 'death.title', lines: ['first', ...lines] });
});

test.each([
  ['nothing else', 0, 'St Anne'],
  ['coins', 5, undefined],
])('death takes the place won last from who has %s', async (_, coins, name) => {
  const device = await start({ coins });
  conquer(device, mill, NOW);
  conquer(device, church, NOW + MINUTE);
  expect(device.dieNotice().at).toEqual(name && expect.objectContaining({ name, lon: church.lon }));
  expect(device.told.filter(([news]) => news === 'kestrine:lost')).toHaveLength(name ? 1 : 0);
});
