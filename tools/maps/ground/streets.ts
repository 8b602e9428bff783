import type { Edge, Network, Node } from './network';
import { between, distance, distanceTo, lengthOf, type Point } from './plane';
import { WAYS, type Way, type WayName } from './ways';

/** Metres from an old corner within which a new street ends at the corner instead of just beside it. */
const SAME_CORNER = 18;
/** Metres from the end of a street to the way that it can't join. */
const DEAD_END = 16;
const SHORTEST = 45;

/** The path with its ends moved to old corners nearby. */
export function meetCorners(network: Network<Way>, land: readonly Point[], path: Point[]): Point[] {
  const meet = (end: Point): Point => {
    const edge = network.nearestEdge(end, 2);
    const corner = edge && nearCorner(edge, end);
    return corner && distanceTo(land, corner, true) < 0.02 ? corner : end;
  };
  return path.map((point, i) => (i === 0 || i === path.length - 1 ? meet(point) : point));
}

/** The nearest node of the edge's line where other lines meet it, if one is near enough. */
function nearCorner(edge: Edge<Way>, from: Point): Node<Way> | undefined {
  const { nodes } = edge.line;
  const corners = nodes.filter((node) => node.edges.length > 2 && distance(node, from) < SAME_CORNER);
  return corners.toSorted((a, b) => distance(a, from) - distance(b, from))[0];
}

/**
 * Lays a street, which ends short of ways that it can't join, such as railways. Lays a hedge instead if the street
 * could join no way or would be very short.
 */
export function layStreet(network: Network<Way>, path: Point[], kind: WayName): void {
  const meets = (end: Point | undefined): WayName | undefined => end && network.nearestEdge(end, 2)?.line.kind.kind;
  const [start, end] = [meets(path[0]), meets(path.at(-1))];
  const isOpen = [start, end].some((other) => other && other !== 'hedge' && WAYS[other].joins);
  if (kind === 'hedge' || !isOpen || lengthOf(path) < SHORTEST) {
    network.lay(path, { kind: 'hedge' });
    return;
  }
  let street = path;
  if (start && !WAYS[start].joins) street = stopShort(network, street.toReversed()).toReversed();
  if (end && !WAYS[end].joins) street = stopShort(network, street);
  network.lay(street, { kind });
}

/** Ends the line before its last point; a hedge continues it, so that the land on both sides stays separate. */
function stopShort(network: Network<Way>, line: Point[]): Point[] {
  const kept = [...line];
  const rest: Point[] = [];
  for (let spare = DEAD_END; ;) {
    const [end, before] = [kept.pop(), kept.at(-1)];
    if (!end || !before) return [];
    rest.unshift(end);
    const piece = distance(end, before);
    if (piece > spare) {
      const last = between(end, before, spare / piece);
      network.lay([last, ...rest], { kind: 'hedge' });
      return [...kept, last];
    }
    spare -= piece;
  }
}
