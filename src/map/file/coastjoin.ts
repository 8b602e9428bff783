import type { LonLat } from './types';

/** In degrees, about a centimetre. Points closer together than this count as the same point. */
export const TUR = 1e-7;

export interface CoastPiece {
  pts: LonLat[];
  /** Whether the piece starts on the border of the rectangle to which it was cut. */
  eleje: boolean;
  /** Whether the piece ends on that border. */
  vege: boolean;
  /** Whether the piece is a closed ring. */
  zart: boolean;
}

export function egyezik(a: LonLat, b: LonLat): boolean {
  return Math.abs(a[0] - b[0]) <= TUR && Math.abs(a[1] - b[1]) <= TUR;
}

export function pointAt(line: readonly LonLat[], index: number): LonLat {
  return line.at(index) as LonLat;
}

/**
 * Stores values by point and finds them again within the tolerance. Rounding may put two copies of a point into
 * neighbouring cells, so a search looks into those too.
 */
export class Vegpontok<T> {
  private readonly cells = new Map<number, { point: LonLat; value: T }[]>();

  add(point: LonLat, value: T): void {
    const key = cellKey(Math.floor(point[0] / TUR), Math.floor(point[1] / TUR));
    const cell = this.cells.get(key);
    if (cell) cell.push({ point, value });
    else this.cells.set(key, [{ point, value }]);
  }

  find(point: LonLat, accept: (value: T) => boolean): T | null {
    const column = Math.floor(point[0] / TUR);
    const row = Math.floor(point[1] / TUR);
    for (let x = column - 1; x <= column + 1; x++) {
      for (let y = row - 1; y <= row + 1; y++) {
        const found = this.cells.get(cellKey(x, y))?.find((e) => egyezik(e.point, point) && accept(e.value));
        if (found) return found.value;
      }
    }
    return null;
  }
}

/** Cells may share a key: the points themselves are compared afterwards. */
function cellKey(x: number, y: number): number {
  return Math.imul(x, 73_856_093) ^ Math.imul(y, 19_349_663);
}

/** Joins pieces where one ends and the next one starts. Ends on the border stay as they are. */
export function joinPieces(pieces: CoastPiece[]): CoastPiece[] {
  const starts = new Vegpontok<CoastPiece>();
  for (const piece of pieces) if (!piece.eleje) starts.add(pointAt(piece.pts, 0), piece);

  const following = new Map<CoastPiece, CoastPiece>();
  const followers = new Set<CoastPiece>();
  for (const piece of pieces) {
    if (piece.vege) continue;
    const end = pointAt(piece.pts, -1);
    const closesItself = !followers.has(piece) && piece.pts.length > 3 && egyezik(pointAt(piece.pts, 0), end);
    const next = closesItself ? piece : starts.find(end, (p) => p !== piece && !followers.has(p));
    if (!next) continue;
    following.set(piece, next);
    followers.add(next);
  }

  const joined: CoastPiece[] = [];
  const done = new Set<CoastPiece>();
  const follow = (first: CoastPiece) => {
    if (done.has(first)) return;
    const pts = [...first.pts];
    let last = first;
    done.add(first);
    for (let next = following.get(first); next && !done.has(next); next = following.get(next)) {
      for (let i = 1; i < next.pts.length; i++) pts.push(pointAt(next.pts, i));
      done.add(next);
      last = next;
    }
    const zart = following.get(last) === first && pts.length > 3;
    if (zart) pts[pts.length - 1] = pointAt(pts, 0);
    joined.push({ pts, eleje: first.eleje, vege: last.vege, zart });
  };
  for (const piece of pieces) if (!followers.has(piece)) follow(piece);
  // The pieces that are left form rings, which may start anywhere.
  for (const piece of pieces) follow(piece);
  return joined;
}

/** Joins lines where one ends and the next one starts, even if they were cut there. */
export function fuzd(lines: LonLat[][]): CoastPiece[] {
  return joinPieces(lines.map((pts) => ({ pts, eleje: false, vege: false, zart: false })));
}
