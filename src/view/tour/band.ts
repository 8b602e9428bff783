import type { WorldPoint } from '../../map/earth/geo';
import { distance, segmentTo, type Path } from '../tiles/path';
import { emitBand, emitRibbon, segNormal } from '../tiles/ribbon';
import type { TriBuf } from '../tiles/tribuf';

/** Half the width of the band and of its border, in metres: enough to be seen at `mpp` metres per pixel. */
export function bandWidths(mpp: number, minPx: number): { core: number; border: number } {
  const core = Math.max(2.2, (mpp * minPx) / 2);
  return { core, border: core + Math.max(0.8, mpp * 1.3) };
}

/** A ribbon with a square cap at each end, so that the ribbon reaches under a checkpoint's mark. */
export function szalag(out: TriBuf, path: Path, half: number, y: number): void {
  if (path.length < 4) return;
  emitRibbon(out, path, half, y);
  emitCap(out, [...path.slice(2, 4), ...path.slice(0, 2)], half, y);
  emitCap(out, path.slice(-4), half, y);
}

/** Lengthens a segment beyond its end by half the band's width. */
function emitCap(out: TriBuf, segment: Path, half: number, y: number): void {
  const [, , x, z] = segmentTo(segment, 2);
  const normal = segNormal(segment, 2);
  const side: WorldPoint = { x: normal.x * half, z: normal.z * half };
  emitBand(out, y, x, z, side, x - side.z, z + side.x, side);
}

/**
 * In metres. A cut this close to a corner is made at the corner, since a second point there would give the band a
 * spike.
 */
const NEAR = 1e-3;

/** The parts of a route before and after a number of metres. A part without length is empty. */
export function vag(path: Path, metres: number): [walked: Path, rest: Path] {
  if (!(metres > 0)) return [[], path];
  let left = metres;
  for (let i = 2; i < path.length; i += 2) {
    const [ax, az, bx, bz] = segmentTo(path, i);
    const length = distance(ax, az, bx, bz);
    if (Math.abs(length - left) < NEAR) return [path.slice(0, i + 2), i + 2 < path.length ? path.slice(i) : []];
    if (length > left) {
      const cut = [ax + ((bx - ax) * left) / length, az + ((bz - az) * left) / length];
      return [
        [...path.slice(0, i), ...cut],
        [...cut, ...path.slice(i)],
      ];
    }
    left -= length;
  }
  return [path, []];
}
