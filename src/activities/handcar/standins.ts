import type { Landscape } from '../../foundation/config/config.activities';
import type { Daypart } from '../../foundation/config/types';
import { drawGround, drawnLand, inked, fillPath } from '../../stages/flat/inked';

/** The wagon, seen from behind, with its load of ore. */
export const drawnWagon = (): HTMLCanvasElement =>
  inked(131, 120, [
    ['#4a4440', 'M12 96a8 12 0 1 0 16 0a8 12 0 1 0 -16 0zM103 96a8 12 0 1 0 16 0a8 12 0 1 0 -16 0z'],
    ['#8b8782', 'M14 32L22 16L36 20L46 6L62 12L76 4L90 16L104 12L117 32z'],
    ['#c8963c', 'M40 16l7 -7l9 5l-5 8zM86 20l9 -7l8 8l-9 5z'],
    ['#a56a3c', 'M4 30H127L116 98H15z'],
    ['#a56a3c', 'M7.5 52H123.5M11 75H120'],
    ['#56504c', 'M26 30h10l2 68H30zM105 30H95l-2 68h8z'],
    ['#6f4526', 'M2 26H129V34H2z'],
  ]);

const [BLUE, GREEN, PALE] = ['#98a998', '#a3ad6e', '#b5bd8c'];

/** The hills of each land, the far ones first. Each row ends as high as it begins: two copies stand side by side. */
const HILLS: Record<Landscape, readonly (readonly [outline: string, colour: string])[]> = {
  volgy: [
    ['V-40L40 -78L74 -52L120 -104L170 -50L214 -84L262 -46L312 -98L356 -58L400 -40V0z', BLUE],
    ['V-34Q60 -66 130 -30Q200 -4 270 -40Q340 -66 400 -34V0z', GREEN],
  ],
  hegy: [
    ['V-70L34 -114L62 -84L108 -146L150 -88L190 -122L232 -76L288 -150L330 -94L366 -118L400 -70V0z', BLUE],
    ['V-34L50 -68L96 -30L150 -60L210 -24L262 -66L320 -30L362 -60L400 -34V0z', GREEN],
  ],
  to: [
    ['V-36Q70 -80 150 -44Q220 -20 300 -60Q360 -76 400 -36V0z', PALE],
    ['V-13H400V0z', '#7fa9a4'],
  ],
  mezo: [
    ['V-20Q100 -48 200 -24Q300 -6 400 -20V0z', PALE],
    ['V-8Q60 -20 140 -10Q260 0 400 -8V0z', '#c3ad62'],
  ],
};

/** The land all around, twice as wide as it is high. `fy`: its horizon, as a share of the height. */
export const drawnPanorama = (land: Landscape, fy: number, grass: string, daypart: Daypart): HTMLCanvasElement =>
  drawnLand([400, 200], 200 * fy, daypart, (pen) => {
    const horizon = 200 * fy;
    drawGround(pen, horizon, '#a9b072', grass);
    pen.translate(0, horizon);
    pen.scale(0.5, 0.6);
    for (const [outline, colour] of HILLS[land]) {
      fillPath(pen, colour, `M0 0${outline}`);
      pen.translate(400, 0);
      fillPath(pen, colour, `M0 0${outline}`);
      pen.translate(-400, 0);
    }
  });
