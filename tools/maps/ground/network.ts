import { angleOf, areaOf, at, between, distance, meeting, minus, nearestOn, type Point } from './plane';

/** A place where lines bend or meet. */
export interface Node<T> extends Point {
  readonly edges: Edge<T>[];
}

/** The straight piece of a line between two neighbouring nodes. */
export interface Edge<T> {
  readonly ends: readonly [Node<T>, Node<T>];
  readonly line: Line<T>;
}

export interface Line<T> {
  readonly kind: T;
  readonly nodes: Node<T>[];
}

/** The land between lines: its corners, counter-clockwise, and for each corner the line to the next one. */
export interface Parcel<T> {
  outline: Node<T>[];
  borders: Line<T>[];
}

const SAME_PLACE = 0.6;
const CELL = 100;

/** Lines on the ground that share a node wherever they meet, and the parcels of land between them. */
export class Network<T> {
  readonly lines: Line<T>[] = [];
  readonly #cells = new Map<number, Set<Edge<T>>>();

  /** Draws a line through the points; it shares a node with every line that it touches or crosses. */
  lay(points: readonly Point[], kind: T): void {
    const line: Line<T> = { kind, nodes: [] };
    for (const point of points) {
      const node = this.nodeAt(point);
      const last = line.nodes.at(-1);
      if (last) for (const crossing of this.#crossings(last, node)) this.#extend(line, crossing);
      this.#extend(line, node);
    }
    this.lines.push(line);
  }

  /** The node at this point, made if there is none; a line that passes here then runs through it. */
  nodeAt(point: Point): Node<T> {
    const edge = this.nearestEdge(point, SAME_PLACE);
    return edge ? this.#nodeOn(edge, point) : { ...at(point.x, point.y), edges: [] };
  }

  nearestEdge(point: Point, within: number, among: (edge: Edge<T>) => boolean = () => true): Edge<T> | undefined {
    let [nearest, least]: [Edge<T> | undefined, number] = [undefined, within];
    for (const edge of this.#edgesNear(point, point, within)) {
      const away = distance(nearestOn(...edge.ends, point), point);
      if (away <= least && among(edge)) [nearest, least] = [edge, away];
    }
    return nearest;
  }

  parcels(): Parcel<T>[] {
    const seen = new Map<Edge<T>, Set<Node<T>>>();
    const parcels: Parcel<T>[] = [];
    for (const edge of new Set([...this.#cells.values()].flatMap((edges) => [...edges]))) {
      for (const start of edge.ends) {
        if (seen.get(edge)?.has(start)) continue;
        const parcel = this.#walkAround(edge, start, seen);
        if (areaOf(parcel.outline) > 1) parcels.push(parcel);
      }
    }
    return parcels;
  }

  /** Follows the edges around a parcel, taking the leftmost one at every node, until it is back at the start. */
  #walkAround(first: Edge<T>, start: Node<T>, seen: Map<Edge<T>, Set<Node<T>>>): Parcel<T> {
    const parcel: Parcel<T> = { outline: [], borders: [] };
    let [edge, node] = [first, start];
    do {
      const passed = seen.get(edge) ?? new Set();
      seen.set(edge, passed.add(node));
      parcel.outline.push(node);
      parcel.borders.push(edge.line);
      node = otherEnd(edge, node);
      edge = sharpestLeft(edge, node);
    } while (edge !== first || node !== start);
    return parcel;
  }

  #extend(line: Line<T>, node: Node<T>): void {
    const last = line.nodes.at(-1);
    if (last === node) return;
    line.nodes.push(node);
    if (last && !last.edges.some((edge) => otherEnd(edge, last) === node)) this.#connect(last, node, line);
  }

  #connect(from: Node<T>, to: Node<T>, line: Line<T>): void {
    const edge: Edge<T> = { ends: [from, to], line };
    from.edges.push(edge);
    to.edges.push(edge);
    for (const cell of this.#cellsBetween(from, to)) {
      const edges = this.#cells.get(cell) ?? new Set();
      this.#cells.set(cell, edges.add(edge));
    }
  }

  #disconnect(edge: Edge<T>): void {
    for (const end of edge.ends) end.edges.splice(end.edges.indexOf(edge), 1);
    for (const cell of this.#cellsBetween(...edge.ends)) this.#cells.get(cell)?.delete(edge);
  }

  #nodeOn(edge: Edge<T>, point: Point): Node<T> {
    const end = edge.ends.find((node) => distance(node, point) <= SAME_PLACE);
    if (end) return end;
    const [from, to] = edge.ends;
    const node: Node<T> = { ...nearestOn(from, to, point), edges: [] };
    const { line } = edge;
    this.#disconnect(edge);
    this.#connect(from, node, line);
    this.#connect(node, to, line);
    const after = line.nodes.findIndex((one, i) => one === from && line.nodes[i + 1] === to);
    line.nodes.splice(after + 1, 0, node);
    return node;
  }

  #crossings(from: Node<T>, to: Node<T>): Node<T>[] {
    const hits: { share: number; edge: Edge<T> }[] = [];
    for (const edge of this.#edgesNear(from, to, 0)) {
      const share = edge.ends.some((end) => end === from || end === to) ? undefined : meeting([from, to], edge.ends);
      if (share !== undefined) hits.push({ share, edge });
    }
    return hits
      .toSorted((a, b) => a.share - b.share)
      .map(({ share, edge }) => this.#nodeOn(edge, between(from, to, share)));
  }

  #edgesNear(from: Point, to: Point, within: number): Set<Edge<T>> {
    const near = new Set<Edge<T>>();
    for (const cell of this.#cellsBetween(from, to, within)) {
      for (const edge of this.#cells.get(cell) ?? []) near.add(edge);
    }
    return near;
  }

  *#cellsBetween(a: Point, b: Point, within = 0): Iterable<number> {
    const [right, top] = [cellAt(Math.max(a.x, b.x) + within), cellAt(Math.max(a.y, b.y) + within)];
    for (let x = cellAt(Math.min(a.x, b.x) - within); x <= right; x++) {
      for (let y = cellAt(Math.min(a.y, b.y) - within); y <= top; y++) yield x * 100_003 + y;
    }
  }
}

const cellAt = (metres: number): number => Math.floor(metres / CELL);

export const otherEnd = <T>({ ends: [a, b] }: Edge<T>, node: Node<T>): Node<T> => (node === a ? b : a);

/** The next edge clockwise from the one by which the node was reached. */
function sharpestLeft<T>(arriving: Edge<T>, node: Node<T>): Edge<T> {
  const bearing = (edge: Edge<T>) => angleOf(minus(otherEnd(edge, node), node));
  // Sorting keeps edges with the same bearing in a fixed order, so that every edge follows exactly one other.
  const clockwise = node.edges.toSorted((a, b) => bearing(b) - bearing(a));
  return clockwise[(clockwise.indexOf(arriving) + 1) % clockwise.length] ?? arriving;
}
