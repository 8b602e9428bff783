// Paints the pictures on the map's own buttons: npx tsx tools/art/mapview.ts
import { circle, hole, ink, paint, turned, wash } from './painted';

const around = (count: number, shapes: (i: number) => string) =>
  Array.from({ length: count }, (_, i) => turned((i * 360) / count, shapes(i))).join('');

const compassCase =
  wash('gold', circle(50, 50, 47) + hole(50, 50, 35), 2.4) +
  wash('parchment', circle(50, 50, 36), 1.8) +
  wash('oxblood', 'M44 2H56L50 14z', 1.4);

/** The compass's face turns inside the case. Its painted light turns too, which nobody notices on such small shapes. */
const compassFace =
  around(8, (i) => ink(i % 2 ? 'M50 17V20' : 'M50 16V22', 1.8)) +
  wash('ash', 'M50 30 54 46 70 50 54 54 50 70 46 54 30 50 46 46z', 1.2) +
  wash('oxblood', 'M50 15 59 50H41z', 1.8) +
  wash('steel', 'M50 85 59 50H41z', 1.8) +
  wash('gold', circle(50, 50, 5.5), 1.6);

await paint([
  { file: 'ui/iranytu-tok.webp', height: 208, shapes: compassCase },
  { file: 'ui/iranytu.webp', height: 208, shapes: compassFace },
  {
    file: 'ui/celkereszt.webp',
    height: 128,
    shapes:
      around(4, () => wash('ink', 'M46.5 3H53.5L52 24H48z', 0)) +
      wash('gold', circle(50, 50, 33) + hole(50, 50, 24), 2.4) +
      wash('oxblood', circle(50, 50, 10), 2),
  },
]);
