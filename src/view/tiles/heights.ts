import type { WorldPoint } from '../../map/earth/geo';
import type { FeatureGroup } from '../../map/tiles/types';

/** The height of each layer in layer-height units, which `yScaleFor` turns into metres. */
const BASE_Y: Record<FeatureGroup, number> = {
  landuse: 0.1,
  nature: 0.25,
  water: 0.4,
  other: 0.55,
  roads: 0.7,
  railway: 1.4,
  boundary: 3,
  buildings: 0,
  poi: 0,
  places: 0,
};

/** Where roads cross, the higher rank lies on top. */
const ROAD_RANK: Partial<Record<string, number>> = {
  motorway: 9,
  trunk: 9,
  'motorway-link': 8,
  'trunk-link': 8,
  primary: 7,
  'primary-link': 7,
  secondary: 6,
  tertiary: 5,
  residential: 4,
  unclassified: 4,
  'living-street': 4,
  service: 3,
  pedestrian: 3,
  track: 2,
  cycleway: 2,
  footway: 1,
  path: 1,
  steps: 1,
};
const OTHER_ROAD = 3;
const RANK_STEP = 0.05;

/** Lifts lines above the areas of their own group, such as rivers above lakes. */
const LINE_LIFT = 0.06;
/**
 * How far a road's edges lie below the road, and a railway's ties above the railway: less than a step between road
 * ranks.
 */
export const CASING_DROP = 0.02;
export const TIE_LIFT = 0.02;
/**
 * Small differences in height that prevent flickering where features overlap, or the parts of one feature from two
 * tiles.
 */
const TILE_JITTER = 0.025;
const FEATURE_JITTER = 0.006;
/** Metres between the floors of buildings. */
export const LAYER_STEP = 4;
/**
 * Layer-height units between a bridge and what lies below it. Any higher, the tilted map would show it beside its own
 * road.
 */
export const BRIDGE_STEP = 1;

export function areaY(group: FeatureGroup): number {
  return BASE_Y[group];
}

export function lineY(group: FeatureGroup, subtype: string): number {
  if (group !== 'roads') return BASE_Y[group] + LINE_LIFT;
  return BASE_Y.roads + (ROAD_RANK[subtype] ?? OTHER_ROAD) * RANK_STEP;
}

/**
 * The length of a layer-height unit in metres. It is greater on coarse tiles, which are seen from afar. `mpp`: metres
 * per pixel.
 */
export function yScaleFor(mpp: number): number {
  return Math.min(3, Math.max(1, mpp));
}

/** A tile's own small lift, in layer-height units. */
export function jitterOf({ x, z }: WorldPoint): number {
  return ((scramble(x, z) >>> 16) & 3) * TILE_JITTER;
}

export function featureJitter(feature: number): number {
  return (feature % 8) * FEATURE_JITTER;
}

/** Half as much as for other features: with more, a road would reach the edges of the next higher rank. */
export const roadJitter = (feature: number): number => featureJitter(feature) / 2;

/** A fixed number from 0 to below 1 for a point on the ground. */
export function hash01(x: number, z: number): number {
  const h = scramble(4 * x, 4 * z);
  return ((h ^ (h >>> 16)) >>> 0) / 2 ** 32;
}

function scramble(x: number, z: number): number {
  const h = Math.imul(Math.round(x), 374_761_393) ^ Math.imul(Math.round(z), 668_265_263);
  return Math.imul(h ^ (h >>> 13), 1_274_126_177);
}
