import { segmentDistanceSq } from '../earth/geo';
import type { WalkingGraph } from './types';

/**
 * Leaves out nodes that lie within `tolerance` metres of the simplified line, but never its ends or nodes in `keep`.
 */
export function egyszerusit(
  graph: WalkingGraph,
  nodes: number[],
  tolerance: number,
  keep: ReadonlySet<number>,
): number[] {
  const last = nodes.length - 1;
  const marked = nodes.map((node, i) => i === 0 || i === last || keep.has(node));
  const xs = nodes.map((node) => (graph.lon[node] as number) * graph.kx);
  const ys = nodes.map((node) => (graph.lat[node] as number) * graph.ky);

  const splitOf = (i: number, j: number): number => {
    let split = -1;
    let farthest = tolerance;
    for (let k = i + 1; k < j; k++) {
      if (marked[k]) return k;
      const away = toSegment(xs, ys, k, i, j);
      if (away <= farthest) continue;
      farthest = away;
      split = k;
    }
    return split;
  };

  const stretches: [from: number, to: number][] = [[0, last]];
  for (let stretch = stretches.pop(); stretch; stretch = stretches.pop()) {
    const [i, j] = stretch;
    const split = splitOf(i, j);
    if (split < 0) continue;
    marked[split] = true;
    stretches.push([i, split], [split, j]);
  }
  return nodes.filter((_, i) => marked[i]);
}

/** The distance from point `k` to the segment between the points `i` and `j`. */
function toSegment(xs: number[], ys: number[], k: number, i: number, j: number): number {
  const x = xs[i] as number;
  const y = ys[i] as number;
  return Math.sqrt(
    segmentDistanceSq((xs[k] as number) - x, (ys[k] as number) - y, (xs[j] as number) - x, (ys[j] as number) - y),
  );
}
