import { randomBetween } from '../../foundation/rng';
import type { Layer } from './synth';

/** A recipe whose layers differ from play to play is a function. */
type Recipe = readonly Layer[] | ((variant: number) => readonly Layer[]);

const times = (count: number, layer: (i: number) => Layer | Layer[]) =>
  Array.from({ length: count }, (_, i) => layer(i)).flat();

/** The four forms of the sparks: star, streak, shards and ring. */
const SPARKS: readonly Recipe[] = [
  [
    { tone: 'triangle', hz: [2100, 1400], seconds: 0.16, level: 0.5 },
    { tone: 'sine', hz: 3300, seconds: 0.1, level: 0.25 },
  ],
  [{ noise: 'bandpass', hz: [900, 4200], seconds: 0.16, level: 0.5 }],
  () =>
    times(4, (i) => ({
      tone: 'square',
      hz: randomBetween(1600, 3400),
      seconds: 0.05,
      level: 0.22,
      rise: 0.005,
      at: 0.035 * i,
    })),
  [
    { tone: 'sine', hz: [220, 90], seconds: 0.22, level: 0.55 },
    { tone: 'triangle', hz: 660, seconds: 0.12, level: 0.18 },
  ],
];

const SPLASHES: readonly Recipe[] = [
  [
    { noise: 'bandpass', hz: [1900, 380], seconds: 0.28, level: 0.36 },
    { tone: 'sine', hz: [520, 260], seconds: 0.12, level: 0.12 },
  ],
  [
    { noise: 'bandpass', hz: [1400, 380], seconds: 0.4, level: 0.55 },
    { tone: 'sine', hz: [320, 140], seconds: 0.12, level: 0.22 },
  ],
];

const inTurn = (forms: readonly Recipe[]) => (variant: number) => layersOf(forms[variant % forms.length] ?? [], 0);

/** What every effect is made of when it has no recording, or none yet. */
export const SYNTH = {
  spark: inTurn(SPARKS),
  countdown: [{ tone: 'triangle', hz: [720, 640], seconds: 0.1, level: 0.35 }],
  go: [
    { tone: 'triangle', hz: 520, seconds: 0.16, level: 0.4 },
    { tone: 'sine', hz: 780, seconds: 0.22, level: 0.3 },
  ],
  ko: [
    { tone: 'sine', hz: [140, 55], seconds: 0.38, level: 0.7 },
    { tone: 'triangle', hz: [420, 260], seconds: 0.14, level: 0.22 },
    { noise: 'lowpass', hz: 1800, seconds: 0.12, level: 0.35 },
  ],
  crit: [
    { tone: 'square', hz: [190, 70], seconds: 0.13, level: 0.2 },
    { noise: 'bandpass', hz: 2600, q: 1.2, seconds: 0.14, level: 0.45 },
    { tone: 'triangle', hz: 1760, seconds: 0.34, level: 0.2, at: 0.045 },
    { tone: 'sine', hz: 2637, seconds: 0.26, level: 0.1, at: 0.045 },
  ],
  porlad: () => [
    { noise: 'lowpass', hz: [3200, 420], seconds: 1.3, level: 0.24, rise: 0.16 },
    ...times(9, () => ({
      tone: 'square',
      hz: randomBetween(900, 3500),
      seconds: 0.035,
      level: 0.12,
      rise: 0.004,
      at: randomBetween(0.05, 1),
    })),
  ],
  miss: [
    { tone: 'triangle', hz: [300, 150], seconds: 0.09, level: 0.22, at: 0.14 },
    { noise: 'lowpass', hz: 700, seconds: 0.08, level: 0.28, at: 0.14 },
  ],

  // Won, lost, found
  win: [
    { tone: 'triangle', hz: 523, seconds: 0.3, level: 0.34 },
    { tone: 'triangle', hz: 659, seconds: 0.3, level: 0.34, at: 0.11 },
    { tone: 'triangle', hz: 880, seconds: 0.3, level: 0.34, at: 0.22 },
  ],
  lose: [
    { tone: 'sine', hz: [330, 247.5], seconds: 0.42, level: 0.34 },
    { tone: 'sine', hz: [247, 185.25], seconds: 0.42, level: 0.34, at: 0.15 },
  ],
  find: [
    { tone: 'triangle', hz: 988, seconds: 0.22, level: 0.26 },
    { tone: 'triangle', hz: 1319, seconds: 0.22, level: 0.26, at: 0.085 },
  ],
  pickup: [
    { tone: 'triangle', hz: 1320, seconds: 0.18, level: 0.22 },
    { tone: 'sine', hz: 1980, seconds: 0.26, level: 0.12 },
  ],
  rang: [
    { tone: 'triangle', hz: 523.25, seconds: 0.26, level: 0.26 },
    { tone: 'triangle', hz: 659.25, seconds: 0.26, level: 0.26, at: 0.13 },
    { tone: 'triangle', hz: 783.99, seconds: 0.26, level: 0.26, at: 0.26 },
    { tone: 'triangle', hz: 523.25, seconds: 1.3, level: 0.13, at: 0.42 },
    { tone: 'triangle', hz: 659.25, seconds: 1.3, level: 0.13, at: 0.42 },
    { tone: 'triangle', hz: 783.99, seconds: 1.3, level: 0.13, at: 0.42 },
    { tone: 'triangle', hz: 1046.5, seconds: 1.3, level: 0.13, at: 0.42 },
    { tone: 'sine', hz: 261.63, seconds: 1.3, level: 0.18, at: 0.42 },
  ],

  // Dice and cards
  kocka: () =>
    times(6, (i) => {
      const at = 0.07 * i + randomBetween(0, 0.04);
      const level = 0.22 * (1 - 0.12 * i);
      const knock: Layer = { noise: 'bandpass', hz: randomBetween(1800, 3400), q: 2.2, seconds: 0.03, level, at };
      const table: Layer = { tone: 'triangle', hz: [randomBetween(320, 440), 200], seconds: 0.04, level: 0.12, at };
      return i % 2 === 0 ? [knock, table] : knock;
    }),
  lap: [
    { noise: 'highpass', hz: 2400, seconds: 0.08, level: 0.2, rise: 0.02 },
    { tone: 'triangle', hz: [240, 160], seconds: 0.035, level: 0.08, at: 0.07 },
  ],
  keveres: () =>
    times(22, (i) => ({
      noise: 'bandpass',
      hz: randomBetween(3000, 5200),
      q: 1.4,
      seconds: 0.02,
      level: 0.12,
      at: 0.045 * i + randomBetween(0, 0.015),
    })),

  // Maze
  lepes: [
    { noise: 'lowpass', hz: 420, seconds: 0.09, level: 0.32, rise: 0.01 },
    { tone: 'sine', hz: [110, 70], seconds: 0.08, level: 0.12 },
  ],
  koppan: [
    { tone: 'sine', hz: [150, 80], seconds: 0.16, level: 0.3 },
    { tone: 'triangle', hz: [520, 340], seconds: 0.08, level: 0.18 },
  ],
  kulcs: [
    { tone: 'triangle', hz: 1760, seconds: 0.12, level: 0.16 },
    { tone: 'triangle', hz: 2350, seconds: 0.14, level: 0.12, at: 0.07 },
    { tone: 'sine', hz: 1980, seconds: 0.2, level: 0.1, at: 0.14 },
  ],
  ajto: [
    { tone: 'sawtooth', hz: [380, 210], seconds: 0.55, level: 0.05 },
    { tone: 'sine', hz: [90, 60], seconds: 0.7, level: 0.22 },
    { noise: 'lowpass', hz: 300, seconds: 0.6, level: 0.12 },
  ],
  serceg: () =>
    times(5, (i) => ({
      tone: 'square',
      hz: randomBetween(900, 3100),
      seconds: 0.03,
      level: 0.18,
      rise: 0.004,
      at: i * randomBetween(0.04, 0.1),
    })),

  // Fishing
  csobban: inTurn(SPLASHES),
  csipked: [{ tone: 'sine', hz: [880, 620], seconds: 0.08, level: 0.26 }],
  szakad: [
    { tone: 'square', hz: [2400, 900], seconds: 0.05, level: 0.12 },
    { noise: 'highpass', hz: 2500, seconds: 0.12, level: 0.3 },
  ],

  // Wood-cutting
  vag: [
    { tone: 'sine', hz: [160, 70], seconds: 0.16, level: 0.55 },
    { noise: 'bandpass', hz: [1800, 700], seconds: 0.1, level: 1.8 },
  ],
  pattan: [
    { tone: 'triangle', hz: [1250, 1100], seconds: 0.22, level: 0.28 },
    { tone: 'sine', hz: 2900, seconds: 0.12, level: 0.12 },
  ],
  reccsen: () =>
    times(6, (i) => ({
      noise: 'bandpass',
      hz: randomBetween(900, 2300),
      seconds: 0.07,
      level: 0.85,
      at: i * randomBetween(0.06, 0.11),
    })),
  kidol: [
    { tone: 'sine', hz: [70, 38], seconds: 0.8, level: 0.7 },
    { noise: 'lowpass', hz: [800, 120], seconds: 0.7, level: 0.6 },
  ],

  // Harvest and hand-car
  suhint: [{ noise: 'bandpass', hz: [500, 2400], seconds: 0.2, level: 1.1 }],
  arat: [
    { noise: 'highpass', hz: 3000, seconds: 0.18, level: 0.26 },
    { tone: 'triangle', hz: [1800, 900], seconds: 0.04, level: 0.08 },
  ],
  megakad: [
    { tone: 'sine', hz: [180, 90], seconds: 0.14, level: 0.4 },
    { tone: 'triangle', hz: [900, 760], seconds: 0.18, level: 0.12 },
  ],
  pumpal: [
    { tone: 'sine', hz: [140, 80], seconds: 0.12, level: 0.38 },
    { noise: 'bandpass', hz: [700, 1300], seconds: 0.12, level: 1 },
  ],
  zakatol: [
    { noise: 'bandpass', hz: 1800, seconds: 0.04, level: 1.1 },
    { noise: 'bandpass', hz: 1500, seconds: 0.04, level: 0.9, at: 0.11 },
  ],
  valto: [
    { tone: 'square', hz: [620, 420], seconds: 0.08, level: 0.16 },
    { tone: 'triangle', hz: [1900, 1500], seconds: 0.14, level: 0.12 },
    { noise: 'highpass', hz: 2500, seconds: 0.06, level: 0.2 },
  ],
  elkap: [
    { tone: 'sine', hz: [90, 45], seconds: 0.45, level: 0.6 },
    { noise: 'lowpass', hz: [900, 200], seconds: 0.3, level: 0.4 },
    { tone: 'triangle', hz: [1100, 900], seconds: 0.18, level: 0.1 },
  ],
} as const satisfies Record<string, Recipe>;

export type Effect = keyof typeof SYNTH;

/** Seconds for which the music makes room for an effect that has no recording. */
// prettier-ignore
export const SYNTH_LEN: Partial<Record<Effect, number>> = {
  go: 0.25, ko: 0.4, win: 0.55, find: 0.32, lose: 0.75, crit: 0.36, porlad: 1.3, rang: 1.75, miss: 0.25, kocka: 0.5,
  lap: 0.12, keveres: 1, lepes: 0.1, koppan: 0.16, kulcs: 0.35, ajto: 0.7, serceg: 0.3, csobban: 0.4, csipked: 0.08,
  szakad: 0.12, vag: 0.16, pattan: 0.22, reccsen: 0.5, kidol: 0.8, suhint: 0.2, arat: 0.18, megakad: 0.18,
  pumpal: 0.12, zakatol: 0.16, valto: 0.16, elkap: 0.45,
};

/** The layers for one play of an effect. */
export function layersOf(recipe: Recipe, variant: number): readonly Layer[] {
  return typeof recipe === 'function' ? recipe(variant) : recipe;
}
