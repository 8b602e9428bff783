import type { TreeKind } from '../../foundation/config/config.activities';
import type { Daypart } from '../../foundation/config/types';
import { randomIn, rng } from '../../foundation/rng';
import { drawGround, drawnLand, inked, type Piece, plant, PLANTS } from '../../stages/flat/inked';

const TRUNK = 'M16 -9H86L87 640Q89 684 98 697H3Q13 684 15 640z';
const GRASS = `M0 700${'l5 -22l3 14l5 -20l3 18l4 -12V700'.repeat(5)}z`;

/** Marks all over the bark, at the same places each time. `shape` gives the path of one at `x`, `y`. */
function bark(colour: string, count: number, shape: (x: number, y: number, size: number) => string): Piece {
  const random = rng(7);
  const marks = Array.from({ length: count }, (_, i) => {
    const y = ((i + random()) * 690) / count;
    return shape(randomIn([24, 72], random), y, randomIn([0.5, 1], random));
  });
  return [colour, marks.join(''), 'bare'];
}

const BARKS: Record<TreeKind, readonly Piece[]> = {
  nyir: [
    ['#ece5d4', TRUNK],
    bark('#5b5048', 70, (x, y, size) => `M${x} ${y}h${14 * size}v2.5h${-14 * size}z`),
    bark('#4a4038', 14, (x, y, size) => `M${x - 9} ${y}l${10 * size} ${-8 * size}l${10 * size} ${8 * size}l-6 5h-8z`),
  ],
  fenyo: [
    ['#9a6440', TRUNK],
    bark('#6b3f28', 130, (x, y, size) => `M${x - 7} ${y}l5 ${-13 * size}l9 -2l3 3l-8 2l-5 ${12 * size}z`),
  ],
  tolgy: [
    ['#7d6a54', TRUNK],
    bark('#4b3c30', 150, (x, y, size) => `M${x} ${y}q-7 ${16 * size} 2 ${34 * size}q3 ${-18 * size} -2 ${-34 * size}z`),
  ],
};

export const drawnTrunk = (kind: TreeKind): HTMLCanvasElement =>
  inked(100, 700, [...BARKS[kind], ['#5f8038', GRASS]], { line: 1.8 });

export const drawnAxe = (): HTMLCanvasElement =>
  inked(82, 200, [
    ['#94552e', 'M40 201Q44 110 41 4h9Q53 110 51 201z'],
    ['#5c2c1a', 'M41.5 140h10.5v44h-11z'],
    ['#6f7880', 'M36 14H57V40H36Q22 44 13 58Q4 30 12 2Q22 14 36 14z'],
    ['#c4cacb', 'M13 58Q4 30 12 2L18 9Q12 30 19 50z'],
  ]);

/** The glade where the tree stands. */
export const drawnGlade = (daypart: Daypart): HTMLCanvasElement =>
  drawnLand([400, 500], 225, daypart, (pen) => {
    drawGround(pen, 225, '#aab872', '#76923e');
    const [fir, tree, bush] = [PLANTS.fenyofa(), PLANTS.lombosfa(), PLANTS.bokor()];
    pen.fillStyle = 'rgb(52 82 38 / 45%)';
    for (const [x, y, wide] of [
      [100, 258, 60],
      [130, 300, 90],
      [290, 282, 70],
    ] as const) {
      pen.beginPath();
      pen.ellipse(x, y, wide, 4, -0.04, 0, 2 * Math.PI);
      pen.fill();
    }
    plant(pen, fir, 158, 238, 70);
    plant(pen, tree, 236, 236, 60);
    plant(pen, fir, 104, 258, 150);
    plant(pen, fir, 318, 262, 140);
    plant(pen, tree, 284, 282, 130);
    plant(pen, bush, 86, 306, 34);
    plant(pen, bush, 322, 318, 40);
  });
