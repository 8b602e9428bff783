import { randomBetween } from '../../foundation/rng';

/** The colours of a spark by the mood of its window, over a dark sheet and over a light one, where glow is lost. */
export const SZINEK = {
  alap: { dark: ['#ffd696', '#ff8a28'], light: ['#f08c14', '#be500a'] },
  zold: { dark: ['#ceffb4', '#48dc60'], light: ['#28af41', '#10732d'] },
  piros: { dark: ['#ffbe96', '#e83a1e'], light: ['#de3719', '#961c0c'] },
  kek: { dark: ['#c6e8ff', '#4096ff'], light: ['#2873e1', '#1246a0'] },
} as const;

export type Role = keyof typeof SZINEK;

export interface SparkSettings {
  /** Pixels. */
  minR: number;
  maxR: number;
  /** Pixels per second. */
  minSpeed: number;
  maxSpeed: number;
  /** Seconds. */
  minLife: number;
  maxLife: number;
}

export interface PopupSpark {
  x: number;
  y: number;
  r: number;
  /** How fast it rises, in pixels per second. */
  fel: number;
  /** How strongly the wind moves it: 1 is the wind's own speed. */
  kitettseg: number;
  /** Its flicker: the speed in radians per second, and the phase at the start. */
  villog: number;
  fazis: number;
  /** Its age and its whole life, in seconds. */
  eletkor: number;
  elet: number;
}

const BELYEG = 48;
const stamps = new Map<string, HTMLCanvasElement>();

/** The picture of a spark, painted once for each colour: a gradient for every spark would be too slow. */
export function belyeg(role: Role, light: boolean): HTMLCanvasElement {
  const key = `${role}/${light ? 'v' : 's'}`;
  const known = stamps.get(key);
  if (known) return known;
  const stamp = document.createElement('canvas');
  stamp.width = stamp.height = BELYEG;
  stamps.set(key, stamp);
  // Drawn in main memory, so that it outlasts a lost graphics context.
  const pen = stamp.getContext('2d', { willReadFrequently: true });
  if (!pen) return stamp;
  const [core, halo] = SZINEK[role][light ? 'light' : 'dark'];
  const middle = BELYEG / 2;
  const glow = pen.createRadialGradient(middle, middle, 0, middle, middle, middle);
  // Without a pale centre, a spark over parchment looks like a spot of ink.
  glow.addColorStop(0, SZINEK[role].dark[0]);
  glow.addColorStop(0.22, core);
  glow.addColorStop(0.34, `${halo}d9`);
  glow.addColorStop(0.62, `${halo}38`);
  glow.addColorStop(1, `${halo}00`);
  pen.fillStyle = glow;
  pen.fillRect(0, 0, BELYEG, BELYEG);
  return stamp;
}

/** A new spark, anywhere on the sheet: from the bottom, it wouldn't live long enough to reach the top. */
export function szuletik(w: number, h: number, cfg: SparkSettings): PopupSpark {
  const r = randomBetween(cfg.minR, cfg.maxR);
  const heavy = (r - cfg.minR) / (cfg.maxR - cfg.minR || 1);
  return {
    x: randomBetween(-0.05 * w, 1.05 * w),
    y: randomBetween(-0.05 * h, 1.1 * h),
    r,
    fel: randomBetween(cfg.minSpeed, cfg.maxSpeed) * (1.25 - 0.5 * heavy),
    kitettseg: randomBetween(0.4, 1.6),
    villog: randomBetween(2.2, 5.5),
    fazis: randomBetween(0, 2 * Math.PI),
    eletkor: 0,
    elet: randomBetween(cfg.minLife, cfg.maxLife),
  };
}

/** How brightly a spark glows now, from 0 to 1. */
export function brightness({ eletkor, elet, fazis, villog }: PopupSpark, clock: number): number {
  const age = eletkor / elet;
  const envelope = Math.min(1, age / 0.12, (1 - age) / 0.3);
  return Math.max(0, envelope * (0.72 + 0.28 * Math.sin(fazis + clock * villog)));
}

/** Whether a computed colour is a light one. */
export function vilagosE(colour: string): boolean {
  const [r = 0, g = 0, b = 0] = (/^rgba?\((.+)\)/.exec(colour)?.[1] ?? '').split(',').map(Number);
  return (0.2126 * r + 0.7152 * g + 0.0722 * b) / 255 > 0.5;
}
