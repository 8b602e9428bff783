import { expect, test } from 'vitest';
import { timeline, type TypewriterPace } from './typewriter';

test.each<[string, TypewriterPace, number]>([
  ['A. B', {}, 38 + 38 + 240 + 38],
  ['A.\nB', { stopMs: 0 }, 3 * 38],
  ['3.5', {}, 2 * 38],
  ['A, B', {}, 3 * 38 + 100],
  ['A—B', {}, 2 * 38],
  ['A 🜂', { msPerChar: 0, delayMs: 400 }, 400 + 2 * 38],
])('the last letter of %j with %o starts after %d ms', (text, pace, ms) => {
  const { starts, end } = timeline(Array.from(text), pace);
  expect([starts.at(-1), end]).toEqual([ms, ms + 700]);
});
