import { Earcut } from 'three/src/extras/Earcut.js';
import type { WorldPoint } from '../../map/earth/geo';
import type { Tags } from '../../map/file/types';
import { hash01 } from './heights';
import { distance, ringWithin, segmentTo, type Path } from './path';
import type { Normal, TriBuf } from './tribuf';

const LEVEL_HEIGHT = 3.2;
/** Buildings of unknown height are taller when they cover more than `from` square metres, by `most` metres at most. */
const LARGE = { from: 900, most: 26 };

/** A level area, cut to `reach`. Its front faces down: seen from above, it has the light of `--hemi-ground`. */
export function emitFlat(out: TriBuf, [outline = [], ...holes]: Path[], y: number, reach?: WorldPoint): void {
  const points = holes.length ? outline.concat(...holes) : outline;
  let end = outline.length / 2;
  const starts = holes.map((hole) => {
    const start = end;
    end += hole.length / 2;
    return start;
  });
  const corners = Earcut.triangulate(points, starts);
  for (let i = 0; i < corners.length; i += 3) {
    const triangle: Path = [];
    for (let corner = i; corner < i + 3; corner++) {
      const at = 2 * (corners[corner] as number);
      triangle.push(points[at] as number, points[at + 1] as number);
    }
    emitFan(out, reach ? ringWithin(triangle, reach) : triangle, y);
  }
}

/** Stretches an area by `margin` to all four sides. Points farther inside move less. */
export function widened(rings: Path[], margin: number): Path[] {
  const [outline = []] = rings;
  const [x, z] = [widening(outline, 0, margin), widening(outline, 1, margin)];
  return rings.map((ring) => ring.map((at, i) => (i % 2 ? z(at) : x(at))));
}

function widening(outline: Path, axis: 0 | 1, margin: number): (at: number) => number {
  let from = Infinity;
  let to = -Infinity;
  for (let i = axis; i < outline.length; i += 2) {
    from = Math.min(from, outline[i] as number);
    to = Math.max(to, outline[i] as number);
  }
  return (at) => at + margin * ((2 * (at - from)) / (to - from) - 1);
}

/** A convex level area. */
function emitFan(out: TriBuf, ring: Path, y: number): void {
  const [x = 0, z = 0] = ring;
  for (let i = 4; i < ring.length; i += 2) {
    const [ax, az, bx, bz] = segmentTo(ring, i);
    out.add(x, y, z, ax, y, az, bx, y, bz);
  }
}

/**
 * Upright walls along all rings, with their fronts facing the way their normals point. `paint` is called after each
 * wall.
 */
export function emitWalls(out: TriBuf, rings: Path[], y0: number, y1: number, paint: (normal: Normal) => void): void {
  for (const ring of rings) {
    let ax = ring.at(-2) as number;
    let az = ring.at(-1) as number;
    for (let i = 0; i < ring.length; i += 2) {
      const bx = ring[i] as number;
      const bz = ring[i + 1] as number;
      const length = distance(ax, az, bx, bz);
      if (length >= 0.0001) {
        out.add(ax, y0, az, bx, y1, bz, bx, y0, bz);
        out.add(ax, y0, az, ax, y1, az, bx, y1, bz);
        paint({ x: (bz - az) / length, y: 0, z: (ax - bx) / length });
      }
      ax = bx;
      az = bz;
    }
  }
}

export function buildingHeight(outline: Path, tags: Tags | undefined, base: number, scale: number): number {
  const tagged = Number.parseFloat(tags?.['height'] ?? '');
  const height = tagged || Number.parseFloat(tags?.['building:levels'] ?? '') * LEVEL_HEIGHT;
  const known = height > 0 && height < Infinity;
  return Math.max(2, (known ? height : guessedHeight(outline, base)) * scale);
}

function guessedHeight(outline: Path, base: number): number {
  const [x = 0, z = 0] = outline;
  const area = ringArea(outline);
  const extra = area > LARGE.from ? Math.min(LARGE.most, (Math.sqrt(area) - Math.sqrt(LARGE.from)) / 2) : 0;
  return base * (0.75 + 0.6 * hash01(x, z)) + extra;
}

/** The area of a ring in square metres. */
export function ringArea(ring: Path): number {
  let twice = 0;
  let ax = ring.at(-2) ?? 0;
  let az = ring.at(-1) ?? 0;
  for (let i = 0; i < ring.length; i += 2) {
    const bx = ring[i] as number;
    const bz = ring[i + 1] as number;
    twice += ax * bz - bx * az;
    ax = bx;
    az = bz;
  }
  return Math.abs(twice) / 2;
}
