import { CONFIG } from '../../foundation/config/config';
import type { FeatureCategory } from '../../map/tiles/types';
import type { TileRecord } from '../../view/live';
import { METERS_PER_LAT, metersPerLon } from '../grid';
import { oncePer } from './onceper';
import { boxed, inAny, polygonsOf, type BoxedPolygon } from './polygons';

type WaterTile = Pick<TileRecord, 'features' | 'poiFeatures'>;

/** Waters that are no places themselves, so that `poiReq` must ask for them separately. */
export const PLACELESS_WATER: readonly FeatureCategory[] = ['water/riverbank'];

const seaOf = oncePer(({ features }: WaterTile): BoxedPolygon[] =>
  features.flatMap(({ properties: { g, s }, geometry }) =>
    g === 'water' && s === 'sea' && geometry.type === 'Polygon' ? [boxed(geometry.coordinates)] : [],
  ),
);

/** Not inland water: the sea is read separately, and marshes can be crossed. */
const NO_INNER_WATER = ['sea', 'wetland', 'coastline'];

const innerWaterOf = ({ features, poiFeatures }: WaterTile): BoxedPolygon[] =>
  (poiFeatures ?? features)
    .filter(({ properties: { g, s } }) => g === 'water' && !NO_INNER_WATER.includes(s))
    .flatMap(({ geometry }) => polygonsOf(geometry).map(boxed));

/** Whether a point lies on the sea of these tiles. */
export const tengeren = (tiles: readonly WaterTile[], lon: number, lat: number): boolean =>
  tiles.some((tile) => inAny(seaOf(tile), lon, lat));

const watersOf = oncePer((tile: WaterTile): BoxedPolygon[] => [...seaOf(tile), ...innerWaterOf(tile)]);

/** Whether a point lies on the sea or inland water of these tiles. */
export const vizen = (tiles: readonly WaterTile[], lon: number, lat: number): boolean =>
  tiles.some((tile) => inAny(watersOf(tile), lon, lat));

const AROUND = Array.from({ length: 32 }, (_, i) => (i * Math.PI) / 16);

/** Whether a point lies so far out on the water that nobody on the shore is near enough to use it. */
export function isOffshore(tiles: readonly WaterTile[], lon: number, lat: number): boolean {
  if (!vizen(tiles, lon, lat)) return false;
  const { nearMeters } = CONFIG.poi;
  const [east, north] = [nearMeters / metersPerLon(lat), nearMeters / METERS_PER_LAT];
  const waters = tiles.flatMap(watersOf);
  return AROUND.every((angle) => inAny(waters, lon + east * Math.cos(angle), lat + north * Math.sin(angle)));
}
