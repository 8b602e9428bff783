import type { WorldPoint } from '../../map/earth/geo';

/** The places of one square of the ground. Their count stands in their middle, not in the square's. */
export interface CountCell extends WorldPoint {
  /** Identifies the square and its size. */
  key: string;
  n: number;
  /** How many of the places have a pin. */
  pinned: number;
}

export interface CellRules {
  /** The zoom from which pins take the place of the counts. */
  minZoom: number;
  /** The width in metres of a square at `minZoom`. It doubles with every zoom level below. */
  cellM: number;
}

export const poiCellM = ({ minZoom, cellM }: CellRules, level: number): number =>
  cellM * 2 ** Math.max(0, minZoom - level);

/** Counts places by squares that are tied to the ground: no turn and no drag of the map moves a count. */
export class CountCells {
  readonly list: readonly CountCell[];
  private readonly byKey = new Map<string, CountCell>();

  private pinned: readonly WorldPoint[] = [];

  /** `size` in metres. */
  constructor(
    readonly places: readonly WorldPoint[],
    readonly size: number,
  ) {
    for (const place of places) {
      const key = this.keyOf(place);
      const cell = this.byKey.get(key) ?? { key, n: 0, x: 0, z: 0, pinned: 0 };
      this.byKey.set(key, cell);
      cell.n += 1;
      cell.x += (place.x - cell.x) / cell.n;
      cell.z += (place.z - cell.z) / cell.n;
    }
    this.list = [...this.byKey.values()];
  }

  /** Leaves the places that have a pin out of the counts, and counts all others. */
  subtract(pinned: readonly WorldPoint[]): void {
    if (pinned === this.pinned) return;
    this.pinned = pinned;
    for (const cell of this.list) cell.pinned = 0;
    for (const place of pinned) {
      const cell = this.byKey.get(this.keyOf(place));
      if (cell) cell.pinned += 1;
    }
  }

  private keyOf({ x, z }: WorldPoint): string {
    return `${this.size}/${Math.floor(x / this.size)},${Math.floor(z / this.size)}`;
  }
}
