import type { WalkingGraph } from './types';

/** Cells to a degree: about a tenth of a metre each. */
const CELLS = 1e6;

const EMPTY = -1;

/**
 * Finds the graph's node at a position, or makes it. A hash table in typed arrays: with a Map, the look-ups would take
 * most of the time in which a graph is built.
 */
export class NodeFinder {
  private readonly slots: Int32Array;
  private readonly columns: Int32Array;
  private readonly rows: Int32Array;

  /** `points` is the most nodes that it will make. */
  constructor(
    private readonly graph: WalkingGraph,
    points: number,
  ) {
    this.slots = new Int32Array(2 ** Math.ceil(Math.log2(4 * points + 1))).fill(EMPTY);
    this.columns = new Int32Array(points);
    this.rows = new Int32Array(points);
  }

  nodeAt(lon: number, lat: number): number {
    const column = Math.round(lon * CELLS);
    const row = Math.round(lat * CELLS);
    const slot = this.slotOf(column, row);
    const own = this.slots[slot] as number;
    const known = own === EMPTY ? this.beside(column, row) : own;
    if (known !== EMPTY) return known;

    const { graph } = this;
    const node = graph.lon.length;
    graph.lon.push(lon);
    graph.lat.push(lat);
    graph.adj.push([]);
    graph.kind.push(undefined);
    this.slots[slot] = node;
    this.columns[node] = column;
    this.rows[node] = row;
    return node;
  }

  /** A map file stores a point again in each tile, rounded a bit differently, so a cell beside its own may hold it. */
  private beside(column: number, row: number): number {
    for (let x = column - 1; x <= column + 1; x++) {
      for (let y = row - 1; y <= row + 1; y++) {
        const node = this.slots[this.slotOf(x, y)] as number;
        if (node !== EMPTY) return node;
      }
    }
    return EMPTY;
  }

  /** Where a cell's node stands or would stand. */
  private slotOf(column: number, row: number): number {
    const { slots, columns, rows } = this;
    const mask = slots.length - 1;
    let slot = (Math.imul(column, 0x9e3779b1) + row) & mask;
    for (let node = slots[slot] as number; node !== EMPTY; node = slots[slot] as number) {
      if (columns[node] === column && rows[node] === row) break;
      slot = (slot + 1) & mask;
    }
    return slot;
  }
}
