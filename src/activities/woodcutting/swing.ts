import { MathUtils } from 'three';
import type { Hit } from './favagas';

const { lerp, smoothstep } = MathUtils;

/** From the tap to the blow. */
export const IMPACT_MS = 90;
const IMPACT = IMPACT_MS / 1000;
/** Seconds that the axe stays in the wood, that it then takes to come back, and that it takes after bouncing off. */
const STUCK = 0.06;
const BACK = 0.3;
const BOUNCED = 0.22;
/** Radians by which the resting axe is raised. */
export const RAISED = 0.62;

/** How far the axe is raised at this second of its swing, in radians, or undefined once it rests again. */
export function raised(t: number, hit: Hit): number | undefined {
  if (t < IMPACT) return RAISED * (1 - smoothstep(t / IMPACT, 0, 1));
  if (hit !== 'melle') {
    const back = (t - IMPACT - STUCK) / BACK;
    return back < 1 ? RAISED * smoothstep(back, 0, 1) : undefined;
  }
  const back = (t - IMPACT) / BOUNCED;
  if (back >= 1) return undefined;
  return lerp(RAISED, 0, Math.cos(1.5 * Math.PI * back) * (1 - back)) + 0.25 * Math.sin(Math.PI * back);
}
