import { blobs, box, cut, drapes, glow, haze, type Layer, pillars, sides, strokes, times } from './brush';

const BOTTLES = ['#2b4a22', '#4a2416', '#20304a', '#3a2a12'] as const;

/** Lights in a row from `x`, `step` apart. */
const lanterns = (count: number, x: number, step: number, y: (i: number) => number, size: number, opacity: number) =>
  blobs('glow', ...times(count, (i) => [x + step * i, y(i), size, size, opacity] as const));

/** Lit windows, far away. */
const windows = (...places: (readonly [x: number, y: number])[]) =>
  blobs('glow', ...places.map(([x, y]) => [x, y, 0.006, 0.006, 0.8] as const));

/** Outlines that stand on the ground at `y`. */
const headstone = (x: number, y: number, width: number, height: number): string =>
  `M${x} ${y}v${width / 2 - height}a${width / 2} ${width / 2} 0 0 1 ${width} 0V${y}z`;
const cross = (x: number, y: number, height: number): string =>
  box(x - height * 0.07, y - height, height * 0.14, height) +
  box(x - height * 0.3, y - height * 0.75, height * 0.6, height * 0.14);
const fir = (x: number, y: number, height: number): string =>
  `M${x} ${y - height}l${height * 0.25} ${height}h${-height / 2}z`;
const column = (x: number, width: number): string =>
  box(x, 0, width, 1) + box(x - 0.015, 0.1, width + 0.03, 0.04) + box(x - 0.015, 0.86, width + 0.03, 0.05);
const house = (x: number, width: number, eaves: number): string =>
  `M${x} 1V${eaves}l${width / 2} ${-width * 0.6}l${width / 2} ${width * 0.6}V1z`;
const flask = (x: number, y: number): string => `M${x - 0.009} ${y - 0.08}h.018v.03l.02 .05h-.058l.02 -.05z`;

const merlons = (count: number, x: number, step: number, y: number, width: number, height: number): string[] =>
  times(count, (i) => box(x + step * i, y, width, height));

/** Striped cloth with a scalloped edge. */
const canopy = (stripes: number, width: number, y: number, height: number): Layer[] =>
  times(stripes, (i) => {
    const stripe = width / stripes;
    const path = `M${i * stripe} ${y}v${height}q${stripe / 2} .06 ${stripe} 0v${-height}z`;
    return cut(i % 2 ? '#5a1814' : '#2a1a12', 0.75, path);
  });

/** A shelf over the whole wall, with gaps between its books. */
const bookshelf = (y: number, i: number): Layer[] => [
  cut('shape', 0.7, box(0, y, 1, 0.016)),
  cut('glow', 0.16, ...times(34, (k) => ((7 * k + 3 * i) % 4 ? box(k / 34, y - 0.07, 0.02, 0.07) : ''))),
];

const bottleShelf = (y: number): Layer[] => [
  cut('#140b05', 0.95, box(0.2, y, 0.6, 0.012)),
  ...times(11, (k) => {
    const [x, height] = [0.23 + 0.05 * k, 0.045 + ((7 * k) % 4) * 0.008];
    const bottle = box(x, y - height, 0.022, height) + box(x + 0.007, y - height - 0.018, 0.008, 0.02);
    return cut(BOTTLES[k % 4] ?? BOTTLES[0], 0.85, bottle);
  }),
  blobs(
    'glow',
    ...times(11, (k) => [0.236 + 0.05 * k, y - 0.6 * (0.045 + ((7 * k) % 4) * 0.008), 0.006, 0.012, 0.25] as const),
  ),
];

/** What each drawn scenery is made of, from back to front. The middle stays calm: the figure stands there. */
export const SCENES = {
  forest: [
    cut('shape', 0.4, ...times(17, (i) => fir(i / 16, 0.74, 0.2 + ((5 * i) % 7) * 0.02))),
    sides(pillars([0.1, 0.075, 0.02, 0.95], [0.22, 0.045, 0.1, 0.8], [0.34, 0.03, 0.26, 0.6])),
    sides(blobs('shape', [0.15, 0.91, 0.3, 0.15, 0.8])),
    haze('glow', 0.72, 0.13, 0.1),
  ],
  swamp: [
    pillars(...times(28, (i) => [((37 * i) % 100) / 100, 0.006, 0.4 + ((13 * i) % 5) * 0.06, 0.5] as const)),
    sides(strokes(0.018, 0.8, 'M.1 1Q.14 .6 .09 .2M.11 .62L.24 .36M.18 .48L.2 .3M.11 .5L.02 .34M.1 .36L.17 .18')),
    haze('glow', 0.72, 0.045, 0.3),
    blobs('glow', [0.2, 0.72, 0.28, 0.14, 0.16], [0.75, 0.68, 0.3, 0.15, 0.14], [0.5, 0.84, 0.5, 0.16, 0.14]),
    haze('shape', 0.99, 0.08, 0.5),
  ],
  cave: [
    glow(0.42, 0.55),
    cut('shape', 0.6, 'M0 0H1V1H.86L.82 .7 .84 .5 .74 .3 .6 .24 .5 .28 .38 .2 .26 .32 .17 .5 .2 .72 .13 1H0z'),
    cut('shape', 0.9, 'M0 0H1V1H.92L.88 .74 .91 .46 .8 .22 .62 .14 .44 .17 .34 .12 .2 .24 .1 .48 .13 .76 .06 1H0z'),
    cut('shape', 0.8, 'M.36 .1h.06l-.03 .24zM.48 .1h.04l-.02 .16zM.6 .1h.05l-.025 .22z'),
    haze('shape', 0.97, 0.09, 0.5),
  ],
  ruin: [
    sides(cut('shape', 0.85, 'M0 1V.2H.05V.27H.1V.2H.15V.4L.2 .44V.6L.25 .66V1z')),
    cut('shape', 0.7, 'M.28 1V.5a.22 .3 0 0 1 .44 0V1H.66V.5a.16 .22 0 0 0 -.32 0V1z'),
    glow(0.3, 0.45),
    haze('shape', 0.95, 0.1, 0.5),
  ],
  battlefield: [
    strokes(
      0.005,
      0.8,
      ...times(15, (i) => `M${0.04 + 0.066 * i} .8l${(((7 * i) % 5) - 2) * 0.012} ${((13 * i) % 7) * 0.02 - 0.4}`),
    ),
    cut('#5a1814', 0.85, 'M.11 .24l.14 .05l-.02 .16l-.12 -.02zM.88 .3l-.12 .03l.02 .15l.1 0z'),
    strokes(0.01, 0.9, 'M.11 .2L.13 .9M.88 .26L.86 .9'),
    blobs('glow', [0.24, 0.66, 0.3, 0.15, 0.14], [0.72, 0.62, 0.34, 0.17, 0.12]),
    blobs('shape', [0.5, 0.98, 0.6, 0.18, 0.7]),
    haze('shape', 0.86, 0.14, 0.45),
  ],
  crypt: [
    cut('shape', 0.4, 'M0 0H1V1H.74V.5a.24 .2 0 0 0 -.48 0V1H0z'),
    cut('shape', 0.85, 'M0 0H1V1H.88V.46a.38 .32 0 0 0 -.76 0V1H0z'),
    sides(cut('shape', 0.9, 'M.1 .92V.76h.2V.92zM.08 .76V.72L.11 .69h.18L.32 .72V.76z')),
    sides(lanterns(1, 0.2, 0, () => 0.66, 0.03, 0.8)),
    haze('shape', 0.97, 0.08, 0.5),
  ],
  chapel: [
    cut('glow', 0.35, 'M.34 .8V.373Q.36 .16 .5 .06Q.64 .16 .66 .373V.8z'),
    strokes(0.008, 0.7, 'M.5 .06V.8M.34 .373H.66M.34 .58H.66'),
    sides(pillars([0.12, 0.1, 0.06, 0.9], [0.3, 0.05, 0.2, 0.7])),
    sides(cut('shape', 0.9, box(0, 0.8, 0.3, 0.05), box(0, 0.9, 0.34, 0.06), box(0.27, 0.74, 0.03, 0.2))),
    haze('glow', 0.86, 0.16, 0.08),
  ],
  cemetery: [
    cut('shape', 0.9, headstone(0.07, 0.86, 0.08, 0.2), cross(0.22, 0.82, 0.22), headstone(0.29, 0.8, 0.05, 0.12)),
    cut('shape', 0.9, headstone(0.66, 0.8, 0.05, 0.13), cross(0.9, 0.86, 0.26), headstone(0.75, 0.84, 0.08, 0.19)),
    sides(strokes(0.016, 0.9, 'M.03 1Q.06 .6 .02 .1M.04 .5L.15 .26M.1 .37L.2 .32M.03 .34L.1 .12')),
    haze('glow', 0.8, 0.1, 0.12),
    haze('shape', 0.96, 0.1, 0.5),
  ],
  altar: [
    cut('glow', 0.45, cross(0.5, 0.5, 0.4)),
    sides(pillars([0.07, 0.11, 0, 0.9])),
    haze('shape', 0.93, 0.09, 0.45),
    cut('#d9c294', 0.5, ...times(11, (i) => box(0.094 + 0.08 * i, 0.74 - (i % 3) * 0.025, 0.012, 0.1))),
    lanterns(11, 0.1, 0.08, (i) => 0.72 - (i % 3) * 0.025, 0.025, 0.7),
  ],
  hall: [
    sides(
      cut('shape', 0.45, column(0.33, 0.035)),
      cut('shape', 0.65, column(0.2, 0.06)),
      cut('shape', 0.9, column(0.03, 0.1)),
    ),
    cut('shape', 0.8, box(0, 0, 1, 0.1)),
    haze('shape', 0.96, 0.09, 0.5),
  ],
  theatre: [
    sides(
      cut('#4a1012', 0.95, 'M0 0H.34Q.32 .5 .14 .66Q.2 .8 .2 1H0z'),
      strokes(0.006, 0.6, 'M.07 0Q.08 .5 .06 .66V1M.15 0Q.15 .45 .1 .66V1M.24 0Q.22 .45 .13 .66V1'),
    ),
    ...canopy(10, 1, 0, 0.1),
    lanterns(8, 0.08, 0.12, () => 0.95, 0.035, 0.8),
    haze('glow', 0.97, 0.13, 0.32),
  ],
  library: [
    ...times(7, (i) => bookshelf(0.1 + 0.115 * i, i)).flat(),
    pillars([0.5, 0.16, 0.3, 0.45]),
    sides(
      strokes(
        0.01,
        0.9,
        `M.16 .95L.22 .05M.24 .95L.29 .05${times(8, (i) => `M${0.168 + i * 0.007} ${0.85 - i * 0.1}h.078`).join('')}`,
      ),
    ),
    haze('shape', 0.97, 0.09, 0.5),
  ],
  vapor: [
    cut('glow', 0.3, headstone(0.43, 0.5, 0.14, 0.34)),
    sides(
      cut('glow', 0.25, headstone(0.2, 0.5, 0.09, 0.28)),
      cut('shape', 0.9, 'M0 .9V.78H.26V.9H.24V.84H0zM.26 .9V.68h.02V.9z'),
      cut('#b9c4b0', 0.4, box(0, 0.75, 0.25, 0.04)),
      pillars([0.09, 0.09, 0.22, 0.85]),
    ),
    blobs('glow', [0.22, 0.62, 0.26, 0.16, 0.3], [0.78, 0.58, 0.3, 0.18, 0.28], [0.5, 0.88, 0.42, 0.14, 0.3]),
  ],
  apothecary: [
    sides(pillars([0.06, 0.1, 0.08, 0.85])),
    cut('shape', 0.8, ...times(3, (i) => box(0, 0.3 + 0.17 * i, 1, 0.014))),
    cut('glow', 0.45, ...times(42, (i) => flask(0.04 + 0.07 * (i % 14), 0.3 + 0.17 * Math.floor(i / 14)))),
    ...times(3, (i) => lanterns(7, 0.11, 0.14, () => 0.272 + 0.17 * i, 0.03, 0.3)),
    haze('glow', 0.82, 0.14, 0.1),
    haze('shape', 0.98, 0.08, 0.5),
  ],
  plague: [
    cut('shape', 0.7, ...times(9, (i) => cross(0.1 + 0.1 * i, 0.72, 0.13 + ((5 * i) % 3) * 0.03))),
    // A beaked mask under a wide hat.
    sides(cut('shape', 0.95, 'M.06 1L.12 .52L.1 .42H.07V.4H.11V.33H.2V.4H.24V.42H.21L.33 .52L.2 .5L.26 1z')),
    blobs('glow', [0.3, 0.8, 0.35, 0.14, 0.2], [0.7, 0.76, 0.3, 0.12, 0.18]),
    haze('shape', 0.93, 0.12, 0.5),
  ],
  city: [
    cut('shape', 0.45, 'M.45 1V.28L.5 .12L.55 .28V1z'),
    lanterns(1, 0.5, 0, () => 0.33, 0.03, 0.9),
    sides(cut('shape', 0.9, house(0, 0.18, 0.4), house(0.17, 0.14, 0.46), house(0.3, 0.1, 0.56))),
    sides(
      cut('glow', 0.6, ...times(12, (i) => box(0.03 + (i % 4) * 0.07, 0.5 + Math.floor(i / 4) * 0.11, 0.022, 0.045))),
    ),
    haze('glow', 0.7, 0.05, 0.16),
    haze('shape', 0.97, 0.08, 0.6),
  ],
  alley: [
    sides(cut('shape', 0.5, 'M0 0H.36V.6L.28 1H0z'), cut('shape', 0.85, 'M0 0H.26V.7L.14 1H0z')),
    strokes(0.005, 0.8, 'M.26 .2Q.5 .28 .74 .17'),
    cut('shape', 0.8, 'M.34 .22l.07 .01v.12h-.07zM.45 .235h.09l-.01 .15h-.07zM.59 .22l.06 -.01v.12h-.06z'),
    cut('glow', 0.6, box(0.08, 0.3, 0.05, 0.09), box(0.86, 0.44, 0.05, 0.09)),
    blobs('glow', [0.27, 0.4, 0.06, 0.06, 0.7]),
    haze('shape', 0.98, 0.08, 0.55),
  ],
  market: [
    sides(
      cut('shape', 0.85, box(0, 0.7, 0.28, 0.3), box(0.27, 0.46, 0.014, 0.5)),
      ...canopy(6, 0.3, 0.4, 0.09),
      blobs('#a8482c', ...times(6, (i) => [0.03 + 0.043 * i, 0.69, 0.028, 0.03, 0.8] as const)),
    ),
    strokes(0.004, 0.8, 'M0 .2Q.5 .34 1 .2'),
    lanterns(8, 0.08, 0.12, (i) => 0.285 - 0.0056 * (i - 3.5) ** 2, 0.03, 0.8),
    haze('shape', 0.95, 0.1, 0.5),
  ],
  lotervar: [
    cut('shape', 0.82, box(0, 0.62, 1, 0.38), ...merlons(7, 0, 1 / 7, 0.575, 1 / 14, 0.05)),
    cut('shape', 0.82, box(0, 0.36, 0.14, 1), ...merlons(3, 0, 0.05, 0.33, 0.03, 0.04)),
    cut('shape', 0.82, box(0.86, 0.36, 0.14, 1), ...merlons(3, 0.86, 0.05, 0.33, 0.03, 0.04)),
    lanterns(2, 0.24, 0.52, () => 0.55, 0.07, 0.55),
    blobs('#fff1c8', [0.24, 0.55, 0.012, 0.016, 0.85], [0.76, 0.55, 0.012, 0.016, 0.85]),
    drapes('#3a0f0c', [0.15, 0.05, 0.5, 0.55], [0.85, 0.05, 0.5, 0.55]),
    haze('glow', 0.66, 0.06, 0.12),
    haze('shape', 0.97, 0.09, 0.55),
  ],
  tisztas: [
    pillars([0.04, 0.09, 0, 0.95], [0.15, 0.05, 0.08, 0.85], [0.25, 0.03, 0.2, 0.6]),
    pillars([0.96, 0.09, 0, 0.95], [0.85, 0.05, 0.06, 0.85], [0.75, 0.03, 0.22, 0.6]),
    blobs('shape', [0.1, 0.12, 0.32, 0.2, 0.75], [0.9, 0.1, 0.32, 0.2, 0.75]),
    blobs('#3a2c14', [0.13, 0.8, 0.09, 0.056, 0.8], [0.24, 0.84, 0.07, 0.043, 0.8], [0.82, 0.81, 0.1, 0.062, 0.8]),
    blobs('glow', [0.13, 0.77, 0.054, 0.018, 0.1], [0.24, 0.81, 0.042, 0.014, 0.1], [0.82, 0.78, 0.06, 0.02, 0.1]),
    haze('glow', 0.68, 0.1, 0.14),
    haze('shape', 0.98, 0.08, 0.5),
  ],
  lovolde: [
    ...canopy(12, 1, 0, 0.17),
    lanterns(9, 0.06, 0.11, (i) => 0.27 + 0.03 * Math.sin(1.3 * i), 0.03, 0.55),
    cut('shape', 0.85, box(0, 0.5, 0.17, 0.5), box(0.83, 0.48, 0.17, 0.52)),
    haze('glow', 0.72, 0.08, 0.1),
    haze('shape', 0.97, 0.09, 0.5),
  ],
  topart: [
    blobs('#dfe8ff', [0.78, 0.14, 0.08, 0.08, 0.22]),
    blobs('#f4f7ff', [0.78, 0.14, 0.018, 0.018, 0.85]),
    haze('glow', 0.66, 0.025, 0.32),
    blobs('#dfe8ff', ...times(7, (i) => [0.7 + (i % 2) * 0.04, 0.68 + 0.03 * i, 0.05, 0.006, 0.18] as const)),
    pillars(
      ...times(11, (i) => [0.02 + 0.022 * i, 0.005, 0.42 + ((13 * i) % 5) * 0.05, 0.6] as const),
      ...times(11, (i) => [0.98 - 0.022 * i, 0.005, 0.42 + ((13 * i + 3) % 5) * 0.05, 0.6] as const),
    ),
    haze('shape', 0.98, 0.1, 0.55),
  ],
  kocsmafal: [
    cut('#2a1a0e', 0.6, ...times(9, (i) => box(i / 9, 0, 0.105, 0.6))),
    cut('shape', 0.9, box(0, 0.03, 1, 0.035), box(0.095, 0, 0.05, 0.6), box(0.855, 0, 0.05, 0.6)),
    ...bottleShelf(0.16),
    ...bottleShelf(0.3),
    blobs('glow', [0.5, 0.08, 0.05, 0.05, 0.55]),
    blobs('#fff0c8', [0.5, 0.08, 0.012, 0.014, 0.9]),
    blobs('#ff7a2a', [0.97, 0.42, 0.3, 0.22, 0.32]),
    haze('shape', 0.62, 0.08, 0.5),
  ],
  // From here on, the far ends of streets, over a horizon at half the height.
  utca: [
    blobs('#dfe6ff', [0.63, 0.1, 0.05, 0.05, 0.22]),
    blobs('#f4f6ff', [0.63, 0.1, 0.012, 0.012, 0.8]),
    cut('shape', 0.85, 'M.36 .5V.45h.05V.43h.05v.025h.03V.5zM.52 .5V.44h.05v.02h.04v-.025h.05V.5z'),
    cut('shape', 0.85, 'M.48 .5V.42h-.002L.49 .35l.012 .07V.5z'),
    windows([0.39, 0.47], [0.43, 0.45], [0.535, 0.465], [0.59, 0.48], [0.625, 0.455]),
    haze('glow', 0.5, 0.03, 0.16),
  ],
  sikator: [
    blobs('glow', [0.5, 0.47, 0.035, 0.07, 0.6]),
    blobs('#ffffff', [0.5, 0.475, 0.012, 0.035, 0.5]),
    strokes(0.003, 0.7, 'M.3 .12Q.5 .15 .7 .12M.3 .19Q.5 .21 .7 .19'),
    haze('glow', 0.5, 0.025, 0.12),
  ],
  ter: [
    cut('shape', 0.9, box(0.2, 0.46, 0.6, 0.04), box(0.43, 0.4, 0.14, 0.1)),
    cut('shape', 0.9, 'M.425 .5V.33l.01 -.06l.01 .06V.5zM.555 .5V.33l.01 -.06l.01 .06V.5z'),
    blobs('glow', [0.5, 0.45, 0.012, 0.022, 0.7]),
    windows(...[0.22, 0.27, 0.32, 0.37, 0.62, 0.67, 0.72, 0.77].map((x) => [x, 0.478] as const)),
    haze('glow', 0.5, 0.03, 0.2),
  ],
  piac: [
    cut('shape', 0.85, 'M.4 .5l.03 -.05l.03 .05zM.47 .5l.025 -.05l.025 .05zM.53 .5l.035 -.05l.035 .05z'),
    ...[0.2, 0.25].map((y) => windows(...times(9, (i) => [0.36 + 0.035 * i, y + 0.0013 * i * (8 - i)] as const))),
    haze('glow', 0.5, 0.03, 0.18),
  ],
  rakpart: [
    cut('#101a2c', 0.95, box(0.5, 0.5, 0.5, 0.5)),
    blobs('#ffd38a', ...times(9, (i) => [0.56 + 0.05 * i, 0.488, 0.005, 0.005, 0.85] as const)),
    blobs('#ffd38a', ...times(9, (i) => [0.56 + 0.05 * i, 0.55 + (i % 3) * 0.03, 0.004, 0.03, 0.22] as const)),
    // A bridge across the whole picture, since it is seen from both ends of the street, and the tower on it.
    cut('shape', 0.92, `M0 .5V.435Q.5 .395 1 .435V.5h-.03${'a.05 .05 0 0 0 -.1 0h-.02'.repeat(8)}z`),
    cut('shape', 0.92, 'M.473 .42V.375h-.006L.49 .325l.023 .05h-.006V.42z'),
    windows([0.49, 0.392]),
    haze('glow', 0.5, 0.03, 0.14),
  ],
} satisfies Record<string, readonly Layer[]>;
