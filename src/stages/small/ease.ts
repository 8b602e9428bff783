/** A way from 0 to 1 that starts and ends softly. */
export const ease = (t: number): number => (t < 0.5 ? 2 * t * t : 1 - (2 - 2 * t) ** 2 / 2);

/** A way from 0 to 1 that starts fast and ends softly. */
export const easeOut = (t: number): number => 1 - (1 - t) ** 3;
