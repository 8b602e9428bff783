import { describe, expect, test } from 'vitest';
import type { GuardsBundle, ProgressBundle } from '../../src/foundation/client/wire';
import { acceptedDaily, mergeGuards, mergeProgress } from './merge';

const DAY = 86_400_000;
const NOW = Date.parse('2025-06-01T23:30:00Z');

const bundle = (members: Partial<ProgressBundle>): ProgressBundle => ({
  xp: 500,
  coins: 10,
  hp: 30,
  elixir: 50,
  name: 'Ilka',
  daily: null,
  deaths: 1,
  guards: { pool: 0, places: {} },
  eagle: 0,
  ...members,
});

test.each<[string, Partial<ProgressBundle>, Partial<ProgressBundle>, Partial<ProgressBundle>]>([
  ['the larger experience stays', { xp: 500 }, { xp: 400 }, { xp: 500 }],
  ['but not the one from before a death', { xp: 3000, deaths: 1 }, { xp: 500, deaths: 2 }, { xp: 500, deaths: 2 }],
  ['nor does a late device undo one', { xp: 500, deaths: 2 }, { xp: 3000, deaths: 1 }, { xp: 500, deaths: 2 }],
  ['purse and health are the last write’s', { coins: 25, hp: 38 }, { coins: 5, hp: 12 }, { coins: 5, hp: 12 }],
  [
    'but a device that changed nothing undoes no newer change',
    { coins: 25, hp: 38, elixir: 9 },
    { coins: 5, hp: 12, elixir: 9, agreed: { coins: 5, hp: 30 } },
    { coins: 25, hp: 12, elixir: 9 },
  ],
  ['the later gift and eagle stay', { daily: '2025-06-01', eagle: 9 }, { eagle: 3 }, { daily: '2025-06-01', eagle: 9 }],
  [
    'the streak is that of the later gift',
    { streak: { last: '2025-06-01', n: 5 } },
    { streak: { last: '2025-05-31', n: 6 } },
    { streak: { last: '2025-06-01', n: 5 } },
  ],
  [
    'but not one of a clock that ran ahead',
    { streak: { last: '2025-06-01', n: 5 } },
    { streak: { last: '2025-07-01', n: 1 } },
    { streak: { last: '2025-06-01', n: 5 } },
  ],
  ['the newer missions win', { missions: { rev: 4 } }, { missions: { rev: 5 } }, { missions: { rev: 5 } }],
  ['older ones don’t', { missions: { rev: 4 } }, { missions: { rev: 3 } }, { missions: { rev: 4 } }],
])('%s', (_, stored, sent, kept) => {
  expect(mergeProgress(bundle(stored), bundle(sent), NOW)).toMatchObject(kept);
});

test.each([
  ['2025-06-01', '2025-06-01'],
  ['2025-06-02', '2025-06-02'],
  ['2025-06-03', null],
  ['soon', null],
])('a gift of %s is kept as %s', (date, kept) => expect(acceptedDaily(date, NOW)).toBe(kept));

describe('guards', () => {
  const five = { n: 5, until: NOW + 2 * DAY };
  const two = { n: 2, until: NOW + 5 * DAY };
  const at = (garrison: typeof five, posted: number) => ({ ...garrison, at: posted });

  test.each<[string, GuardsBundle, GuardsBundle, GuardsBundle]>([
    [
      'places are united, each with its strongest guard',
      { pool: 0, places: { mill: five, keep: two } },
      { pool: 0, places: { mill: two } },
      { pool: 0, places: { mill: { n: 5, until: two.until }, keep: two } },
    ],
    [
      'the later posting replaces the earlier one',
      { pool: 0, places: { mill: at(five, 1) } },
      { pool: 0, places: { mill: at(two, 2) } },
      { pool: 0, places: { mill: at(two, 2) } },
    ],
    [
      'expired mercenaries don’t come back with new ones',
      { pool: 0, places: { mill: { n: 9, until: NOW } } },
      { pool: 0, places: { mill: two } },
      { pool: 0, places: { mill: two } },
    ],
    [
      'nobody guards for longer than the game sells them',
      { pool: 0, places: { keep: { n: 1, until: NOW + 999 * DAY } } },
      { pool: 0, places: { mill: { n: 1, until: 8e15 } } },
      { pool: 0, places: { keep: { n: 1, until: NOW + 30 * DAY }, mill: { n: 1, until: NOW + 30 * DAY } } },
    ],
    ['posted days aren’t given back', { pool: 10, places: {} }, { pool: 4, places: {} }, { pool: 4, places: {} }],
    [
      'days hired on one device and posted on another both count',
      { pool: 20, places: {}, hired: 20, spent: 0 },
      { pool: 4, places: {}, hired: 10, spent: 6 },
      { pool: 14, places: {}, hired: 20, spent: 6 },
    ],
  ])('%s', (_, stored, sent, kept) => expect(mergeGuards(stored, sent, NOW)).toEqual(kept));

  const manyOf = (length: number, n: number): GuardsBundle => {
    const keys = Array.from({ length: n }, (_, number) => `${number}|`.padEnd(length, 'x'));
    return { pool: 0, places: Object.fromEntries(keys.map((key) => [key, five])) };
  };

  test('the latest stay, as many as a player has places, but not with long keys without end', () => {
    const [usual, long] = [manyOf(60, 8000), manyOf(400, 2000)];
    expect(mergeGuards(long, usual, NOW)).toEqual(usual);
    const kept = Object.keys(mergeGuards(usual, long, NOW).places);
    expect(kept).toEqual(Object.keys(long.places).slice(-kept.length));
    expect(kept.length).toBeGreaterThan(1000);
  });
});
