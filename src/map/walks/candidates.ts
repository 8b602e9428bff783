import { between, edgesOf, nevei, other, streetEdges } from './nodes';
import type { WalkEdge, WalkingGraph } from './types';

const MOST_SECTION_EDGES = 5000;

/** In metres. If a mid-point would be this close to a node, the node is used instead. */
const SAME_PLACE = 1;

interface Step {
  edge: WalkEdge;
  /** The node from which the edge was entered. */
  from: number;
}

/** Marks the street corners, then the middle of each longer street section between them. */
export function jeloltek(graph: WalkingGraph): void {
  const ends = new Set<number>();
  for (let node = 0; node < graph.adj.length; node++) {
    const streets = streetEdges(graph, node);
    if (!streets.length) continue;
    const { count, turn } = iranyok(graph, node, streets);
    const isCorner = count > 2 || (count === 2 && turn >= graph.opts.turnDeg && nevei(graph, node).length === 2);
    if (isCorner) mark(graph, node, 'corner');
    if (isCorner || count !== 2) ends.add(node);
  }
  // All sections are found before the first is marked: marking cuts edges, and sections are found by their edges.
  const sections = findSections(graph, ends);
  for (const section of sections) markMiddle(graph, section);
}

function mark(graph: WalkingGraph, node: number, kind: 'corner' | 'mid'): void {
  if (graph.kind[node]) return;
  graph.kind[node] = kind;
  graph.cand.push(node);
}

/** In how many directions streets leave a node, and if in two, by how many degrees the street turns there. */
export function iranyok(
  graph: WalkingGraph,
  node: number,
  streets: readonly WalkEdge[],
): { count: number; turn: number } {
  if (streets.length < 2) return { count: streets.length, turn: 0 };
  const near = (graph.opts.dirDeg * Math.PI) / 180;
  const angles = streets.map((edge) => irany(graph, node, edge)).toSorted((a, b) => a - b);
  const groups = angles.filter((angle, i) => i === 0 || angle - (angles[i - 1] as number) > near);
  const [first = 0] = groups;
  if (groups.length > 1 && first + 2 * Math.PI - (angles.at(-1) ?? 0) <= near) groups.pop();

  const [, second] = groups;
  if (groups.length !== 2 || second === undefined) return { count: groups.length, turn: 0 };
  const between = Math.min(second - first, 2 * Math.PI - (second - first));
  return { count: 2, turn: 180 - (between * 180) / Math.PI };
}

/** The angle at which a street leaves a node, measured beyond the kinks of its first metres. */
function irany(graph: WalkingGraph, node: number, street: WalkEdge): number {
  let edge = street;
  let end = other(edge, node);
  let walked = edge.len;
  while (walked < graph.opts.dirMeters) {
    const onward = streetEdges(graph, end).filter((next) => next !== edge);
    const [next] = onward;
    // A tiny loop ends at the node where it began, which gives no direction.
    if (!next || onward.length > 1 || other(next, end) === node) break;
    edge = next;
    end = other(edge, end);
    walked += edge.len;
  }
  const x = ((graph.lon[end] as number) - (graph.lon[node] as number)) * graph.kx;
  const y = ((graph.lat[end] as number) - (graph.lat[node] as number)) * graph.ky;
  return Math.atan2(y, x);
}

/** Finds the street sections between `ends`, and leaves out those too short for a mid-point. */
function findSections(graph: WalkingGraph, ends: ReadonlySet<number>): Step[][] {
  const walked = new Set<WalkEdge>();
  const sections: Step[][] = [];
  for (const end of ends) {
    for (const edge of streetEdges(graph, end)) {
      if (walked.has(edge)) continue;
      const section = follow(graph, { edge, from: end }, ends, walked);
      if (lengthOf(section) >= graph.opts.midMin) sections.push(section);
    }
  }
  return sections;
}

/** The section that begins with the step `first`. Adds the section's edges to `walked`. */
function follow(graph: WalkingGraph, first: Step, ends: ReadonlySet<number>, walked: Set<WalkEdge>): Step[] {
  const section: Step[] = [];
  for (let step: Step | null = first; step && section.length < MOST_SECTION_EDGES;) {
    walked.add(step.edge);
    section.push(step);
    const from = other(step.edge, step.from);
    const onward = ends.has(from) ? [] : streetEdges(graph, from).filter((edge) => !walked.has(edge));
    const [edge] = onward;
    step = edge && onward.length === 1 ? { edge, from } : null;
  }
  return section;
}

function lengthOf(section: Step[]): number {
  return section.reduce((sum, { edge }) => sum + edge.len, 0);
}

function markMiddle(graph: WalkingGraph, section: Step[]): void {
  const half = lengthOf(section) / 2;
  let walked = 0;
  for (const { edge, from } of section) {
    if (walked + edge.len >= half) {
      mark(graph, nodeAlong(graph, edge, from, half - walked), 'mid');
      return;
    }
    walked += edge.len;
  }
}

/** The node at a distance along an edge. Cuts the edge there, unless one of its ends is close enough. */
function nodeAlong(graph: WalkingGraph, edge: WalkEdge, from: number, metres: number): number {
  if (metres < SAME_PLACE) return from;
  if (edge.len - metres < SAME_PLACE) return other(edge, from);
  const t = metres / edge.len;
  return vag(graph, edge, edge.a === from ? t : 1 - t);
}

/** Cuts an edge at a fraction from its `a` end and returns the new node. */
function vag(graph: WalkingGraph, edge: WalkEdge, t: number): number {
  const { lon, lat, adj, kind } = graph;
  const { a, b, len } = edge;
  const node = lon.length;
  lon.push(between(lon, a, b, t));
  lat.push(between(lat, a, b, t));
  const first = { ...edge, b: node, len: len * t };
  const second = { ...edge, a: node, len: len * (1 - t) };
  adj.push([first, second]);
  kind.push(undefined);
  replace(edgesOf(graph, a), edge, first);
  replace(edgesOf(graph, b), edge, second);
  return node;
}

function replace(edges: WalkEdge[], old: WalkEdge, by: WalkEdge): void {
  edges[edges.indexOf(old)] = by;
}
