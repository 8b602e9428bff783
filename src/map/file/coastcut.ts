import { egyezik, pointAt, type CoastPiece } from './coastjoin';
import type { GeoBBox, LonLat } from './types';

/** In degrees. A point closer than this to a border counts as lying on it. */
const EPS = 1e-9;

/** Cuts all lines exactly to the rectangle and keeps their direction. */
export function vagd(R: GeoBBox, vonalak: LonLat[][]): LonLat[][] {
  return vonalak.flatMap((line) => vagas(R, line).map((piece) => piece.pts));
}

/** The pieces of one line inside the rectangle. */
export function vagas(R: GeoBBox, line: LonLat[]): CoastPiece[] {
  const pieces: CoastPiece[] = [];
  let piece: CoastPiece | null = null;
  for (let i = 1; i < line.length; i++) {
    const a = pointAt(line, i - 1);
    const b = pointAt(line, i);
    const span = lb(R, a, b);
    if (!span || span[0] > 0) piece = null;
    if (!span) continue;

    const [t0, t1] = span;
    if (!piece) {
      const start = t0 > 0 ? metszet(R, a, b, t0) : a;
      piece = { pts: [start], eleje: isOnBorder(R, start), vege: false, zart: false };
      pieces.push(piece);
    }
    const end = t1 < 1 ? metszet(R, a, b, t1) : b;
    if (!egyezik(pointAt(piece.pts, -1), end)) piece.pts.push(end);
    piece.vege = t1 < 1 || isOnBorder(R, end);
    if (t1 < 1) piece = null;
  }
  return pieces.filter((p) => p.pts.length > 1);
}

type Span = readonly [from: number, to: number];

const WHOLE: Span = [0, 1];
const NOWHERE: Span = [Infinity, -Infinity];

/** Which part of a segment lies in the rectangle, as fractions of its length. */
function lb(R: GeoBBox, a: LonLat, b: LonLat): Span | null {
  if (holds(R, a) && holds(R, b)) return WHOLE;
  const [west, east] = between(a[0], b[0], R.minLon, R.maxLon);
  const [south, north] = between(a[1], b[1], R.minLat, R.maxLat);
  const from = Math.max(0, west, south);
  const to = Math.min(1, east, north);
  // A segment that only touches the rectangle counts as outside.
  return to - from < 1e-12 ? null : [from, to];
}

/** Which part of the way from `a` to `b` lies between two bounds. */
function between(a: number, b: number, min: number, max: number): Span {
  const d = b - a;
  if (Math.abs(d) < 1e-15) return a < min || a > max ? NOWHERE : WHOLE;
  return d > 0 ? [(min - a) / d, (max - a) / d] : [(max - a) / d, (min - a) / d];
}

function holds(R: GeoBBox, [lon, lat]: LonLat): boolean {
  return lon >= R.minLon && lon <= R.maxLon && lat >= R.minLat && lat <= R.maxLat;
}

/** The point at the fraction `t` of a segment, moved exactly onto a border that it nearly touches. */
function metszet(R: GeoBBox, a: LonLat, b: LonLat, t: number): LonLat {
  return [snap(a[0] + t * (b[0] - a[0]), R.minLon, R.maxLon), snap(a[1] + t * (b[1] - a[1]), R.minLat, R.maxLat)];
}

function snap(value: number, min: number, max: number): number {
  if (value < min + EPS) return min;
  return value > max - EPS ? max : value;
}

function isOnBorder(R: GeoBBox, [lon, lat]: LonLat): boolean {
  return (
    Math.abs(lon - R.minLon) <= EPS ||
    Math.abs(lon - R.maxLon) <= EPS ||
    Math.abs(lat - R.minLat) <= EPS ||
    Math.abs(lat - R.maxLat) <= EPS
  );
}
