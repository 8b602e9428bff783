import { expect, test } from 'vitest';
import { Lightning } from './lightning';

test('the first flash comes after four seconds at the earliest and is short', () => {
  const storm = new Lightning();
  const flashes = Array.from({ length: 1000 }, (_, i) => storm.flashes(10_000 + 10 * i, () => 0));
  // Milliseconds from the first thunder on.
  expect(flashes.flatMap((flash, i) => (flash ? 10 * i : []))).toEqual(
    [4000, 9000].flatMap((start) => Array.from({ length: 9 }, (_, i) => start + 10 * i)),
  );
});
