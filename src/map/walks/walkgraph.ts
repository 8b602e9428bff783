import { R_LAT, R_LON } from '../earth/geo';
import type { LonLat, MapWay } from '../file/types';
import { jeloltek } from './candidates';
import { NodeFinder } from './nodefinder';
import { dist, edgesOf, other } from './nodes';
import type { WalkEdge, WalkingGraph, WalkOptions } from './types';

/** The walkable kinds of `highway` and what a metre on them costs. */
export const COST: ReadonlyMap<string, number> = new Map([
  ['footway', 1],
  ['pedestrian', 1],
  ['living_street', 1],
  ['residential', 1],
  ['path', 1.1],
  ['unclassified', 1.1],
  ['track', 1.2],
  ['service', 1.2],
  ['road', 1.2],
  ['bridleway', 1.3],
  ['tertiary', 1.3],
  ['steps', 1.4],
  ['cycleway', 1.4],
  ['tertiary_link', 1.5],
  ['secondary', 1.7],
  ['secondary_link', 1.9],
  ['primary', 2.2],
  ['primary_link', 2.4],
]);

/** The kinds of `highway` that have corners and sections, where a tour may start or end. */
export const STREET: ReadonlySet<string> = new Set([
  'residential',
  'living_street',
  'pedestrian',
  'unclassified',
  'tertiary',
  'secondary',
  'primary',
]);

export const DEFAULTS: Readonly<WalkOptions> = {
  midMin: 60,
  dirDeg: 25,
  dirMeters: 8,
  turnDeg: 50,
  tolerance: 0.1,
  minStraight: 0.4,
  spacing: 120,
  maxPoints: 400,
  startMaxMeters: 300,
};

export interface GraphOptions extends Partial<WalkOptions> {
  /** The latitude for which distances are computed; by default, that of the first walkable way. */
  lat0?: number;
}

type Surface = Pick<WalkEdge, 'mult' | 'street' | 'name'>;

/** Joins the walkable ways into one network and marks on it where a tour may start or end. */
export function buildGraph(ways: readonly MapWay[], options: GraphOptions = {}): WalkingGraph {
  const { lat0, ...opts } = options;
  const walkable = ways.flatMap((way) => {
    const surface = surfaceOf(way);
    const rings = way.geometry.flat().filter((ring) => ring.length > 1);
    return surface && rings.length ? [{ surface, rings }] : [];
  });
  const latitude = lat0 ?? walkable[0]?.rings[0]?.[0]?.[1] ?? 0;
  const graph: WalkingGraph = {
    lon: [],
    lat: [],
    adj: [],
    kx: walkable.length ? R_LON * Math.cos((latitude * Math.PI) / 180) : R_LON,
    ky: R_LAT,
    opts: { ...DEFAULTS, ...opts },
    cand: [],
    kind: [],
  };
  const lines = walkable.flatMap(({ rings }) => rings);
  const finder = new NodeFinder(
    graph,
    lines.reduce((sum, line) => sum + line.length, 0),
  );
  for (const { surface, rings } of walkable) for (const ring of rings) addLine(graph, finder, ring, surface);
  jeloltek(graph);
  return graph;
}

/** The kinds of `highway` whose tunnels are free of cars. */
const CAR_FREE = ['footway', 'pedestrian', 'path', 'steps'];
const CLOSED = ['no', 'private'];

/** Returns null for ways that aren't open to walkers. */
function surfaceOf({ tags, layer, name }: MapWay): Surface | null {
  const highway = tags.highway ?? '';
  const mult = COST.get(highway);
  const isBelow = (layer || Number(tags.layer) || 0) < 0;
  const isRoadTunnel = tags.tunnel === 'yes' && !CAR_FREE.includes(highway);
  // The rule for walkers (`foot`) outweighs the one for everybody (`access`).
  const isClosed = CLOSED.includes(tags.foot ?? tags.access ?? '');
  if (mult === undefined || isBelow || isRoadTunnel || isClosed || tags.railway === 'platform') return null;
  return { mult, street: STREET.has(highway), name: name || tags.name || '' };
}

function addLine(graph: WalkingGraph, finder: NodeFinder, line: LonLat[], surface: Surface): void {
  let previous = -1;
  for (const point of line) {
    const node = finder.nodeAt(point[0], point[1]);
    if (previous >= 0 && node !== previous) addEdge(graph, previous, node, surface);
    previous = node;
  }
}

function addEdge(graph: WalkingGraph, a: number, b: number, surface: Surface): void {
  const known = edgesOf(graph, a).find((edge) => other(edge, a) === b);
  if (known) {
    merge(known, surface);
    return;
  }
  const { mult, street, name } = surface;
  const edge: WalkEdge = { a, b, len: dist(graph, a, b), mult, street, name };
  edgesOf(graph, a).push(edge);
  edgesOf(graph, b).push(edge);
}

/** Updates an edge with a second way between the same two nodes. */
function merge(edge: WalkEdge, { mult, street, name }: Surface): void {
  edge.mult = Math.min(edge.mult, mult);
  if (street && !edge.street) {
    edge.street = true;
    edge.name = name;
  } else {
    edge.name ||= name;
  }
}
