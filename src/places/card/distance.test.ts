import { beforeAll, expect, test, vi } from 'vitest';
import hungarian from '../../../public/i18n/hu.json';
import { loadStrings } from '../../foundation/text/strings';
import { distanceText } from './distance';

beforeAll(async () => {
  vi.stubGlobal('navigator', { languages: ['hu'] });
  vi.stubGlobal('fetch', async () => Response.json(hungarian));
  await loadStrings();
  vi.unstubAllGlobals();
});

test.each([
  [0, '0,0 m'],
  [9.94, '9,9 m'],
  [10, '10 m'],
  [999.6, '1000 m'],
  [1234, '1,23 km'],
  [12_345, '12,3 km'],
  [1_234_567, '1234,6 km'],
])('%d m', (m, text) => expect(distanceText(m)).toBe(text));
