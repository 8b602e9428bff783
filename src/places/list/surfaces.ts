import { CONFIG } from '../../foundation/config/config';
import type { LonLat } from '../../map/file/types';
import type { FeatureGeometry, TileFeature } from '../../map/tiles/types';
import { gridStep, METERS_PER_LAT, metersPerLon } from '../grid';
import type { SurfacePatch } from '../types';
import { boxOf, polygonsOf, rowIn } from './polygons';

/**
 * The points of the world's grid in each polygon of a surface, evenly thinned. The keys of places are made from these
 * points: adding up the steps in another way, or spreading the points better, would take places from their owners.
 */
export function surfaceParts(geometry: FeatureGeometry, step = gridStep(), max = CONFIG.poi.surface.maxPerFeature) {
  return polygonsOf(geometry).map((rings): SurfacePatch => {
    const found = gridPoints(rings, step, 4 * max);
    const stride = Math.ceil(found.length / max) || 1;
    return { rings, n: found.length, pts: found.filter((_, i) => i % stride === 0) };
  });
}

/** The grid points inside the rings, row by row from the south-west, until there are `enough`. */
function gridPoints(rings: LonLat[][], step: number, enough: number): LonLat[] {
  const { minX, minY, maxX, maxY } = boxOf(rings[0] ?? []);
  const dLat = step / METERS_PER_LAT;
  const dLon = step / metersPerLon((minY + maxY) / 2);
  const found: LonLat[] = [];
  for (let lat = Math.ceil(minY / dLat) * dLat; lat <= maxY; lat += dLat) {
    const isInside = rowIn(rings, lat);
    for (let lon = Math.ceil(minX / dLon) * dLon; lon <= maxX; lon += dLon) {
      if (!isInside(lon)) continue;
      found.push([lon, lat]);
      if (found.length === enough) return found;
    }
  }
  return found;
}

/** Where a feature stands when it is one place: at its label, else in the mean of its outer points. */
export function poiPoint({ geometry, properties }: TileFeature): LonLat | null {
  if (geometry.type === 'Point') return geometry.coordinates;
  if (properties.label) return properties.label;
  const line = outline(geometry);
  if (!line?.length) return null;
  const sum = (axis: 0 | 1) => line.reduce((total, point) => total + point[axis], 0);
  return [sum(0) / line.length, sum(1) / line.length];
}

function outline({ type, coordinates }: Exclude<FeatureGeometry, { type: 'Point' }>): LonLat[] | undefined {
  if (type === 'LineString') return coordinates;
  return type === 'MultiPolygon' ? coordinates[0]?.[0] : coordinates[0];
}
