/*
 * Tests the rules of the handcar chase and the view of its track. Some tests set a run's fields by
 * hand and take a single step, others play whole chases with a simulated player over many seeds.
 * Fixed seeds make each result repeatable. Speeds, limits and loot come from the real settings, so
 * changing the balance there can make these tests fail.
 */
import { expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { aktivValto, type HandcarRun, isGolden, kezd, lep, nyom, type Stroke, valt, zsakmany } from './hajtany';
import { kiteroEltol, sidingNear } from './line';
import { LineView } from './view';

const STEP = 1 / 60;
/** Phases of the lever, as shares of a full swing down and up again. */
const AT = { top: 0, nearTop: 0.14, halfway: 0.25, bottom: 0.5 };

/** A chase whose lever has just reached this phase. */
function leverAt(where: keyof typeof AT): HandcarRun {
  const run = kezd({ eso: false, seed: 1 });
  run.fazis = AT[where];
  // `lep` works out which stroke is due, and ignores a step of zero. So the step is tiny but
  // positive, and the phase hardly moves.
  lep(run, 1e-6);
  return run;
}

// Columns: name, phase of the lever, strokes made in turn, expected hits. A second stroke at the
// same end fails because the first, good or weak, has used that end up.
test.each<[string, keyof typeof AT, Stroke[], string[]]>([
  ['at the top one push counts, a second kicks back', 'top', ['le', 'le'], ['jo', 'ures']],
  ['near the top one weak push counts, no second one', 'nearTop', ['le', 'le'], ['gyenge', 'ures']],
  ['a pull fails at the top', 'top', ['fel'], ['ures']],
  ['strokes fail halfway', 'halfway', ['le', 'fel'], ['ures', 'ures']],
  ['the bottom takes a pull', 'bottom', ['fel'], ['jo']],
])('%s', (_, where, strokes, hits) => {
  const run = leverAt(where);
  // Set after the step, so that the kicks alone change it. It must be high enough for them not to
  // reach zero, where `nyom` stops the speed and the sum below would no longer hold.
  run.v = 5;
  expect(strokes.map((stroke) => nyom(run, stroke))).toEqual(hits);
  const kicks = hits.filter((hit) => hit === 'ures').length;
  expect(run.visszautott).toBe(kicks);
  expect(run.v).toBeCloseTo(5 - kicks * CONFIG.handcar.kick);
});

/** Pumps whenever `when` says so, and throws each switch that needs it, until the end. */
function chase(when: (run: HandcarRun) => boolean, { seed = 1, switches = true, eso = false } = {}): HandcarRun {
  const run = kezd({ eso, seed });
  while (run.allapot === 'hajt') {
    lep(run, STEP);
    // At most one stroke for each end of the swing: `nyomta` stays set until the lever leaves that
    // end.
    if (run.vege && !run.nyomta && when(run)) nyom(run, run.vege);
    const next = aktivValto(run);
    if (switches && next && next.allas !== next.kitero) valt(run);
  }
  return run;
}
const well = isGolden;
/**
 * True as soon as the lever comes near an end, before the good zone, so the stroke is made early
 * and spent as a weak one.
 */
const weakly = (run: HandcarRun) => !isGolden(run);
const seeds = Array.from({ length: 100 }, (_, seed) => seed);

test('good strokes always catch the wagon, weak ones never, and without any it soon escapes', () => {
  for (const seed of seeds) {
    expect(chase(well, { seed, eso: true }).allapot).toBe('elkapta');
    expect(chase(weakly, { seed }).allapot).toBe('elgurult');
  }
  expect(chase(() => false).t).toBeLessThan(11);
});

test('a switch can be thrown once the wagon is through, and the wrong way costs speed', () => {
  const run = kezd({ eso: false, seed: 1 });
  const [first] = run.valtok;
  expect(valt(run)).toBeUndefined();
  run.sw = 70;
  lep(run, STEP);
  expect(valt(run)).toBe(first);
  // Set against the wagon outright, since the throw above may have left the switch either way.
  if (first) first.allas = !first.kitero;
  // Puts the hand-car just short of the switch at 70, which it crosses within one step: 10 / 60 is
  // about 0.17 metres. The rhythm is set as well, because `drive` steers the speed by it before
  // the wrong switch cuts it.
  Object.assign(run, { sp: 69.99, sw: 90, v: 10, q: 0.7 });
  expect(lep(run, STEP)).toEqual({ valto: { d: 70, jo: false } });
  expect(run.v).toBeCloseTo(4.5, 1);
  expect([run.rossz, valt(run)]).toEqual([1, undefined]);
  // The hand-car is beside the wagon, but on the other track.
  run.sw = run.sp;
  lep(run, STEP);
  expect(run.allapot).toBe('hajt');
});

test('seven switches in ten are set against the player', () => {
  // Thousands of switches bring the shares close to their odds; the checks below allow a deviation
  // of 0.05.
  const all = Array.from({ length: 2000 }, (_, seed) => kezd({ eso: false, seed }).valtok).flat();
  const share = (is: (one: (typeof all)[number]) => boolean) => all.filter(is).length / all.length;
  expect(share(({ allas, kitero }) => allas !== kitero)).toBeCloseTo(0.7, 1);
  expect(share(({ kitero }) => kitero)).toBeCloseTo(0.5, 1);
  expect(share(({ oldal }) => oldal === 1)).toBeCloseTo(0.5, 1);
});

// A chase without faults earns half as much again: 3 `ercko` instead of 2, and 18 xp instead of
// 12. The seed has no part in these two values.
test.each([
  [25, 0, { ercko: 6, xp: 41 }],
  [25, 1, { ercko: 4, xp: 27 }],
  [0, 0, { ercko: 3, xp: 18 }],
  [0, 1, { ercko: 2, xp: 12 }],
])('%i seconds left and %i faults give %o', (ido, rossz, { ercko, xp }) => {
  const loot = zsakmany({ ...kezd({ eso: false, seed: 1 }), allapot: 'elkapta', ido, rossz }, 7);
  expect([loot.targyak.ercko, loot.xp, loot.hibatlan]).toEqual([ercko, xp, rossz === 0]);
});

test('the hand-car runs on its track from one end of a siding to the other', () => {
  const { valtok } = kezd({ eso: false, seed: 1 });
  // Follows each siding, however its switch is set, and is 0 on the main line.
  const track = (s: number) => {
    const siding = sidingNear(valtok, s);
    return siding ? kiteroEltol(siding, s) : 0;
  };
  const view = new LineView(() => 0);
  view.fit(412, 800);
  const beside = Array.from({ length: 4000 }, (_, i) => {
    const front = i / 10;
    view.lookFrom(front, track);
    // The track right in front of the hand-car.
    return [0.1, 1.2, 2.4].map((ahead) => {
      const s = front + ahead;
      // Dividing by the scale at that distance turns pixels back into units of the line, so one
      // limit fits near and far track.
      return Math.abs(view.x(s, track(s)) - view.mid) / view.scale(s);
    });
  });
  // Makes sure that the sampled stretch, which ends just before 400, contains the start of a
  // siding; on a straight line the next check would prove little.
  expect(valtok.some(({ d }) => d < 360)).toBe(true);
  expect(Math.max(...beside.flat())).toBeLessThan(0.4);
});
