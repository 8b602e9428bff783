import type { Fit } from '../../stages/flat/fit';
import type { Picture } from '../../stages/flat/pictures';

const ROWS = 90;
/** How far the nearest water sways, as a share of the stage's width. */
const SWAY = 0.004;

/** The stage in pixels, and the height at which its water begins. */
export interface Lake {
  W: number;
  H: number;
  top: number;
}

/** Sets the painted water in motion, from the far shore at `top` down: each strip of it sways by itself. */
export function shimmer(
  pen: CanvasRenderingContext2D,
  land: Picture,
  { s, ox, oy }: Fit,
  { W, H, top }: Lake,
  t: number,
): void {
  let y = Math.round(top);
  for (let row = 1; row <= ROWS; row++) {
    // Far strips are narrow and hardly move.
    const near = row / ROWS;
    const end = Math.round(top + (H - top) * near ** 1.2);
    const high = end - y;
    if (high <= 0) continue;
    const sway = near * SWAY * W * (Math.sin(1.3 * t + 0.3 * row) + 0.5 * Math.sin(2.1 * t - 0.19 * row));
    pen.drawImage(land, -ox / s, (y - oy) / s, W / s, high / s, sway, y, W, high);
    y = end;
  }
}
