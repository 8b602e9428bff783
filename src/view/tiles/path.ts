/** Points on the ground in metres, x and z in turn: thousands of them cost no objects. */
export type Path = number[];

/** The pieces that a dash pattern leaves of a line; it starts with a dash. */
export function dashPieces(path: Path, on: number, off: number): Path[] {
  if (!(on > 0 && off > 0)) return [path];
  const pieces: Path[] = [];
  let piece: Path | null = path.slice(0, 2);
  let left = on;
  for (let i = 2; i < path.length; i += 2) {
    const [ax, az, bx, bz] = segmentTo(path, i);
    const length = distance(ax, az, bx, bz);
    let at = 0;
    while (length - at > left) {
      at += left;
      const x = ax + ((bx - ax) * at) / length;
      const z = az + ((bz - az) * at) / length;
      if (piece) {
        piece.push(x, z);
        pieces.push(piece);
        piece = null;
        left = off;
      } else {
        piece = [x, z];
        left = on;
      }
    }
    left -= length - at;
    piece?.push(bx, bz);
  }
  if (piece && piece.length > 2) pieces.push(piece);
  return pieces;
}

/** Short lines across a line, one every `gap`, the first after half of it. */
export function crossTies(path: Path, gap: number, halfLength: number): Path[] {
  const ties: Path[] = [];
  let next = gap / 2;
  for (let i = 2; i < path.length; i += 2) {
    const [ax, az, bx, bz] = segmentTo(path, i);
    const length = distance(ax, az, bx, bz);
    if (length < 1e-6) continue;
    const ux = (bx - ax) / length;
    const uz = (bz - az) / length;
    for (; next <= length; next += gap) {
      const x = ax + ux * next;
      const z = az + uz * next;
      const [sideX, sideZ] = [uz * halfLength, -ux * halfLength];
      ties.push([x - sideX, z - sideZ, x + sideX, z + sideZ]);
    }
    next -= length;
  }
  return ties;
}

/** The ends of the segment that arrives at the point whose x stands at `i`. */
export function segmentTo(path: Path, i: number): [ax: number, az: number, bx: number, bz: number] {
  return [path[i - 2] as number, path[i - 1] as number, path[i] as number, path[i + 1] as number];
}

export function distance(ax: number, az: number, bx: number, bz: number): number {
  return Math.sqrt((bx - ax) ** 2 + (bz - az) ** 2);
}
