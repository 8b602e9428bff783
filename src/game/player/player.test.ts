import { afterEach, expect, test, vi } from 'vitest';
import { startPlayer } from './testing';

afterEach(() => void vi.unstubAllGlobals());

test('a new player', async () => {
  const { player, stored } = await startPlayer();
  expect(player).toMatchObject({ hp: 30, coins: 10, elixir: 50, xp: 0, level: 1, name: 'Wayfarer' });
  expect(stored('coins')).toBe('10');
});

test.each([
  ['no health left still lets a battle begin', { hp: { n: 0 } }, { hp: 1 }],
  ['health above what experience allows', { hp: { n: 200 }, xp: 670 }, { hp: 38 }],
  ['full health of a level whose places are not counted yet', { hp: { n: 42 }, xp: 1450 }, { hp: 42, level: 2 }],
  [
    'damaged values',
    { hp: '{"n":', xp: -5, coins: '"12"', elixir: { n: 'much' } },
    { hp: 30, xp: 0, coins: 10, elixir: 50 },
  ],
  ['elixir above every tank', { elixir: { n: 3000 } }, { elixir: 2000 }],
])('start with %s', async (_, content, expected) => {
  expect((await startPlayer(content)).player).toMatchObject(expected);
});

test('a rank reached by experience pays once, heals, and tells the inbox', async () => {
  const { player, hold, news } = await startPlayer({ xp: 239, hp: { n: 20 } });
  hold(1);
  expect(player.addXp(0.5, 'quiz')).toEqual({
    gained: 1,
    leveled: true,
    level: 3,
    ranked: true,
    gift: 40,
    reason: 'quiz',
  });
  expect(player).toMatchObject({ coins: 50, hp: 22, elixirMax: 100, elixir: 50 });
  // As after a change in another tab.
  player.reload();
  expect(player.elixir).toBe(50);
  expect(news).toEqual([
    { kind: 'coins', n: 40 },
    { kind: 'xp', n: 1 },
    { level: 3, rank: 'rank.wanderer', gift: 40 },
  ]);
  const { list } = await import('../inbox/messages');
  expect(list().map(({ key, params, kind }) => [key, params, kind])).toEqual([
    ['msg.rank', { rank: 'rank.wanderer' }, 'good'],
    ['msg.level', { level: 3 }, 'good'],
  ]);
});

test('a level that returns with a place or a coin brings no gift', async () => {
  const { player, hold, news } = await startPlayer({ xp: 1450, coins: 19 });
  expect(hold(3)).toEqual({ changed: true, from: 2, level: 6, up: true, ranked: true });
  player.setCoins(20);
  expect(player.level).toBe(7);
  expect(player.coins).toBe(20);
  expect(news).toEqual([]);
});

test('no gift for a rank that may depend on places missing here', async () => {
  const { player, hold } = await startPlayer({ xp: 239 });
  hold(0, true);
  expect(player.addXp(1, 'quiz')).toMatchObject({ level: 3, ranked: true, gift: 0 });
  expect(player.coins).toBe(10);
});

test.each([0, -5, Number.NaN])('xp of %d is ignored', async (n) => {
  const { player, news, stored } = await startPlayer();
  expect(player.addXp(n, 'walk')).toMatchObject({ gained: 0, leveled: false });
  expect([news, stored('xp')]).toEqual([[], undefined]);
});

const death = (from: number, to: number, coins: number) => ({ level: { from, to }, coins });

test.each([
  ['down to the coins that the level asks for', 2060, 3, 25, death(8, 7, 5), { xp: 1450, coins: 20, hp: 42 }],
  ['at level 1 only coins go', 50, 0, 4, death(1, 1, 4), { xp: 50, coins: 0, hp: 30 }],
  ['ten coins at most', 50, 0, 400, death(1, 1, 10), { xp: 50, coins: 390, hp: 30 }],
  ['experience beyond the level goes, too', 7480, 3, 30, death(10, 9, 10), { xp: 2880, coins: 20, hp: 46 }],
])('death: %s', async (_, xp, places, coins, result, after) => {
  const { player, hold, stored } = await startPlayer({ xp, coins, deaths: 2, hp: { n: 1 } });
  hold(places);
  expect(player.dying).toBe(true);
  expect(player.die()).toMatchObject(result);
  expect(player).toMatchObject(after);
  expect(stored('deaths')).toBe('3');
});

test('experience falls to the new level’s start', async () => {
  const { player, hold } = await startPlayer({ xp: 2900, coins: 30 });
  hold(3);
  expect(player.loseLevel(2)).toEqual({ from: 9, to: 7 });
  expect(player.xp).toBe(1450);
  expect(player.loseLevel(50)).toEqual({ from: 7, to: 1 });
  expect(player.loseLevel()).toEqual({ from: 1, to: 1 });
});

test('payments are whole or none', async () => {
  const { player } = await startPlayer();
  expect([player.spendCoins(11), player.coins, player.spendCoins(10), player.coins]).toEqual([false, 10, true, 0]);
  expect([player.spendElixir(51), player.elixir, player.spendElixir(50), player.elixir]).toEqual([false, 50, true, 0]);
});

test('elixir above the cap only shrinks', async () => {
  const { player } = await startPlayer({ elixir: { n: 90 } });
  expect([95, 80, 85, 40, 60].map((n) => player.setElixir(n))).toEqual([90, 80, 80, 40, 50]);
});

test.each([
  [' ab ', null],
  ['Anna \t  of\n Dale', 'Anna of Dale'],
  ['őőőőőőőőőőőőőőőőőőőőőőőőő', 'őőőőőőőőőőőőőőőőőőőő'],
  ['🦊🦊🦊', '🦊🦊🦊'],
  ['🦊🦊', null],
])('the name %j is stored as %j', async (typed, name) => {
  const { player, stored } = await startPlayer();
  expect(player.setName(typed)).toBe(name);
  expect(stored('name')).toBe(name ?? undefined);
});

test('onRename hears of each name that was stored, and of no other', async () => {
  const { player, store } = await startPlayer({ name: 'Anna' });
  const renamed: string[][] = [];
  player.onRename((...names) => renamed.push(names));
  player.adopt({ name: ' Anna  of Dale ' });
  player.setName('Anna of Dale');
  player.setName('x');
  store.full = true;
  expect(player.setName('Berta')).toBe('Anna of Dale');
  expect(player.name).toBe('Anna of Dale');
  expect(renamed).toEqual([['Anna', 'Anna of Dale']]);
});
