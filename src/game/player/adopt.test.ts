import { afterEach, expect, test, vi } from 'vitest';
import { startPlayer } from './testing';

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['no record', { xp: 500 }, { exists: false, xp: 900 }, { xp: 500 }, false],
  ['fewer deaths there', { xp: 500, deaths: 2 }, { xp: 3000, deaths: 1 }, { xp: 500 }, false],
  ['more deaths there', { xp: 3000, deaths: 1 }, { xp: 500, deaths: 2 }, { xp: 500 }, true],
  ['equal deaths, less there', { xp: 500 }, { xp: 400, deaths: 0 }, { xp: 500 }, false],
  ['equal deaths, more there', { xp: 500 }, { xp: 600, deaths: 0 }, { xp: 600 }, true],
  ['health 0', { hp: { n: 20 } }, { hp: 0 }, { hp: 20 }, false],
  ['more health than experience allows', { xp: 670 }, { hp: 100 }, { hp: 38 }, false],
  ['more elixir than any tank holds', {}, { elixir: 3000 }, { elixir: 2000 }, true],
  ['a name too short', {}, { name: 'ab' }, { name: 'Wayfarer' }, true],
  ['one wrong value beside a right one', {}, { xp: '900', coins: 30 }, { xp: 0, coins: 30 }, true],
])('from the server: %s', async (_, ours, theirs, after, changed) => {
  const { player } = await startPlayer(ours);
  expect(player.adopt(theirs)).toBe(changed);
  expect(player).toMatchObject(after);
});

test('values changed here since the last sync stay, others are the server’s', async () => {
  const { player } = await startPlayer({ coins: 25, hp: { n: 12 }, elixir: { n: 40 } });
  const theirs = { coins: 7, hp: 9, elixir: 33 };
  player.adopt(theirs, { coinsSent: 20, hpSent: 12, elixirSent: 50 });
  expect(player).toMatchObject({ coins: 25, hp: 9, elixir: 40 });
  player.adopt(theirs);
  expect(player).toMatchObject({ coins: 7, hp: 9, elixir: 33 });
});

test('health lost with a level, as the server has fewer coins, is no local change', async () => {
  const { player, hold } = await startPlayer({ xp: 1450, coins: 20, hp: { n: 42 } });
  hold(3);
  player.adopt({ coins: 5, hp: 10 }, { coinsSent: 20, hpSent: 42 });
  expect(player).toMatchObject({ level: 6, hp: 10 });
});
