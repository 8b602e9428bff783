import { MathUtils } from 'three';
import type { Hit } from './aratas';

const { lerp, smoothstep } = MathUtils;

/** Seconds from the swing to where the blade goes through the wheat. */
export const CUT = 0.08;
/** Radians at rest, at the end of a swing, and where the scythe gets stuck; clockwise. */
export const REST = 0.06;
const SWUNG = -0.95;
const STUCK = 0.35 * SWUNG;

/** The scythe's angle at this second of its swing, or undefined once the scythe rests again. */
export function scytheAngle(t: number, hit: Hit): number | undefined {
  const stuck = hit === 'megakad';
  const [end, there, back] = stuck ? [STUCK, 0.096, 0.25] : [SWUNG, 0.16, 0.3];
  if (t < there) return lerp(REST, end, smoothstep(t / there, 0, 1));
  const since = t - there;
  if (since >= back) return undefined;
  return lerp(end, REST, smoothstep(since / back, 0, 1)) + (stuck ? 0.03 * Math.sin(40 * since) : 0);
}
