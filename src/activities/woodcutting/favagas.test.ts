/*
 * Checks the rules of tree felling without any screen. Runs are built by setting the marker's
 * phase by hand before each strike, so the outcomes don't depend on timing. Loot and tree choice
 * are then tested over many seeds and place names.
 */
import { expect, test } from 'vitest';
import type { TreeKind } from '../../foundation/config/config.activities';
import { csap, fa, kezd, leng, zsakmany, type WoodcutRun } from './favagas';

/** Phases of the marker: in the middle, in a birch's weak band, at the end. */
const AT = { gold: 0.25, edge: 0.2, end: 0 };

function strike(kind: TreeKind, ...strikes: (keyof typeof AT)[]): WoodcutRun {
  const run = kezd(kind, { eso: false });
  for (const where of strikes) {
    run.fazis = AT[where];
    csap(run);
  }
  return run;
}
const times = (n: number, where: keyof typeof AT) => Array.from({ length: n }, () => where);

// Four weak cuts and a deep one make 4 × 0.5 + 1 = 3, short of the birch's 4, yet all five count
// in `jo`. A win is tested before the strike limit, so a tenth strike can still fell the tree; an
// eleventh changes nothing.
test.each<[string, WoodcutRun, Partial<WoodcutRun>]>([
  ['four deep cuts fell a birch', strike('nyir', ...times(4, 'gold')), { allapot: 'kidolt', hibatlan: true }],
  ['weak cuts count half', strike('nyir', ...times(4, 'edge'), 'gold'), { allapot: 'vag', melyseg: 3, jo: 5 }],
  ['the tenth strike can win', strike('nyir', ...times(6, 'end'), ...times(4, 'gold')), { allapot: 'kidolt' }],
  ['no eleventh strike', strike('fenyo', ...times(11, 'end')), { allapot: 'erosebb', csapas: 10, melyseg: 0 }],
])('%s', (_, run, expected) => expect(run).toMatchObject(expected));

test('rain and each cut speed up the marker, and rain narrows the golden zone', () => {
  const wet = kezd('nyir', { eso: true });
  expect(wet.arany).toBeCloseTo(0.085);
  leng(wet, 1);
  expect(wet.fazis).toBeCloseTo(0.45);
  // Five cuts make the marker 1.4 times as fast: 0.45 × 1.4 = 0.63 in a second.
  wet.jo = 5;
  leng(wet, 1);
  expect(wet.fazis).toBeCloseTo(0.45 + 0.63);
});

test('a flawless felling brings more wood, and a pine resin', () => {
  const flawless = strike('nyir', ...times(4, 'gold'));
  const slow = strike('nyir', 'end', 'end', ...times(4, 'gold'));
  const pine = strike('fenyo', ...times(5, 'gold'));
  for (let seed = 0; seed < 200; seed++) {
    // The same seed gives both runs the same draws, so they differ only by the quick bonus of 1
    // and the flawless factor of 1.5: 2 logs become ceil(3 × 1.5) = 5.
    const [best, least] = [zsakmany(flawless, seed), zsakmany(slow, seed)];
    expect([2, 3]).toContain(least.targyak.tuzifa);
    expect(best).toEqual({
      targyak: { ...least.targyak, tuzifa: Math.ceil(((least.targyak.tuzifa ?? 0) + 1) * 1.5) },
      xp: 23,
      hibatlan: true,
    });
    expect(zsakmany(pine, seed)).toMatchObject({ targyak: { gyanta: 1 }, xp: 30 });
  }
});

test('each tree grows as often as the settings say', () => {
  const found = { nyir: 0, fenyo: 0, tolgy: 0 };
  // Adding 1/4000 each time turns the counts into shares, which must come within 0.05 of the
  // settings.
  for (let i = 0; i < 4000; i++) found[fa(`forest ${i}`, 0)] += 1 / 4000;
  expect(found.nyir).toBeCloseTo(0.4, 1);
  expect(found.fenyo).toBeCloseTo(0.35, 1);
  expect(found.tolgy).toBeCloseTo(0.25, 1);
});
