/*
 * Pins the Hungarian endings and articles with tables of words, then the cases in which ragoz has
 * no rule to apply.
 */
import { expect, test } from 'vitest';
import { huAz, huVal, ragoz } from './ragok';

// Fejvadász ends in sz, of which only the first letter doubles: ssz. Griff is doubled already and
// takes the bare ending. After a trailing space there is no last word, so the name stays.
test.each([
  ['Medve', 'Medvével'],
  ['Alkimista', 'Alkimistával'],
  ['Zombi', 'Zombival'],
  ['Betörő', 'Betörővel'],
  ['Fejvadász', 'Fejvadásszal'],
  ['Patkány', 'Patkánnyal'],
  ['Élőhalott király', 'Élőhalott királlyal'],
  ['Troll', 'Trollal'],
  ['Griff', 'Griffel'],
  ['Fertőzött', 'Fertőzöttel'],
  ['Goblin', 'Goblinnal'],
  ['Vámpírúr', 'Vámpírúrral'],
  ['Zsebtolvaj', 'Zsebtolvajjal'],
  ['Csontváz', 'Csontvázzal'],
  ['Csontváz íjász', 'Csontváz íjásszal'],
  ['Tudás Őrzője', 'Tudás Őrzőjével'],
  ['bridzs', 'briddzsel'],
  ['Banshee', 'Banshee-vel'],
  ['Árnyék', 'Árnyékkal'],
  ['Farkas ', 'Farkas '],
  ['', ''],
])('%s with its ending: %s', (name, form) => expect(huVal(name)).toBe(form));

test.each([
  [['1', '5', '50', '500', '1000', '1500', '1000000', 'Ősz utca', 'Úttörő tér', '5. utca'], 'az'],
  [['2', '10', '12', '15', '100', '10000', 'Fő tér'], 'a'],
])('%s take the article %s', (names, article) => {
  for (const name of names) expect(huAz(` ${name} `)).toBe(`${article} ${name}`);
});

test('a language or modifier without a rule leaves the value as it came', () => {
  expect(ragoz('en', 'val', 7)).toBe(7);
  expect(ragoz('hu', 'ban', 'Győr')).toBe('Győr');
  // The rules lie in a Map, which doesn't find inherited names such as this one.
  expect(ragoz('hu', 'constructor', 'Győr')).toBe('Győr');
});
