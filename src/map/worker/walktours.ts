import { flatDistance } from '../earth/geo';
import { graphRadiusKm, plan } from '../walks/tours';
import { trailhead } from '../walks/trailhead';
import type { WalkingGraph } from '../walks/types';
import { buildGraph } from '../walks/walkgraph';
import { fromEach, NOT_OPEN, sourcesIn, squareAround, type MapSources } from './area';
import type { RequestOf, WalkResult } from './messages';

const LENGTHS = [200, 500, 1000, 2000, 5000];
const DETAIL_ZOOM = 17;
const MOST_BASE_TILES = 64;

/** How far the player may move, in metres, before the graph is built anew. */
const GRAPH_SERVES = 250;

/** In metres. A start this close to one that was shown earlier counts as the same. */
const SAME_START = 5;

/** Plans walking tours. Building the graph is the slow step, so the last one is kept. */
export class WalkTours {
  private readonly maps: MapSources;
  private kept?: { graph: WalkingGraph; lon: number; lat: number; maps: string; km: number };

  constructor(maps: MapSources) {
    this.maps = maps;
  }

  handleWalk(msg: Omit<RequestOf<'walk'>, 'id' | 'type'>): WalkResult {
    if (!this.maps.size) throw new Error(NOT_OPEN);
    const started = performance.now();
    const { lon, lat, start: shown, avoid, avoidMeters, day = '' } = msg;
    const lengths = msg.lengths?.length ? msg.lengths : LENGTHS;
    const graph = this.walkGraph(lon, lat, graphRadiusKm(lengths));
    const found = shown
      ? trailhead(graph, shown.lon, shown.lat, SAME_START)
      : trailhead(graph, lon, lat, msg.maxMeters, avoid, avoidMeters, msg.minMeters);
    const ms = () => Math.round(performance.now() - started);
    if (!found) return { start: null, routes: {}, ms: ms() };

    const { id, ...start } = found;
    const routes = plan(graph, id, lengths, day, avoid, avoidMeters);
    return { start, routes, ms: ms() };
  }

  private walkGraph(lon: number, lat: number, km: number): WalkingGraph {
    const maps = [...this.maps.keys()].toSorted().join(',');
    const { kept } = this;
    const serves = kept?.maps === maps && kept.km === km && flatDistance({ lon, lat }, kept) < GRAPH_SERVES;
    if (serves) return kept.graph;
    const square = squareAround(lon, lat, km);
    const ways = fromEach(sourcesIn(this.maps, square), (map) =>
      map.collect(square, DETAIL_ZOOM, MOST_BASE_TILES).ways.filter(({ tags }) => tags.highway),
    );
    const graph = buildGraph(ways, { lat0: lat });
    this.kept = { graph, lon, lat, maps, km };
    return graph;
  }
}
