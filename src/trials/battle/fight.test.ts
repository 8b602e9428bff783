import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import type { EnemyDefinition } from '../../foundation/config/config.enemies';
import { enemiesFor, enemyById, pickEnemy } from './enemy';
import { flashKey, miss, press, startFight } from './fight';

const lowest = () => 0;
const highest = () => 0.999;
const begin = (pace = { interval: 1400, window: 1000 }) => startFight(24, pace);

test.each([
  ['at the last moment of the first window', 1000, highest, { on: 'foe', damage: 3, critical: false }],
  ['just too late for a critical hit', 351, lowest, { on: 'foe', damage: 2, critical: false }],
  ['in time for a critical hit', 350, lowest, { on: 'foe', damage: 4, critical: true }],
  ['at once', 0, highest, { on: 'foe', damage: 5, critical: true }],
  ['before the key was lit', -1, highest, { on: 'me', damage: 3 }],
])('a press %s', (_, after, random, blow) => {
  const fight = begin();
  flashKey(fight, 5000, lowest);
  expect(press(fight, 0, 5000 + after, random)).toEqual(blow);
  expect(fight).toMatchObject(blow.on === 'foe' ? { foeHp: 24 - blow.damage, interval: 1360 } : { foeHp: 24 });
});

test('each flash can be answered once, by its own key', () => {
  const fight = begin();
  expect(press(fight, 0, 0, lowest)).toEqual({ on: 'me', damage: 1 });
  flashKey(fight, 0, lowest);
  expect([press(fight, 1, 10, lowest).on, press(fight, 0, 20, lowest).on]).toEqual(['me', 'me']);
  flashKey(fight, 1000, lowest);
  miss(fight, lowest);
  expect(press(fight, 0, 1010, lowest).on).toBe('me');
  expect(fight).toMatchObject({ foeHp: 24, interval: 1400 });
});

test('hits quicken the fight down to a limit, and a key is never lit until the next flash', () => {
  const fight = begin({ interval: 1000, window: 600 });
  const windows = Array.from({ length: 10 }, (_, i) => {
    const { key, at, window } = flashKey(fight, i * 1000, highest);
    press(fight, key, at + 500, lowest);
    return window;
  });
  expect(windows).toEqual([600, 600, 600, 600, 600, 600, 600, 570, 550, 550]);
  expect(fight.interval).toBe(700);
});

const noon = { daypart: 'day', date: '06-15' } as const;

test('an enemy comes from the pool of the place, with a health and a size of its own', () => {
  expect(pickEnemy('church', noon, lowest)).toMatchObject({ id: 'undead', hp: 24, height: 1.8 });
  expect(pickEnemy('church', noon, highest)).toMatchObject({ id: 'heretic', hp: 45 });
  expect(enemyById('bear', lowest)).toMatchObject({ height: 2.4, model: 'models/enemies/bear.glb' });
});

test.each<[string, EnemyDefinition, string, boolean]>([
  ['by night, at noon', { dayparts: ['night'] }, '06-15', false],
  ['by day and at dusk, at noon', { dayparts: ['day', 'dusk'] }, '06-15', true],
  ['in winter, on New Year’s Eve', { season: { from: '11-01', to: '02-28' } }, '12-31', true],
  ['in winter, in March', { season: { from: '11-01', to: '02-28' } }, '03-01', false],
])('an enemy that appears %s', (_, guest, date, comes) => {
  const { defs, byType } = CONFIG.enemies;
  defs['guest'] = guest;
  byType['*'] = ['guest', 'nobody'];
  byType.church = ['guest'];
  expect(enemiesFor('church', { ...noon, date })).toEqual(comes ? ['guest'] : []);
  delete defs['guest'];
  delete byType['*'];
  delete byType.church;
});
