/*
 * Takes amounts at and just past the limits through share, standing and printed percentage.
 */
import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { percent, shareOf, standingOf } from './share';

// A limit belongs to the worse standing: 25 of 50 elixir is still 'warn', 26 is 'ok'. 80 of 50 is
// clamped to 100.0%.
test.each([
  ['elixir', 10, 50, '20.0%', 'low'],
  ['elixir', 25, 50, '50.0%', 'warn'],
  ['elixir', 26, 50, '52.0%', 'ok'],
  ['elixir', 80, 50, '100.0%', 'ok'],
  ['elixir', 0, 0, '0.0%', 'low'],
  ['health', 25, 100, '25.0%', 'low'],
  ['health', 26, 100, '26.0%', 'warn'],
  ['health', 51, 100, '51.0%', 'ok'],
] as const)('%s: %i of %i', (what, n, max, filled, standing) => {
  const share = shareOf(n, max);
  const limits = what === 'elixir' ? CONFIG.elixir : CONFIG.marker.health;
  expect([percent(share), standingOf(share, limits)]).toEqual([filled, standing]);
});
