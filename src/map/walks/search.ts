import { Kupac } from './kupac';
import { edgesOf, other } from './nodes';
import type { WalkEdge, WalkingGraph } from './types';

/** The cheapest paths from one node to all others, indexed by node. Nodes that weren't reached cost Infinity. */
export interface PathTree {
  cost: Float64Array;
  /** The path's length in metres. The cheapest path need not be the shortest. */
  phys: Float64Array;
  /** The last edge of the path. */
  prev: (WalkEdge | undefined)[];
}

/** Searches from `s`, and doesn't continue from nodes that are more than `limit` walked metres away. */
export function dijkstra(graph: WalkingGraph, s: number, limit: number): PathTree {
  const nodes = graph.adj.length;
  const cost = new Float64Array(nodes).fill(Infinity);
  const phys = new Float64Array(nodes).fill(Infinity);
  const prev = Array.from<WalkEdge | undefined>({ length: nodes });
  const settled = new Uint8Array(nodes);
  const heap = new Kupac();
  cost[s] = 0;
  phys[s] = 0;
  heap.push(0, s);

  for (let node = heap.pop(); node !== undefined; node = heap.pop()) {
    if (settled[node]) continue;
    settled[node] = 1;
    const walked = phys[node] as number;
    if (walked > limit) continue;
    for (const edge of edgesOf(graph, node)) {
      const next = other(edge, node);
      const price = (cost[node] as number) + edge.len * edge.mult;
      if (price >= (cost[next] as number)) continue;
      cost[next] = price;
      phys[next] = walked + edge.len;
      prev[next] = edge;
      heap.push(price, next);
    }
  }
  return { cost, phys, prev };
}

/** The nodes from `s` to `t`; null if the search didn't reach `t`. */
export function ut({ prev }: PathTree, s: number, t: number): number[] | null {
  const path = [t];
  for (let node = t; node !== s; path.push(node)) {
    const edge = prev[node];
    if (!edge) return null;
    node = other(edge, node);
  }
  return path.toReversed();
}
