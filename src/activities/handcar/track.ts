import { CONFIG } from '../../foundation/config/config';
import type { TrackSwitch } from './hajtany';
import { kiteroEltol } from './line';
import type { Shades } from './shades';
import { LATAS, SZEG, type LineView } from './view';

type Pen = CanvasRenderingContext2D;

/** Metres: from the middle of the track to each rail and to the edge of its bed. */
const NYOMTAV = 0.72;
const ZUZALEK = 1.5;
/** Half the width of a rail, in metres. */
const RAIL = 0.07;
/** Metres: a sleeper's size, and how far it is seen. */
const TALPFA = { every: 0.65, half: 1.25, deep: 0.24, thick: 0.07, seen: 80 };
/** The stones behind each sleeper: their number, and in metres about half their width, and how far they are seen. */
const STONE = { each: 5, half: 0.05, seen: 22 };
/** Half the width of the thinnest line, in pixels: thinner ones would flicker. */
const THINNEST = 0.6;

/** The line itself, or one of its sidings. */
interface Track {
  from: number;
  to: number;
  /** Metres from one drawn point to the next: fewer on a siding, which swings out over a short distance. */
  step: number;
  /** Metres from the line to this track, negative to the left. */
  lat: (s: number) => number;
}

const MAIN: Track = { from: -Infinity, to: Infinity, step: SZEG, lat: () => 0 };

export const tracksOf = (switches: readonly TrackSwitch[]): Track[] => [
  MAIN,
  ...switches.map((one) => ({
    from: one.d,
    to: one.d + CONFIG.handcar.switches.length,
    step: SZEG / 4,
    lat: (s: number) => kiteroEltol(one, s),
  })),
];

/** Adds a band to the path, `beside` metres from the track's middle. Its half width is at least `least` pixels. */
function ribbon(pen: Pen, view: LineView, track: Track, half: number, beside = 0, least = 0): void {
  const { from, to, step, lat } = track;
  const first = Math.ceil(Math.max(from, view.nearest) / step);
  const last = Math.floor(Math.min(to, view.nearest + LATAS) / step);
  if (first >= last) return;
  const edge = (i: number, side: number) => {
    const s = i * step;
    const wide = Math.max(half, least / view.scale(s));
    pen.lineTo(view.x(s, lat(s) + beside + side * wide), view.y(s));
  };
  pen.moveTo(view.x(first * step, lat(first * step) + beside - half), view.y(first * step));
  for (let i = first + 1; i <= last; i++) edge(i, -1);
  for (let i = last; i >= first; i--) edge(i, 1);
  pen.closePath();
}

/** Adds a flat thing on the ground to the path, `deep` metres long. Its middle is `lat` metres from the line. */
function slab(pen: Pen, view: LineView, s: number, deep: number, lat: number, half: number): void {
  const [near, far] = [view.y(s), view.y(s + deep)];
  pen.moveTo(view.x(s + deep, lat - half), far);
  pen.lineTo(view.x(s + deep, lat + half), far);
  pen.lineTo(view.x(s, lat + half), near);
  pen.lineTo(view.x(s, lat - half), near);
  pen.closePath();
}

/** Calls `draw` for each sleeper, the nearest first. */
function eachSleeper(view: LineView, { from, to }: Track, seen: number, draw: (s: number, n: number) => void): void {
  const { every } = TALPFA;
  const end = Math.min(view.nearest + seen, to - SZEG);
  for (let n = Math.ceil(Math.max(view.nearest, from + SZEG) / every); n * every < end; n++) draw(n * every, n);
}

/** Each layer of all tracks is one path, so that no bed covers another track's rails. */
export function drawTracks(pen: Pen, view: LineView, tracks: readonly Track[], shades: Shades): void {
  const layer = (colour: CanvasGradient, add: (track: Track) => void) => {
    pen.fillStyle = colour;
    pen.beginPath();
    for (const track of tracks) add(track);
    pen.fill();
  };
  layer(shades.ballast, (track) => ribbon(pen, view, track, ZUZALEK));
  layer(shades.stone, (track) =>
    eachSleeper(view, track, STONE.seen, (s, n) => addStones(pen, view, s, n, track.lat(s))),
  );
  layer(shades.shadow, (track) =>
    eachSleeper(view, track, TALPFA.seen / 2, (s) =>
      slab(pen, view, s - TALPFA.thick, TALPFA.deep, track.lat(s), TALPFA.half),
    ),
  );
  layer(shades.sleeper, (track) =>
    eachSleeper(view, track, TALPFA.seen, (s) => slab(pen, view, s, TALPFA.deep, track.lat(s), TALPFA.half)),
  );
  for (const [colour, half] of [
    [shades.rail, RAIL],
    [shades.shine, 0.45 * RAIL],
  ] as const) {
    layer(colour, (track) => {
      for (const side of [-NYOMTAV, NYOMTAV]) ribbon(pen, view, track, half, side, THINNEST);
    });
  }
}

/** The sleeper's number decides where its stones lie, so that they don't jump between frames. */
function addStones(pen: Pen, view: LineView, s: number, n: number, lat: number): void {
  const { every, deep } = TALPFA;
  for (let i = 0; i < STONE.each; i++) {
    const [across, along] = [(n * 0.618 + i * 0.377) % 1, (n * 0.414 + i * 0.732) % 1];
    const at = s + deep + along * (every - deep - 2 * STONE.half);
    slab(pen, view, at, STONE.half, lat + (2 * across - 1) * (ZUZALEK - 2 * STONE.half), STONE.half * (0.6 + along));
  }
}
