/** An easing curve from 0 to 1, slow at its start and at its end. */
export const ease = (t: number): number => (t < 0.5 ? 2 * t * t : 1 - (2 - 2 * t) ** 2 / 2);

/** An easing curve from 0 to 1, fast at its start and slow at its end. */
export const easeOut = (t: number): number => 1 - (1 - t) ** 3;
