/** The position of a swinging marker: while `fazis` grows by 1, it goes from 0 to 1 and back, fastest in the middle. */
export const jelzo = (fazis: number): number => 0.5 - 0.5 * Math.cos(2 * Math.PI * fazis);
