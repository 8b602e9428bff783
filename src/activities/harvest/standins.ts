/*
 * Draws the wheat, scythe, sheaf and land in code, as canvases that `HarvestStage` passes along
 * with the addresses of its pictures. Wheat and sheaf are built from the same `stalk` pieces and
 * the same colours, which run from dark at the back to light in front. The stage scales by each
 * canvas's width and height, so a changed size also changes the proportions on the stage.
 */
import type { Daypart } from '../../foundation/config/types';
import { randomIn, rng } from '../../foundation/rng';
import { drawGround, drawnLand, inked, type Piece, plant, PLANTS, fillPath } from '../../stages/flat/inked';

const WHEAT = ['#b98a38', '#c99a43', '#d9ae58', '#e6c072'] as const;

/** An ear of wheat that leans a little, on a stalk from `x`, `foot`. */
const stalk = (colour: string, x: number, foot: number, y: number, lean: number): Piece[] => [
  [colour, `M${x} ${foot}L${x + lean - 1} ${y}h2L${x + 3} ${foot}z`, 'bare'],
  [colour, `M${x + lean} ${y}q-8 -12 ${0.4 * lean} -38q8 26 ${-0.4 * lean} 38z`],
];

/** A strip of ripe wheat, the farthest stalks first. */
export function drawnWheat(): HTMLCanvasElement {
  const random = rng(5);
  const rows = WHEAT.flatMap((colour, row) =>
    Array.from({ length: 42 }, (_, i) => {
      // Each row starts 20 lower than the one behind it, so the ears behind stay visible. An ear
      // rises 38 above `y`: in the first row the smallest `y` is 40, which puts its tip at 2, just
      // inside the canvas.
      const y = 46 + 20 * row + randomIn([-6, 10], random);
      return stalk(colour, 9 * i + randomIn([-4, 4], random), 201, y, randomIn([-6, 6], random));
    }).flat(),
  );
  // The brown block comes first in the list and fills the gaps between the stalks. It overlaps the
  // canvas at both sides and the bottom, which keeps its edges out of the picture.
  return inked(370, 200, [['#9c6f2c', 'M-2 201V96H372V201z', 'bare'], ...rows], { line: 0.8, flat: true });
}

/** A scythe whose blade points to the right. */
export const drawnScythe = (): HTMLCanvasElement =>
  inked(150, 200, [
    ['#94552e', 'M28 201Q42 110 30 24h9Q52 110 38 201z'],
    ['#94552e', 'M40 92L62 82l3 6L42 101zM40 144L62 134l3 6L40 153z'],
    ['#8b959a', 'M28 30V12L40 6Q108 -4 147 52Q100 22 42 30z'],
    ['#c4cacb', 'M147 52Q100 22 42 30L44 24Q102 14 147 52z'],
  ]);

export const drawnSheaf = (): HTMLCanvasElement =>
  inked(100, 150, [
    ['#c99a43', 'M16 149L40 96Q50 92 60 96L84 149z'],
    ...WHEAT.flatMap((colour, row) =>
      Array.from({ length: 7 - row }, (_, i) => {
        // Centres each row on 0: seven stalks lean from -36 to 36, the last row's four from -18 to
        // 18.
        const lean = (i - (6 - row) / 2) * 12;
        // The feet stay close together while the tops spread, and the outer ears hang lower: a
        // lean of 36 moves the foot by 7.2 and lowers the ear by 10.8.
        return stalk(colour, 50 + 0.2 * lean, 104, 46 + 9 * row + 0.3 * Math.abs(lean), lean);
      }).flat(),
    ),
    ['#8e5a2c', 'M37 94Q50 100 63 94V106Q50 112 37 106z'],
  ]);

/** The field around the wheat. */
export const drawnField = (daypart: Daypart): HTMLCanvasElement =>
  drawnLand([500, 500], 200, daypart, (pen) => {
    // The hills end at 200 of 500, the same 0.4 that the stage has as the horizon's place in the
    // picture.
    fillPath(pen, '#d3c07c', 'M0 200V176Q120 140 250 166Q380 190 500 158V200z');
    drawGround(pen, 200, '#cdb062', '#cda044');
    // Last year's furrows meet at the horizon.
    for (let x = -900; x < 1400; x += 150) fillPath(pen, 'rgb(150 104 40 / 26%)', `M250 200L${x} 500h46z`);
    const [tree, bush] = [PLANTS.lombosfa(), PLANTS.bokor()];
    plant(pen, tree, 182, 196, 46);
    plant(pen, tree, 316, 204, 72);
    plant(pen, tree, 152, 210, 84);
    plant(pen, bush, 346, 214, 22);
    plant(pen, bush, 216, 206, 14);
  });
