import { MathUtils } from 'three';
import { CONFIG } from '../../foundation/config/config';
import type { Landscape } from '../../foundation/config/config.activities';
import { randomIn, hash, rng } from '../../foundation/rng';
import type { TrackSwitch } from './hajtany';

const { smoothstep } = MathUtils;

/** Metres of line that are laid out: more than any chase needs. */
const PALYA = 1400;
/** Metres over which a curve begins and ends. */
const EASE = 18;
/** Metres between a siding and the line, and the share of the siding's length that each of its two curves takes. */
const KITERO = 3.4;
const BRANCH = 0.32;

export type Prop = keyof typeof CONFIG.handcar.art.kellek;

/** The plants and rocks beside the line. One that is listed twice is twice as common. */
const TAJ_KELLEK: Record<Landscape, readonly Prop[]> = {
  volgy: ['fenyofa', 'fenyofa', 'bokor', 'lombosfa'],
  hegy: ['fenyofa', 'szikla', 'szikla', 'fenyofa', 'bokor'],
  to: ['lombosfa', 'bokor', 'bokor', 'lombosfa', 'fenyofa'],
  mezo: ['lombosfa', 'bokor', 'bokor', 'lombosfa'],
};

/** The curvature of the line at each point: 1 / radius in metres, negative to the left. */
export function gorbulet(seed: number): (s: number) => number {
  const random = rng(hash(`hajtany|palya|${seed}`));
  const curves: { s0: number; s1: number; c: number }[] = [];
  for (let s0 = randomIn([30, 60], random); s0 < PALYA;) {
    const s1 = s0 + randomIn([50, 120], random);
    const side = random() < 0.5 ? -1 : 1;
    curves.push({ s0, s1, c: side * randomIn([0.0016, 0.0042], random) });
    s0 = s1 + randomIn([35, 95], random);
  }
  return (s) => {
    const here = curves.find(({ s1 }) => s <= s1);
    return here ? here.c * smoothstep(Math.min(s - here.s0, here.s1 - s), 0, EASE) : 0;
  };
}

/** Metres from the line to the siding of this switch. */
export function kiteroEltol({ d, oldal }: TrackSwitch, s: number): number {
  const along = (s - d) / CONFIG.handcar.switches.length;
  return oldal * KITERO * smoothstep(Math.min(along, 1 - along), 0, BRANCH);
}

/** Something that stands `s` metres along the line and `lat` metres beside it, negative to the left. */
export interface PlacedProp {
  s: number;
  lat: number;
  k: Prop;
  tukor: boolean;
}

export function kellekek(seed: number, taj: Landscape, switches: readonly TrackSwitch[]): PlacedProp[] {
  const random = rng(hash(`hajtany|kellek|${seed}`));
  const mix = TAJ_KELLEK[taj];
  const all: PlacedProp[] = [];
  for (let s = 6; s < PALYA; s += randomIn([5, 16], random)) {
    const side = random() < 0.5 ? -1 : 1;
    let away = randomIn([4.2, 15.2], random);
    const siding = sidingNear(switches, s, 10);
    // Leaves room for the siding.
    if (siding?.oldal === side && away < KITERO + 4.5) away = randomIn([7.9, 15.9], random);
    const k = mix[Math.floor(random() * mix.length)] ?? 'bokor';
    all.push({ s, lat: side * away, k, tukor: random() < 0.5 });
  }
  return all;
}

/** The switch whose siding is at most `margin` metres from this point of the line. */
export const sidingNear = (switches: readonly TrackSwitch[], s: number, margin = 0): TrackSwitch | undefined =>
  switches.find(({ d }) => s > d - margin && s < d + CONFIG.handcar.switches.length + margin);
