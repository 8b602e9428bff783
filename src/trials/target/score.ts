/** Radii on the board: 1 is the double ring's outer edge. `bull` bounds the bullseye, `outer` the bull around it. */
export interface Rings {
  bull: number;
  outer: number;
  tripleIn: number;
  tripleOut: number;
  doubleIn: number;
}

export const RINGS: Rings = { bull: 0.07, outer: 0.16, tripleIn: 0.54, tripleOut: 0.64, doubleIn: 0.9 };

/** Clockwise, from the field on top. */
export const ORDER = [20, 1, 18, 4, 13, 6, 10, 15, 2, 17, 3, 19, 7, 16, 8, 11, 14, 9, 12, 5] as const;

/** The radii to which the numbers reach, and to which the straw still holds an arrow. */
export const NUM_OUT = 1.3;
export const RIM = 1.38;

const FIELD = 360 / ORDER.length;

export interface TargetHit {
  value: number;
  kind: 'bullseye' | 'bull' | 'single' | 'triple' | 'double' | 'rim' | 'miss';
  /** The field's number. */
  sector: number | null;
}

/** The value of a shot at `nx` to the right and `ny` upwards. A ring's edge belongs to the field inside it. */
export function score(nx: number, ny: number, rings: Rings = RINGS): TargetHit {
  const r = Math.hypot(nx, ny);
  if (r <= rings.bull) return { value: 50, kind: 'bullseye', sector: null };
  if (r <= rings.outer) return { value: 25, kind: 'bull', sector: null };
  if (!(r <= 1)) return { value: 0, kind: r <= RIM ? 'rim' : 'miss', sector: null };
  const degrees = (Math.atan2(nx, ny) * 180) / Math.PI;
  const sector = ORDER[Math.floor((degrees + 360 + FIELD / 2) / FIELD) % ORDER.length] as number;
  if (r > rings.tripleIn && r <= rings.tripleOut) return { value: 3 * sector, kind: 'triple', sector };
  if (r > rings.doubleIn) return { value: 2 * sector, kind: 'double', sector };
  return { value: sector, kind: 'single', sector };
}
