import { PLACE_TYPES } from '../../foundation/config/config.placetypes';
import { segmentDistanceSq } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import type { FeatureCategory, FeatureGeometry, TileFeature } from '../../map/tiles/types';
import type { TileRecord } from '../../view/live';
import { isBuried } from '../../view/tiles/buried';
import { METERS_PER_LAT, metersPerLon } from '../grid';
import { oncePer } from './onceper';
import { boxed, boxOf, inAny, inBox, polygonsOf, type Box, type BoxedPolygon } from './polygons';

const { school, kindergarten, playground } = PLACE_TYPES;

/**
 * Map features that aren't made for walkers, and those that belong to children. Trams aren't among them, since they
 * share the streets with walkers.
 */
export const OFF_LIMITS: readonly FeatureCategory[] = [
  'railway/rail',
  'railway/light-rail',
  'railway/narrow-gauge',
  'railway/subway',
  'railway/funicular',
  'roads/motorway',
  'roads/motorway-link',
  'roads/trunk',
  'roads/trunk-link',
  'other/aeroway-runway',
  'other/aeroway-taxiway',
  ...school.match,
  ...kindergarten.match,
  ...playground.match,
];

/** Metres that the game keeps from a line or a single point. */
const CLEAR = 15;

interface Shapes {
  areas: BoxedPolygon[];
  /** Each line with a box around all points that are too near to it. */
  lines: (Box & { line: LonLat[] })[];
}

type Ground = Pick<TileRecord, 'features' | 'poiFeatures'>;

const shapesOf = oncePer(({ features, poiFeatures }: Ground): Shapes => {
  const found = (poiFeatures ?? features).filter(isForbidden).map(({ geometry }) => geometry);
  return { areas: found.flatMap(polygonsOf).map(boxed), lines: found.flatMap(linesOf).map(withRoom) };
});

/** Whether the feature is off limits and not underground. */
const isForbidden = ({ properties }: TileFeature): boolean =>
  OFF_LIMITS.includes(`${properties.g}/${properties.s}`) && properties.tags?.tunnel !== 'yes' && !isBuried(properties);

function linesOf({ type, coordinates }: FeatureGeometry): LonLat[][] {
  if (type === 'Point') return [[coordinates]];
  if (type === 'LineString') return [coordinates];
  return type === 'MultiLineString' ? coordinates : [];
}

function withRoom(line: LonLat[]): Shapes['lines'][number] {
  const { minX, minY, maxX, maxY } = boxOf(line);
  const [x, y] = [CLEAR / metersPerLon(minY), CLEAR / METERS_PER_LAT];
  return { line, minX: minX - x, minY: minY - y, maxX: maxX + x, maxY: maxY + y };
}

function passes(line: readonly LonLat[], lon: number, lat: number): boolean {
  const width = metersPerLon(lat);
  return line.some(([x, y], i) => {
    const [nextX, nextY] = line[i + 1] ?? [x, y];
    const [east, north] = [(nextX - x) * width, (nextY - y) * METERS_PER_LAT];
    return segmentDistanceSq((lon - x) * width, (lat - y) * METERS_PER_LAT, east, north) < CLEAR ** 2;
  });
}

/** Whether the game must not lead players to a point, because it lies on or beside a feature that is off limits. */
export const isOffLimits = (tiles: readonly Ground[], lon: number, lat: number): boolean =>
  tiles.some((tile) => {
    const { areas, lines } = shapesOf(tile);
    return inAny(areas, lon, lat) || lines.some((way) => inBox(way, lon, lat) && passes(way.line, lon, lat));
  });
