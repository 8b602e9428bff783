/** More than the Earth has rows of one-metre cells, so that each cell's key is its own. */
const ROWS = 1e8;

/** Items sorted into square cells of the ground, to find those within a cell's width of a point. */
export class Nearby<T> {
  private readonly cells = new Map<number, T[]>();

  /** `size`: the width of a cell. Like all positions, it is in metres. */
  constructor(private readonly size: number) {}

  add(x: number, y: number, item: T): void {
    const key = this.column(x) * ROWS + this.column(y);
    const cell = this.cells.get(key);
    if (cell) cell.push(item);
    else this.cells.set(key, [item]);
  }

  /** Everything in the cell of a point and in the eight around it; some of it lies further off than a cell's width. */
  around(x: number, y: number): T[] {
    const found: T[] = [];
    for (let column = this.column(x) - 1, i = 0; i < 3; i++) {
      for (let row = this.column(y) - 1, j = 0; j < 3; j++) {
        const cell = this.cells.get((column + i) * ROWS + row + j);
        if (cell) found.push(...cell);
      }
    }
    return found;
  }

  private column(metres: number): number {
    return Math.floor(metres / this.size);
  }
}
