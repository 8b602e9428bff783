import type { LonLat } from '../file/types';
import { egyszerusit } from './egyszerusit';
import { between, dist, jelolt, nevei, sixDecimals } from './nodes';
import { ut, type PathTree } from './search';
import type { WalkCheckpoint, WalkingGraph, WalkRoute } from './types';

/** How far, in metres, the drawn line of a long route may deviate from the route. */
const COARSEST = 32;

/** The nodes of a route, and the distance in metres from the start to each of them. */
interface Line {
  nodes: number[];
  walked: number[];
}

/** The route from `s` to `t`; null if the search didn't reach `t`. */
export function utvonal(graph: WalkingGraph, tree: PathTree, s: number, t: number, length: number): WalkRoute | null {
  const nodes = ut(tree, s, t);
  if (!nodes) return null;
  let sum = 0;
  const walked = nodes.map((node, i) => (sum += i ? dist(graph, nodes[i - 1] as number, node) : 0));
  const { checkpoints, snapped } = checkpointsOn(graph, { nodes, walked }, sum);
  return {
    length,
    dist: Math.round(sum),
    path: nodesToDraw(graph, nodes, snapped).map((node) => positionOf(graph, node)),
    checkpoints: [...checkpoints, jelolt(graph, t, { at: Math.round(sum) })],
  };
}

/**
 * Spreads checkpoints evenly and moves each to a corner or street middle if one is near. `snapped` holds the nodes that
 * were used for this.
 */
function checkpointsOn(
  graph: WalkingGraph,
  line: Line,
  length: number,
): { checkpoints: WalkCheckpoint[]; snapped: Set<number> } {
  const count = Math.max(1, Math.round(length / graph.opts.spacing));
  const gap = length / (count + 1);
  const checkpoints: WalkCheckpoint[] = [];
  const snapped = new Set<number>();
  let last = 0;
  for (let i = 1; i <= count; i++) {
    const aim = i * gap;
    const from = Math.max(aim - 0.4 * gap, last + 0.5 * gap);
    const to = Math.min(aim + 0.4 * gap, length - 0.4 * gap);
    const index = nearestMarked(graph, line, aim, from, to);
    last = line.walked[index] ?? aim;
    const node = line.nodes[index];
    if (node === undefined) {
      checkpoints.push(pointOnWay(graph, line, aim));
    } else {
      checkpoints.push(jelolt(graph, node, { at: Math.round(last) }));
      snapped.add(node);
    }
  }
  return { checkpoints, snapped };
}

/** The index of the corner or street middle nearest to `aim` between two distances, or -1. The ends don't count. */
function nearestMarked(graph: WalkingGraph, { nodes, walked }: Line, aim: number, from: number, to: number): number {
  let best = -1;
  let nearest = Infinity;
  for (let i = 1; i < nodes.length - 1; i++) {
    const at = walked[i] as number;
    if (at < from || at > to || !graph.kind[nodes[i] as number]) continue;
    if (Math.abs(at - aim) >= nearest) continue;
    nearest = Math.abs(at - aim);
    best = i;
  }
  return best;
}

function pointOnWay(graph: WalkingGraph, { nodes, walked }: Line, aim: number): WalkCheckpoint {
  const beyond = walked.findIndex((at, i) => i > 0 && at >= aim);
  const next = beyond < 0 ? nodes.length - 1 : beyond;
  const [a, b] = [nodes[next - 1] as number, nodes[next] as number];
  const start = walked[next - 1] as number;
  const t = (aim - start) / ((walked[next] as number) - start || 1e-9);
  return {
    lon: sixDecimals(between(graph.lon, a, b, t)),
    lat: sixDecimals(between(graph.lat, a, b, t)),
    kind: 'path',
    names: nevei(graph, a),
    at: Math.round(aim),
  };
}

/** The nodes to draw. If there are too many, the line is simplified. */
function nodesToDraw(graph: WalkingGraph, nodes: number[], keep: ReadonlySet<number>): number[] {
  const { maxPoints } = graph.opts;
  let drawn = nodes;
  for (let tolerance = 0.5; drawn.length > maxPoints && tolerance <= COARSEST; tolerance *= 2) {
    drawn = egyszerusit(graph, nodes, tolerance, keep);
  }
  return drawn;
}

function positionOf({ lon, lat }: WalkingGraph, node: number): LonLat {
  return [sixDecimals(lon[node] as number), sixDecimals(lat[node] as number)];
}
