import type { TileRecord } from '../../view/live';
import { oncePer } from './onceper';
import { boxed, inAny, polygonsOf, type BoxedPolygon } from './polygons';

type WaterTile = Pick<TileRecord, 'features'>;

const seaOf = oncePer(({ features }: WaterTile): BoxedPolygon[] =>
  features.flatMap(({ properties: { g, s }, geometry }) =>
    g === 'water' && s === 'sea' && geometry.type === 'Polygon' ? [boxed(geometry.coordinates)] : [],
  ),
);

/** Marshes can be crossed. */
const NO_INNER_WATER = ['sea', 'wetland', 'coastline'];

const innerWaterOf = oncePer(({ features }: WaterTile): BoxedPolygon[] =>
  features
    .filter(({ properties: { g, s } }) => g === 'water' && !NO_INNER_WATER.includes(s))
    .flatMap(({ geometry }) => polygonsOf(geometry).map(boxed)),
);

/** Whether a point lies on the sea of these tiles. */
export const tengeren = (tiles: readonly WaterTile[], lon: number, lat: number): boolean =>
  tiles.some((tile) => inAny(seaOf(tile), lon, lat));

/** Whether a point lies on their sea or inland water. */
export const vizen = (tiles: readonly WaterTile[], lon: number, lat: number): boolean =>
  tengeren(tiles, lon, lat) || tiles.some((tile) => inAny(innerWaterOf(tile), lon, lat));
