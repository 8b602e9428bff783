import { expect, test } from 'vitest';
import { keyOf, suggestName } from './rules';

test.each([
  ['राहुल शर्मा', 'राहुल शर्मा'],
  ['😀 Ilka & Be\u0301la', 'Ilka Béla'],
  ['محمّد', 'محمد'],
  ['ක්\u200dරිෂ්ණ', 'ක්රිෂ්ණ'],
  // Only whole words are kept, since a cut one could end in the middle of a syllable.
  ['ธัญญารัตน์ เจริญรัตนสกุลชัย', 'ธัญญารัตน์'],
  ['ணிக்கோலாஸ்கிருஷ்ணமூர்த்தி', ''],
  ['ကျော် ဇော်', 'ကျော် ဇော်'],
])('%s may call itself "%s"', (name, suggested) => expect(suggestName(name)).toBe(suggested));

test.each([
  ['Árvíz', 'ÁRVÍZ'],
  ['น\u0e49ำฝน', 'น\u0e4d\u0e49าฝน'],
  ['মো', 'ম\u09be\u09c7'],
])('nobody else can be called %s by the name %s', (name, twin) => expect(keyOf(twin)).toBe(keyOf(name)));

test('nobody has to wait while thousands of marks are put in order', () =>
  expect(keyOf(`a${'\u0323\u0301'.repeat(4000)}`).length).toBeLessThan(2000));
