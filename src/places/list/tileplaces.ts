import { CONFIG } from '../../foundation/config/config';
import type { TileFeature } from '../../map/tiles/types';
import type { TileRecord } from '../../view/live';
import type { RawPlace, SurfacePatch } from '../types';
import { oncePer } from './onceper';
import { poiIndex } from './placetypes';
import { poiPoint, surfaceParts } from './surfaces';
import { tengeren } from './water';

/** What the places of a tile are read from. */
type PlaceTile = Pick<TileRecord, 'features' | 'poiFeatures'>;

/** The places in a tile. A feature that spans several tiles gives the same place in each of them. */
export const collectPois = oncePer((tile: PlaceTile): RawPlace[] => {
  if (!CONFIG.poi.enabled || !poiIndex.size) return [];
  // A buoy or a wreck out at sea is no place.
  return (tile.poiFeatures ?? tile.features).flatMap(placesOf).filter(({ lon, lat }) => !tengeren([tile], lon, lat));
});

function placesOf(feature: TileFeature): RawPlace[] {
  const { g, s, name, ref } = feature.properties;
  const type = poiIndex.get(`${g}/${s}`);
  if (!type) return [];
  const place = { type, name: name || ref || '' };

  const { surface } = CONFIG.poi;
  const parts = surface.enabled && surface.types.includes(type) ? surfaceParts(feature.geometry) : [];
  const spread = parts.flatMap((folt) => folt.pts.map(([lon, lat]) => ({ lon, lat, folt, ...place })));
  return spread.length ? spread : single(feature, place, parts[0]);
}

function single(feature: TileFeature, place: Pick<RawPlace, 'type' | 'name'>, folt?: SurfacePatch): RawPlace[] {
  const at = poiPoint(feature);
  return at ? [{ lon: at[0], lat: at[1], folt, ...place }] : [];
}
