import { expect, test } from 'vitest';
import type { FishItem } from '../../foundation/config/config.items';
import { rng } from '../../foundation/rng';
import { faraszto, farasztLep, type FishFight, type FightResult } from './fight';

/** Plays a fight to its end in frames of this length. */
function play(fish: FishItem, seed: number, frame: number, pulls: (fight: FishFight) => boolean) {
  const r = rng(seed);
  const fight = faraszto(fish, r);
  let result: FightResult = 'tart';
  while (result === 'tart') result = farasztLep(fight, frame, pulls(fight), r);
  return { result, fight };
}

const hold = () => true;
const rest = () => false;
/** Leads the needle back to the middle of the band, as a player does. */
const lead = ({ p, v, kozep }: FishFight) => p + 0.25 * v < kozep;

test.each<[string, FishItem, (fight: FishFight) => boolean, FightResult]>([
  ['pulling without a pause snaps the line', 'keszeg', hold, 'szakadt'],
  ['a loose line lets the hook slip out', 'keszeg', rest, 'kiakadt'],
  ['a bream led in the green is caught', 'keszeg', lead, 'kifogva'],
])('%s', (_, fish, pulls, expected) => {
  for (let seed = 0; seed < 50; seed++) expect(play(fish, seed, 1 / 60, pulls).result).toBe(expected);
});

test('a player who leads well lands most of the strongest fish, but not all', () => {
  let caught = 0;
  for (let seed = 0; seed < 300; seed++) if (play('aranyhal', seed, 1 / 60, lead).result === 'kifogva') caught += 1;
  expect(caught).toBeGreaterThan(150);
  expect(caught).toBeLessThan(300);
});

test('a slow device plays the same fight', () => {
  const [smooth, slow] = [1 / 60, 1 / 4].map((frame) => play('csuka', 7, frame, hold));
  expect(slow?.result).toBe(smooth?.result);
  expect(slow?.fight.t).toBeCloseTo(smooth?.fight.t ?? 0, 5);
});

test('a fight that drags on is lost', () => {
  const r = rng(1);
  const fight = { ...faraszto('keszeg', r), t: 16.09, gyujt: 0 };
  expect(farasztLep(fight, 1 / 60, true, r)).toBe('kiakadt');
});
