import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { zaszlo, ZASZLOS_NYELVEK } from './flags';

test('every interface language has a flag of the one size', () => {
  expect(CONFIG.i18n.locales.filter((code) => !zaszlo(code).includes('width="21" height="14"'))).toEqual([]);
  expect([ZASZLOS_NYELVEK.length, ZASZLOS_NYELVEK[0], ZASZLOS_NYELVEK.at(-1)]).toEqual([22, 'hu', 'el']);
  expect(() => zaszlo('tlh')).toThrow('tlh');
});

test('British flags on one page have clip paths of their own', () => {
  expect([3, 4].map((n) => zaszlo('en', n).match(/uk-\d/g))).toEqual([
    ['uk-3', 'uk-3'],
    ['uk-4', 'uk-4'],
  ]);
});
