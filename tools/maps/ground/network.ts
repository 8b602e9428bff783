import { angleOf, areaOf, at, between, distance, meeting, minus, nearestOn, type Point } from './plane';

/** A place where lines bend or meet. */
export interface Node extends Point {
  readonly edges: Edge[];
}

/** The straight piece of a line between two neighbouring nodes. */
export interface Edge<T = unknown> {
  readonly ends: readonly [Node, Node];
  readonly line: Line<T>;
}

export interface Line<T> {
  readonly kind: T;
  readonly nodes: Node[];
}

/** The land between lines: its corners counter-clockwise, and the line that leaves each of them. */
export interface Parcel<T> {
  outline: Node[];
  borders: Line<T>[];
}

const SAME_PLACE = 0.6;
const CELL = 100;

/** Lines on the ground that share a node wherever they meet, and the parcels of land between them. */
export class Network<T> {
  readonly lines: Line<T>[] = [];
  readonly #cells = new Map<number, Set<Edge<T>>>();

  /** Draws a line through the points; it meets whatever it touches or crosses. */
  lay(points: readonly Point[], kind: T): Line<T> {
    const line: Line<T> = { kind, nodes: [] };
    for (const point of points) {
      const node = this.nodeAt(point);
      const last = line.nodes.at(-1);
      if (last) for (const crossing of this.#crossings(last, node)) this.#extend(line, crossing);
      this.#extend(line, node);
    }
    this.lines.push(line);
    return line;
  }

  /** The node that stands here; a line passing by gets one. */
  nodeAt(point: Point): Node {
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
    const seen = new Map<Edge, Set<Node>>();
    const parcels: Parcel<T>[] = [];
    for (const edge of this.edges()) {
      for (const start of edge.ends) {
        if (seen.get(edge)?.has(start)) continue;
        const parcel = this.#walkAround(edge, start, seen);
        if (areaOf(parcel.outline) > 1) parcels.push(parcel);
      }
    }
    return parcels;
  }

  edges(): Set<Edge<T>> {
    return new Set([...this.#cells.values()].flatMap((edges) => [...edges]));
  }

  /** Keeps to the left at every node until it is back where it began. */
  #walkAround(first: Edge<T>, start: Node, seen: Map<Edge, Set<Node>>): Parcel<T> {
    const parcel: Parcel<T> = { outline: [], borders: [] };
    let [edge, node] = [first, start];
    do {
      const passed = seen.get(edge) ?? new Set();
      seen.set(edge, passed.add(node));
      parcel.outline.push(node);
      parcel.borders.push(edge.line);
      node = otherEnd(edge, node);
      edge = sharpestLeft(edge, node) as Edge<T>;
    } while (edge !== first || node !== start);
    return parcel;
  }

  #extend(line: Line<T>, node: Node): void {
    const last = line.nodes.at(-1);
    if (last === node) return;
    line.nodes.push(node);
    if (last && !last.edges.some((edge) => otherEnd(edge, last) === node)) this.#connect(last, node, line);
  }

  #connect(from: Node, to: Node, line: Line<T>): void {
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

  #nodeOn(edge: Edge<T>, point: Point): Node {
    const end = edge.ends.find((node) => distance(node, point) <= SAME_PLACE);
    if (end) return end;
    const [from, to] = edge.ends;
    const node: Node = { ...nearestOn(from, to, point), edges: [] };
    const { line } = edge;
    this.#disconnect(edge);
    this.#connect(from, node, line);
    this.#connect(node, to, line);
    const after = line.nodes.findIndex((one, i) => one === from && line.nodes[i + 1] === to);
    line.nodes.splice(after + 1, 0, node);
    return node;
  }

  #crossings(from: Node, to: Node): Node[] {
    const hits: { share: number; edge: Edge<T> }[] = [];
    for (const edge of this.#edgesNear(from, to, 0)) {
      const share = edge.ends.some((end) => end === from || end === to) ? undefined : meeting(from, to, ...edge.ends);
      if (share !== undefined) hits.push({ share, edge });
    }
    return hits
      .toSorted((a, b) => a.share - b.share)
      .map(({ share, edge }) => this.#nodeOn(edge, between(from, to, share)));
  }

  #edgesNear(from: Point, to: Point, within: number): Set<Edge<T>> {
    return new Set([...this.#cellsBetween(from, to, within)].flatMap((cell) => [...(this.#cells.get(cell) ?? [])]));
  }

  *#cellsBetween(a: Point, b: Point, within = 0): Iterable<number> {
    const cell = (metres: number) => Math.floor(metres / CELL);
    const [right, top] = [cell(Math.max(a.x, b.x) + within), cell(Math.max(a.y, b.y) + within)];
    for (let x = cell(Math.min(a.x, b.x) - within); x <= right; x++) {
      for (let y = cell(Math.min(a.y, b.y) - within); y <= top; y++) yield x * 100_003 + y;
    }
  }
}

export const otherEnd = ({ ends: [a, b] }: Edge, node: Node): Node => (node === a ? b : a);

/** The next edge clockwise from the one by which the node was reached. */
function sharpestLeft(arriving: Edge, node: Node): Edge {
  const bearing = (edge: Edge) => angleOf(minus(otherEnd(edge, node), node));
  // Sorting keeps edges with one bearing in a fixed order, so that every edge follows exactly one other.
  const clockwise = node.edges.toSorted((a, b) => bearing(b) - bearing(a));
  return clockwise[(clockwise.indexOf(arriving) + 1) % clockwise.length] ?? arriving;
}
