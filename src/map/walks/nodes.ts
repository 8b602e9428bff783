import type { WalkEdge, WalkingGraph, WalkPoint } from './types';

/** The other end of an edge. */
export function other(edge: WalkEdge, node: number): number {
  return edge.a === node ? edge.b : edge.a;
}

export function edgesOf(graph: WalkingGraph, node: number): WalkEdge[] {
  return graph.adj[node] as WalkEdge[];
}

export function streetEdges(graph: WalkingGraph, node: number): readonly WalkEdge[] {
  const edges = edgesOf(graph, node);
  return edges.every(isStreet) ? edges : edges.filter(isStreet);
}

function isStreet({ street }: WalkEdge): boolean {
  return street;
}

/** Metres in a straight line, good for a few kilometres. */
export function distLL(
  { kx, ky }: Pick<WalkingGraph, 'kx' | 'ky'>,
  lon1: number,
  lat1: number,
  lon2: number,
  lat2: number,
): number {
  const x = (lon2 - lon1) * kx;
  const y = (lat2 - lat1) * ky;
  return Math.sqrt(x * x + y * y);
}

export function dist(graph: WalkingGraph, a: number, b: number): number {
  const { lon, lat } = graph;
  return distLL(graph, lon[a] as number, lat[a] as number, lon[b] as number, lat[b] as number);
}

/** A coordinate at a fraction of the way from node `a` to node `b`. */
export function between(values: number[], a: number, b: number, t: number): number {
  const from = values[a] as number;
  return from + ((values[b] as number) - from) * t;
}

/** The names of the streets that meet at a node, two at most. */
export function nevei(graph: WalkingGraph, node: number): string[] {
  const names = streetEdges(graph, node).flatMap(({ name }) => name || []);
  return [...new Set(names)].slice(0, 2);
}

export function jelolt<T extends object>(graph: WalkingGraph, node: number, extra: T): WalkPoint & T {
  return {
    lon: sixDecimals(graph.lon[node] as number),
    lat: sixDecimals(graph.lat[node] as number),
    kind: graph.kind[node] ?? 'path',
    names: nevei(graph, node),
    ...extra,
  };
}

export function sixDecimals(degrees: number): number {
  return Math.round(degrees * 1e6) / 1e6;
}
