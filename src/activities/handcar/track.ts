import { CONFIG } from '../../foundation/config/config';
import type { TrackSwitch } from './hajtany';
import { kiteroEltol } from './line';
import { type Shades, SZEG } from './shades';
import { PIECES, type View } from './view';

type Pen = CanvasRenderingContext2D;

/** Metres: from the middle of the track to each rail and to the edge of its bed, and a sleeper's size. */
const NYOMTAV = 0.72;
const ZUZALEK = 1.5;
const TALPFA = { every: 0.65, half: 1.25, deep: 0.24, seen: 80 };
const RAIL = 0.07;
/** Thinner lines, in pixels, would flicker: far away only the shine of a rail is drawn. */
const THINNEST = 0.6;

/** The line itself, or one of its sidings. */
interface Track {
  from: number;
  to: number;
  lat: (s: number) => number;
}

const MAIN: Track = { from: -Infinity, to: Infinity, lat: () => 0 };

export const tracksOf = (switches: readonly TrackSwitch[]): Track[] => [
  MAIN,
  ...switches.map((one) => ({
    from: one.d,
    to: one.d + CONFIG.handcar.switches.length,
    lat: (s: number) => kiteroEltol(one, s),
  })),
];

/** Fills what lies between two points of a track, `half` a width on both sides of a line `beside` its middle. */
function strip(pen: Pen, view: View, { lat }: Track, near: number, far: number, half: number, beside = 0): void {
  const [latNear, latFar] = [lat(near) + beside, lat(far) + beside];
  const [yNear, yFar] = [view.y(near) + 0.5, view.y(far)];
  pen.beginPath();
  pen.moveTo(view.x(far, latFar - half), yFar);
  pen.lineTo(view.x(far, latFar + half), yFar);
  pen.lineTo(view.x(near, latNear + half), yNear);
  pen.lineTo(view.x(near, latNear - half), yNear);
  pen.fill();
}

/** Calls for each piece of the track that is in sight, the farthest first. */
function eachPiece({ first }: View, { from, to }: Track, draw: (near: number, far: number, i: number) => void): void {
  for (let i = PIECES - 1; i >= 0; i--) {
    const near = Math.max(from, (first + i - 1) * SZEG);
    const far = Math.min(to, (first + i) * SZEG);
    if (near < far) draw(near, far, i);
  }
}

/** Sidings lie over the line, but never their beds over its rails. */
export function drawTracks(pen: Pen, view: View, tracks: readonly Track[], shades: Shades): void {
  for (const track of tracks) {
    eachPiece(view, track, (near, far, i) => {
      pen.fillStyle = shades.ballast[i] ?? '';
      strip(pen, view, track, near, far, ZUZALEK);
    });
  }
  for (const track of tracks) drawSleepers(pen, view, track, shades);
  for (const track of tracks) {
    eachPiece(view, track, (near, far, i) => {
      const half = Math.max(RAIL, THINNEST / view.scale(far));
      for (const side of [-NYOMTAV, NYOMTAV]) {
        if (half === RAIL) {
          pen.fillStyle = shades.rail[i] ?? '';
          strip(pen, view, track, near, far, half, side);
        }
        pen.fillStyle = shades.shine[i] ?? '';
        strip(pen, view, track, near, far, half === RAIL ? 0.45 * half : half, side);
      }
    });
  }
}

function drawSleepers(pen: Pen, view: View, track: Track, shades: Shades): void {
  const { every, half, deep, seen } = TALPFA;
  const start = view.first * SZEG;
  const nearest = Math.max(start - SZEG, track.from + SZEG);
  for (let n = Math.floor(Math.min(start + seen, track.to - SZEG) / every); n * every > nearest; n--) {
    const s = n * every;
    pen.fillStyle = shades.sleeper[Math.floor((s - start) / SZEG) + 1] ?? '';
    strip(pen, view, track, s, s + deep, half);
  }
}
