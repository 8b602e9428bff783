/*
 * Checks the rules of reaping without a page: swings, the marker in rain and wind, the loot and
 * the record of the day. Most runs come from a helper that puts the marker in place and swings, so
 * no time passes in them; the weather test alone lets seconds go by.
 */
import { expect, test } from 'vitest';
import { allapot, type HarvestRun, jegyezKesz, kezd, lep, suhint, zsakmany } from './aratas';

/** Phases of the marker: in the middle, in the crooked band, at the end. */
const AT = { gold: 0.25, edge: 0.2, end: 0 };
const calm = { eso: false, szel: 0 };

function swing(...swings: (keyof typeof AT)[]): HarvestRun {
  // Calm, dry weather keeps the gold band at its full width.
  const run = kezd(calm);
  for (const where of swings) {
    run.fazis = AT[where];
    suhint(run);
  }
  return run;
}
const times = (n: number, where: keyof typeof AT) => Array.from({ length: n }, () => where);

// In the first case the tenth row ends the run, so the eleventh swing changes nothing and
// `suhintas` stays at 10.
test.each<[string, HarvestRun, Partial<HarvestRun>]>([
  [
    'ten clean rows are a flawless field',
    swing(...times(11, 'gold')),
    { allapot: 'kesz', suhintas: 10, hibatlan: true },
  ],
  [
    'a crooked cut reaps and ends the streak',
    swing('gold', 'gold', 'edge'),
    { levagott: 3, sorozat: 0, maxSorozat: 2 },
  ],
  ['a stuck scythe reaps nothing', swing('gold', 'end', 'gold'), { levagott: 2, sorozat: 1, hibatlan: false }],
])('%s', (_, run, expected) => expect(run).toMatchObject(expected));

test('rain narrows the golden zone, wind from 25 km/h varies the speed', () => {
  const wet = kezd({ eso: true, szel: 24.9 });
  // The run's `szel` is the width of the crooked band, not the wind's speed that `kezd` takes
  // under that name.
  expect([wet.zona, wet.szel]).toEqual([expect.closeTo(0.112), 0.08]);
  lep(wet, 2);
  expect(wet.fazis).toBeCloseTo(0.8);
  const windy = kezd({ eso: false, szel: 25 });
  lep(windy, 2);
  expect(windy.fazis).toBeCloseTo(0.8 * (1 + 0.35 * Math.sin(3.4) * Math.sin(2.26)));
  // More time than is left: `ido` stops at 0, and a swing after that is stuck and isn't counted.
  lep(windy, 40);
  expect([windy.ido, windy.allapot, suhint(windy).talalat, windy.suhintas]).toEqual([0, 'lejart', 'megakad', 0]);
});

test.each<[string, HarvestRun, number, number]>([
  ['nothing', swing('end'), 0, 0],
  ['four crooked rows', swing(...times(4, 'edge')), 1, 13],
  ['five crooked rows', swing(...times(5, 'edge')), 2, 14],
  ['a streak of five', swing(...times(5, 'gold')), 3, 14],
  ['a flawless field', swing(...times(10, 'gold')), 6, 30],
])('the loot of %s', (_, run, buza, xp) => {
  // Wheat and experience must be the same for each seed. The extras are drawn, so their share over
  // 1000 seeds is compared, to within 0.05.
  const found = { szena: 0, gabonamag: 0, ritkaMag: 0 };
  for (let seed = 0; seed < 1000; seed++) {
    const loot = zsakmany(run, seed);
    expect([loot.targyak.buza ?? 0, loot.xp]).toEqual([buza, xp]);
    for (const item of ['szena', 'gabonamag', 'ritkaMag'] as const) found[item] += (loot.targyak[item] ?? 0) / 1000;
  }
  const isHalf = run.levagott >= 5;
  expect(found.szena).toBeCloseTo(isHalf ? 0.6 : 0, 1);
  expect(found.gabonamag).toBeCloseTo(isHalf ? 0.5 : 0, 1);
  expect(found.ritkaMag).toBeCloseTo(isHalf ? 0.08 : 0, 1);
});

test('a field is reaped once a day', () => {
  // Noon is far from midnight, so 24 hours later is surely the next day, even if the clocks
  // change.
  const noon = new Date(2026, 6, 1, 12).getTime();
  jegyezKesz('field', noon);
  expect(allapot('field', noon)).toEqual({ allapot: 'kesz' });
  expect(allapot('other', noon)).toEqual({ allapot: 'mehet' });
  expect(allapot('field', noon + 86_400_000)).toEqual({ allapot: 'mehet' });
});
