import { segmentDistanceSq } from '../earth/geo';
import { fuzd, pointAt } from './coastjoin';
import type { LonLat } from './types';

/** Whether a ring runs clockwise on a map with north at the top. */
export function orajarasi(ring: readonly LonLat[]): boolean {
  let sum = 0;
  let previous = ring.at(-1);
  for (const point of ring) {
    if (previous) sum += (previous[0] - point[0]) * (previous[1] + point[1]);
    previous = point;
  }
  return sum < 0;
}

export function bennVan(p: LonLat, ring: readonly LonLat[]): boolean {
  let inside = false;
  let b = ring.at(-1);
  for (const a of ring) {
    if (b && a[1] > p[1] !== b[1] > p[1]) {
      if (p[0] < ((b[0] - a[0]) * (p[1] - a[1])) / (b[1] - a[1]) + a[0]) inside = !inside;
    }
    b = a;
  }
  return inside;
}

/**
 * Whether a point is in water, judged by the coastlines around it; null without coastlines. Distances are computed for
 * the latitude `lat0`.
 */
export function vizbenPont(p: LonLat, vonalak: LonLat[][], lat0: number): boolean | null {
  if (!vonalak.length) return null;
  const lines = fuzd(vonalak);
  const rings = lines.filter((line) => line.zart).map((line) => line.pts);
  const around = rings.find((ring) => bennVan(p, ring));
  if (around) return orajarasi(around);
  if (rings.length < lines.length) return oldal(p, vonalak, lat0);
  // An island is surrounded by water, a lagoon by land.
  return !orajarasi(nearestLine(p, rings, lat0));
}

/**
 * Whether a point lies to the right of the coastlines, on their water side. Seen from such a point, they turn
 * clockwise overall. The nearest coastline alone could mislead, as a coarse map may swap the shores of a narrow bay.
 */
export function oldal(p: LonLat, vonalak: LonLat[][], lat0: number): boolean {
  const k = widthOfLongitude(lat0);
  return vonalak.reduce((sum, line) => sum + turnAround(p, line, k), 0) < -1e-9;
}

/** The angle by which the direction from `p` turns as it follows the line; counter-clockwise is positive. */
function turnAround(p: LonLat, line: LonLat[], k: number): number {
  const angle = (point: LonLat) => Math.atan2(point[1] - p[1], (point[0] - p[0]) * k);
  let laps = 0;
  let a = pointAt(line, 0);
  for (const b of line) {
    const [ay, by] = [a[1] - p[1], b[1] - p[1]];
    // Where the line passes due west of `p`, the angle jumps by a full turn.
    if (ay >= 0 !== by >= 0 && a[0] + (ay / (ay - by)) * (b[0] - a[0]) < p[0]) laps += ay >= 0 ? 1 : -1;
    a = b;
  }
  return angle(a) - angle(pointAt(line, 0)) + laps * 2 * Math.PI;
}

function nearestLine(p: LonLat, lines: LonLat[][], lat0: number): LonLat[] {
  const k = widthOfLongitude(lat0);
  let nearest: LonLat[] = [];
  let best = Infinity;
  for (const line of lines) {
    let a = pointAt(line, 0);
    for (const b of line) {
      const distance = distance2(p, a, b, k);
      if (distance < best) [nearest, best] = [line, distance];
      a = b;
    }
  }
  return nearest;
}

/** The squared distance from a point to a segment. */
function distance2(p: LonLat, a: LonLat, b: LonLat, k: number): number {
  return segmentDistanceSq((p[0] - a[0]) * k, p[1] - a[1], (b[0] - a[0]) * k, b[1] - a[1]);
}

function widthOfLongitude(lat: number): number {
  return Math.cos((lat * Math.PI) / 180) || 1;
}
