// Paints the moon over the evening map: npx tsx tools/art/moon.ts
import { circle, ink, paint, wash } from './painted';

/** A blurred, flat patch, like an old stain in the paper; `wash` would give it light and shade. */
const stain = (color: string, opacity: number, d: string) =>
  `<path d="${d}" fill="${color}" opacity="${opacity}" filter="url(#soft)"/>`;

const seas =
  'M24 33q7-13 19-13 9 1 12 8 5 7 15 5 9-1 12 8 1 9-8 11-9 0-12-5-6-5-12-2 1 9-5 12-8 1-9-8-12-4-12-16z' +
  'M16 50q7-3 11 4 2 8 8 11 2 8-6 9-10-3-13-13-2-6 0-11zM53 60q8-3 12 3t-4 9-11-3 3-9z';

await paint([
  {
    file: 'sky/moon.webp',
    height: 128,
    shapes:
      '<filter id="soft"><feGaussianBlur stdDeviation="1.3"/></filter>' +
      wash('#fbeecb', circle(50, 50, 46), 0) +
      stain('#8f8571', 0.5, seas) +
      stain('#fff9e6', 0.9, `${circle(57, 82, 3.5)}M57 82 40 90 56 80 45 70 58 80 70 68 59 82 74 84z`) +
      stain('#fff9e6', 0.8, circle(38, 55, 2.4)) +
      ink(circle(50, 50, 46), 1.6, '#8d7850'),
  },
]);
