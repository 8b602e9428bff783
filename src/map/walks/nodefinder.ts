import type { WalkingGraph } from './types';

/** The number of cells in a degree. Each is about a tenth of a metre wide. */
const CELLS = 1e6;

const EMPTY = -1;

/**
 * Finds the graph's node at a position, or adds one. It is a hash table in typed arrays: with a Map, look-ups would
 * take most of the time that building a graph needs.
 */
export class NodeFinder {
  private readonly slots: Int32Array;
  private readonly columns: Int32Array;
  private readonly rows: Int32Array;

  /** `points` is the largest number of nodes that may be added. */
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

  /**
   * Finds a node in the neighbouring cells: a map file stores a point again in each tile, rounded slightly differently.
   */
  private beside(column: number, row: number): number {
    for (let x = column - 1; x <= column + 1; x++) {
      for (let y = row - 1; y <= row + 1; y++) {
        const node = this.slots[this.slotOf(x, y)] as number;
        if (node !== EMPTY) return node;
      }
    }
    return EMPTY;
  }

  /** The slot that holds a cell's node, or that is free for it. */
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
