import type { LonLat } from '../file/types';
import { distLL, jelolt } from './nodes';
import type { WalkingGraph, WalkStart } from './types';

export interface Trailhead extends WalkStart {
  /** The node of the graph. */
  id: number;
}

/**
 * The corner or street middle nearest to the player, except those too close to a place in `avoid`. `minMeters` keeps
 * the start clear of the player's own marker, unless nothing else is near enough.
 */
export function trailhead(
  graph: WalkingGraph,
  lon: number,
  lat: number,
  maxMeters = graph.opts.startMaxMeters,
  avoid?: readonly LonLat[],
  avoidMeters?: number,
  minMeters = 0,
): Trailhead | null {
  const tooClose = kerulo(graph, avoid, avoidMeters);
  const nearestFrom = (least: number): Trailhead | null => {
    let best = -1;
    let nearest = Infinity;
    for (const node of graph.cand) {
      const nodeLon = graph.lon[node] as number;
      const nodeLat = graph.lat[node] as number;
      const away = distLL(graph, lon, lat, nodeLon, nodeLat);
      if (away < least || away >= nearest || away > maxMeters || tooClose(nodeLon, nodeLat)) continue;
      nearest = away;
      best = node;
    }
    return best < 0 ? null : { id: best, ...jelolt(graph, best, { dist: Math.round(nearest) }) };
  };
  return nearestFrom(minMeters) ?? (minMeters > 0 ? nearestFrom(0) : null);
}

/** Returns a test that tells whether a position lies closer than `m` metres to one of the points in `avoid`. */
export function kerulo(
  graph: Pick<WalkingGraph, 'kx' | 'ky'>,
  avoid: readonly LonLat[] = [],
  m = 0,
): (lon: number, lat: number) => boolean {
  if (!avoid.length || !(m > 0)) return () => false;
  return (lon, lat) => avoid.some((point) => distLL(graph, lon, lat, point[0], point[1]) < m);
}
