import type { Range } from '../../foundation/config/types';
import { randomIn } from '../../foundation/rng';

/** An ellipse on the box of a stage, in its pixels. */
export interface ScreenEllipse {
  x: number;
  y: number;
  rx: number;
  ry: number;
}

/** How a crosshair circles its mark. Speeds are radians in a second, distances shares of half the mark's height. */
export interface Swing {
  speed: number;
  /** How fast the distance from the middle grows and shrinks. */
  pulse: number;
  /** The ranges from which the turning points of the distance are drawn, near the middle and far out. */
  inner: Range;
  outer: Range;
  /** How far it swings sideways, as a multiple of how far it swings up and down. */
  wide: number;
}

export interface Orbit {
  angle: number;
  /** Where the distance from the middle is in its swing between `near` and `far`, in radians. */
  phase: number;
  near: number;
  far: number;
}

/** Where the crosshair lies. */
export interface Aim {
  /** On the box, in pixels. */
  x: number;
  y: number;
  /** On the mark, to the right and upwards: 0 in its middle, 1 on its outline. */
  nx: number;
  ny: number;
}

export const startOrbit = ({ inner, outer }: Swing, begin: 'near' | 'far', random: () => number): Orbit => ({
  angle: 2 * Math.PI * random(),
  phase: begin === 'near' ? -Math.PI / 2 : Math.PI / 2,
  near: randomIn(inner, random),
  far: randomIn(outer, random),
});

/** Lets `dt` seconds pass. Each turning point changes only the distance of the next, or the crosshair would jump. */
export function stepOrbit(orbit: Orbit, { speed, pulse, inner, outer }: Swing, dt: number, random: () => number): void {
  const before = Math.cos(orbit.phase);
  orbit.angle += speed * dt;
  orbit.phase += pulse * dt;
  const after = Math.cos(orbit.phase);
  if (before > 0 && after <= 0) orbit.near = randomIn(inner, random);
  if (before < 0 && after >= 0) orbit.far = randomIn(outer, random);
}

/** Finds the crosshair's place over its mark. */
export function takeAim(aim: Aim, { angle, phase, near, far }: Orbit, mark: ScreenEllipse, wide: number): void {
  const distance = near + (far - near) * (0.5 + 0.5 * Math.sin(phase));
  aim.nx = (Math.sin(angle) * distance * wide * mark.ry) / mark.rx;
  aim.ny = Math.cos(angle) * distance;
  aim.x = mark.x + aim.nx * mark.rx;
  aim.y = mark.y - aim.ny * mark.ry;
}

/** The crosshair's distance from the middle of the mark: 1 is the mark's outline. */
export const offCentre = ({ nx, ny }: Pick<Aim, 'nx' | 'ny'>): number => Math.hypot(nx, ny);
