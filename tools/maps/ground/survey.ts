/*
 * Turns land drawn in metres around a start point into a `Country` in degrees. Shapes and the
 * network's lines end up as the same kind of feature, but lines are first cut into pieces, so that
 * a bridge can have tags of its own. One scale for longitude, taken at the latitude of the start,
 * serves the whole map.
 */
import type { GeoBBox, LonLat } from '../../../src/map/file/types';
import type { Country, PointFeature, WayFeature } from '../country';
import type { Land, Shape } from './land';
import type { Line, Node } from './network';
import { between, cos, type Point } from './plane';
import { WAYS, type Way } from './ways';

const METRES_PER_LAT = 110_540;
const METRES_PER_LON = 111_320;

export interface CountryHeader {
  code: string;
  language: string;
  start: LonLat;
  isSea?: (place: Point) => boolean;
  /** Metres from the start to the map's edges. */
  reach: { east: number; north: number };
}

/** Turns metres around the start into degrees on the map. */
export function toCountry(land: Land, { code, language, start, reach, isSea }: CountryHeader): Country {
  const [lon, lat] = start;
  // A degree of longitude shrinks with the cosine of the latitude: at 47.05 it is about 75,850
  // metres, so 8000 metres east become about 0.1055 degrees.
  const perLon = METRES_PER_LON * cos((lat * Math.PI) / 180);
  const degrees = ({ x, y }: Point): LonLat => [round(lon + x / perLon), round(lat + y / METRES_PER_LAT)];
  const back = (place: LonLat): Point => ({ x: (place[0] - lon) * perLon, y: (place[1] - lat) * METRES_PER_LAT });
  const [west, south] = degrees({ x: -reach.east, y: -reach.north });
  const [east, north] = degrees({ x: reach.east, y: reach.north });
  const bounds: GeoBBox = { minLat: south, minLon: west, maxLat: north, maxLon: east };

  const toWay = ({ rings, ...shape }: Shape): WayFeature => ({
    ...shape,
    rings: rings.map((ring) => {
      const places = ring.map(degrees);
      // Outlines come without a repeated first point, so an area gets it here to close its ring.
      return shape.area && places[0] ? [...places, places[0]] : places;
    }),
  });
  const ways = [...land.shapes, ...land.network.lines.flatMap((line) => stretches(line, land))].map(toWay);
  const points = land.spots.map(({ at, ...spot }): PointFeature => ({ ...spot, at: degrees(at) }));
  return { code, language, start, bounds, points, ways, isSea: (place) => isSea?.(back(place)) ?? false };
}

const round = (value: number): number => Math.round(value * 1e6) / 1e6;

/** The way in pieces, each wholly on a bridge or wholly on the ground. */
function stretches({ nodes, kind }: Line<Way>, land: Land): Shape[] {
  const { kind: name, ...texts } = kind;
  const way = WAYS[name];
  if (!('tags' in way)) return [];
  const pieces: { nodes: Node<Way>[]; bridge: boolean }[] = [];
  for (const [i, to] of nodes.entries()) {
    const from = nodes[i - 1];
    if (!from) continue;
    // The middle decides for the whole piece between two nodes.
    const bridge = land.isGap(between(from, to, 0.5));
    const piece = pieces.at(-1);
    // A new piece begins with the last node of the one before, so the line has no hole where a
    // bridge starts.
    if (piece?.bridge === bridge) piece.nodes.push(to);
    else pieces.push({ nodes: [from, to], bridge });
  }
  return pieces.map((piece) => ({
    ...texts,
    rings: [piece.nodes],
    area: false,
    tags: piece.bridge ? { ...way.tags, bridge: 'yes' } : way.tags,
    ...(piece.bridge && { layer: 1 }),
  }));
}
