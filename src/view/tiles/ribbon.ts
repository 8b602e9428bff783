import type { WorldPoint } from '../../map/earth/geo';
import { distance, segmentTo, type Path } from './path';
import type { TriBuf } from './tribuf';

/** A level band along a line, cut square at its ends. Sharp corners are blunted. */
export function emitRibbon(out: TriBuf, path: Path, half: number, y: number): void {
  const last = path.length - 2;
  if (last < 2 || !(half > 0)) return;
  let normal = segNormal(path, 2);
  let from = cornerOffset(normal, normal, half);
  for (let i = 2; i <= last; i += 2) {
    const next = i < last ? segNormal(path, i + 2) : normal;
    const to = cornerOffset(normal, next, half);
    const [ax, az, bx, bz] = segmentTo(path, i);
    emitBand(out, y, ax, az, from, bx, bz, to);
    normal = next;
    from = to;
  }
}

/** The piece of a band between two points. `a` and `b` are the offsets from the points to the band's edges. */
export function emitBand(
  out: TriBuf,
  y: number,
  ax: number,
  az: number,
  a: WorldPoint,
  bx: number,
  bz: number,
  b: WorldPoint,
): void {
  out.add(ax + a.x, y, az + a.z, ax - a.x, y, az - a.z, bx - b.x, y, bz - b.z);
  out.add(ax + a.x, y, az + a.z, bx - b.x, y, bz - b.z, bx + b.x, y, bz + b.z);
}

/** The normal of the segment that ends at the point whose x is at index `i`; zero if the segment has no length. */
export function segNormal(path: Path, i: number): WorldPoint {
  const [ax, az, bx, bz] = segmentTo(path, i);
  const length = distance(ax, az, bx, bz) || 1;
  return { x: (bz - az) / length, z: (ax - bx) / length };
}

/** The offset from a corner to the band's edge at which the bands of both segments meet. */
function cornerOffset(before: WorldPoint, after: WorldPoint, half: number): WorldPoint {
  const x = before.x + after.x;
  const z = before.z + after.z;
  const length = Math.sqrt(x * x + z * z);
  if (length < 1e-6) return { x: after.x * half, z: after.z * half };
  const cosine = (x * before.x + z * before.z) / length;
  const reach = half / Math.max(0.34, cosine) / length;
  return { x: x * reach, z: z * reach };
}
