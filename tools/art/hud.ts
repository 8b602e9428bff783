// Paints the flask that counts the elixir on the map: npx tsx tools/art/hud.ts
import { circle, ink, paint, wash } from './painted';

/** Transparent in the middle: the page draws the elixir behind it. */
const glass =
  ink(circle(50, 61, 34), 5, '#dfe9e2') +
  ink(circle(50, 61, 36.5), 2.4) +
  ink('M27 66Q25 46 41 37', 4.5, '#ffffff') +
  ink('M72 76Q67 84 59 87', 3, '#ffffff') +
  wash('#cfdcd6', 'M40 16H60V28Q50 31 40 28z', 2.2) +
  wash('leather', 'M42 3H58V15H42z', 2) +
  wash('gold', 'M36 15H64V22H36zM38 26H62V31H38z', 1.8);

await paint([{ file: 'ui/flask.webp', height: 168, shapes: glass }]);
