const DROPS = 46;
/** The speed of the nearest drops, in screens per second. */
const FALL = 1.7;
/** How far the wind drives a drop sideways, as a share of how far it falls. */
const SLANT = -0.12;

/** Draws rain in front of a painted landscape; `t` is the stage's time in seconds. */
export function drawRain(pen: CanvasRenderingContext2D, W: number, H: number, t: number, colour: string): void {
  pen.strokeStyle = colour;
  pen.lineWidth = 1;
  pen.globalAlpha = 0.3;
  pen.beginPath();
  for (let i = 0; i < DROPS; i++) {
    // The golden section spreads the drops evenly, whatever their number. Near drops are longer and faster.
    const near = 0.6 + (0.4 * (i % 5)) / 4;
    const fallen = (i * 0.381966 + t * FALL * near) % 1;
    const x = ((i * 0.618034) % 1) * 1.2 * W + SLANT * fallen * H;
    const y = fallen * 1.1 * H;
    const long = 0.045 * near * H;
    pen.moveTo(x, y);
    pen.lineTo(x - SLANT * long, y - long);
  }
  pen.stroke();
  pen.globalAlpha = 1;
}
