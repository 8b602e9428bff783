import type { TrackSwitch } from './hajtany';

type Pen = CanvasRenderingContext2D;

const INK = '#2b1d12';
/** Metres. */
const STAND = { high: 1.6, wide: 0.1, disc: 0.34 };
const POST = { high: 0.6, wide: 0.22 };
/** The least radius of a disc with a gold rim, as a share of the picture's width: its arrow is read from afar. */
const READABLE = 0.035;
/** Radians by which the arrow leans to the siding. */
const LEAN = 0.75;

/**
 * A switch's stand: its arrow shows where the switch leads now. Its rim is gold once the wagon has passed, until the
 * hand-car has passed too.
 */
export function drawStand(pen: Pen, x: number, y: number, metre: number, one: TrackSwitch, W: number, t: number): void {
  const { allas, dontes, athaladt, oldal } = one;
  const isOpen = athaladt && dontes === undefined;
  const disc = isOpen ? Math.max(STAND.disc * metre, READABLE * W) : STAND.disc * metre;
  const top = y - Math.max(STAND.high * metre, disc);
  pen.fillStyle = INK;
  pen.fillRect(x - (STAND.wide * metre) / 2, top, Math.max(1, STAND.wide * metre), y - top);
  pen.save();
  pen.translate(x, top - 0.7 * disc);
  pen.scale(disc, disc);
  pen.fillStyle = '#f4ecd8';
  pen.strokeStyle = isOpen ? `rgb(255 190 50 / ${0.8 + 0.2 * Math.sin(9 * t)})` : INK;
  pen.lineWidth = isOpen ? 0.26 : 0.12;
  pen.beginPath();
  pen.arc(0, 0, 1, 0, 2 * Math.PI);
  pen.fill();
  pen.stroke();
  if (dontes ?? allas) pen.rotate(oldal * LEAN);
  pen.fillStyle = INK;
  pen.beginPath();
  for (const [px, py] of ARROW) pen.lineTo(px, py);
  pen.fill();
  pen.restore();
}

const ARROW = [
  [0, -0.76],
  [0.48, -0.1],
  [0.14, -0.1],
  [0.14, 0.62],
  [-0.14, 0.62],
  [-0.14, -0.1],
  [-0.48, -0.1],
] as const;

/** A whitewashed post that marks a distance along the line. */
export function drawMilepost(pen: Pen, x: number, y: number, metre: number, light: number): void {
  const [wide, high] = [POST.wide * metre, POST.high * metre];
  pen.fillStyle = `rgb(${226 * light} ${222 * light} ${210 * light})`;
  pen.fillRect(x - wide / 2, y - high, wide, high);
  pen.fillStyle = INK;
  pen.fillRect(x - wide / 2, y - high, wide, 0.18 * high);
}
