import { expect, test, vi } from 'vitest';
import { loadStrings } from '../foundation/text/strings';
import { mostFrequent } from './mostfrequent';
import { mb, meretFelirat, progressOf } from './sizes';

test.each([
  [0.5, '1 MB'],
  [905, '905 MB'],
  [1000, '1,000 MB'],
  [1024, '1.0 GB'],
  [1434, '1.4 GB'],
])('%d megabytes read as %s', (megabytes, text) => expect(meretFelirat(megabytes)).toBe(text));

test('a download is measured in megabytes, and its bar stands halfway when nobody knows its end', () => {
  expect(mb(131_270_217)).toBe('125.2 MB');
  expect(progressOf({ loaded: 3 * 2 ** 20, total: 0 })).toEqual({ percent: 50, text: '3.0 MB' });
  expect(progressOf({ loaded: 5, total: 8 }).percent).toBe(63);
});

test.each([
  [[], undefined],
  [
    ['gr', 'at', 'gr', 'at', 'si'],
    ['at', 2],
  ],
  [
    ['at', 'gr', 'gr'],
    ['gr', 2],
  ],
])('the most frequent of %j: %j', (codes, most) => expect(mostFrequent(codes)).toEqual(most));

test('French players read their own units', async () => {
  vi.stubGlobal('navigator', { languages: ['fr'] });
  vi.stubGlobal('fetch', async () => Response.json({}));
  await loadStrings();
  vi.unstubAllGlobals();
  expect(mb(3 * 2 ** 20)).toMatch(/^3,0\sMo$/);
  expect(meretFelirat(1434)).toMatch(/^1,4\sGo$/);
});
