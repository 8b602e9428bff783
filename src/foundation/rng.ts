import type { Range } from './config/types';

/** FNV-1a over whole UTF-16 code units: the same 32-bit seed for a text on every device. */
export function hash(text: string): number {
  let h = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) h = Math.imul(h ^ text.charCodeAt(i), 0x01000193);
  return h >>> 0;
}

/** A repeatable sequence of fractions in [0, 1) (mulberry32). */
export function rng(seed?: number): () => number {
  let a = Number(seed) >>> 0;
  return () => {
    a = (a + 0x6d2b79f5) >>> 0;
    let t = Math.imul(a ^ (a >>> 15), a | 1);
    t = (t + Math.imul(t ^ (t >>> 7), t | 61)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** A repeatable sequence of fractions for the grain of painted things. Any other sequence would change their look. */
export function magos(seed: number): () => number {
  let state = seed >>> 0 || 1;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

/** A random number within a range. */
export const randomIn = ([low, high]: Range, random: () => number): number => low + random() * (high - low);

/** A random number from `low` to `high`, from the browser's own generator. */
export const randomBetween = (low: number, high: number): number => low + Math.random() * (high - low);

/** A whole number from `low` to `high`, both included. */
export const roll = ([low, high]: Range, random: () => number): number => low + Math.floor(random() * (high - low + 1));

/** Shuffles the list in place, every order being equally likely, and returns it. */
export function shuffle<T>(list: T[], random: () => number): T[] {
  for (let i = list.length - 1; i > 0; i--) {
    const other = Math.floor(random() * (i + 1));
    [list[i], list[other]] = [list[other] as T, list[i] as T];
  }
  return list;
}

/** The number of whole periods of `hours` since 1970 in UTC. What is picked at random for one period ends with it. */
export function period(hours = 24, now = Date.now()): number {
  return Math.floor(now / ((hours || 24) * 3_600_000));
}
