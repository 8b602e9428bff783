import { expect, test } from 'vitest';
import { readSettings } from './settings';

const everywhere = expect.arrayContaining(['at', 'hr', 'hu', 'li']) as string[];

test.each([
  ['everywhere without a list', undefined, everywhere],
  ['everywhere with the one that earlier servers wrote', ['hr', 'hu'], everywhere],
  ['where its owner wants it', ['hu', 'hr'], ['hu', 'hr']],
  ['nowhere with an empty list', [], []],
])('the leaderboard is on %s', (_, leaderboard, countries) => {
  expect(readSettings({ leaderboard }).leaderboard).toEqual(countries);
});
