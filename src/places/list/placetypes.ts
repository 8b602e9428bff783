import { CONFIG } from '../../foundation/config/config';
import type { PlaceTypeRow } from '../../foundation/config/config.placetypes';
import type { FeatureCategory } from '../../map/tiles/types';
import type { SiteRequest } from '../../map/worker/messages';
import type { MapPlaceType } from '../types';
import { OFF_LIMITS } from './offlimits';
import { PLACELESS_WATER } from './water';

/** The type of place that a map feature becomes, by its category. Empty until the game starts. */
export const poiIndex = new Map<FeatureCategory, MapPlaceType>();

export function initPoiTypes(): void {
  poiIndex.clear();
  for (const [type, { on, match }] of Object.entries<PlaceTypeRow>(CONFIG.poi.types)) {
    if (on) for (const cat of match) poiIndex.set(cat as FeatureCategory, type as MapPlaceType);
  }
}

/**
 * The features requested with each tile at a fixed detail, so that nothing comes or goes with the zoom: places, and the
 * ground on which the game puts no places of its own.
 */
export const poiReq = (): SiteRequest | null =>
  poiIndex.size
    ? { cats: [...new Set([...poiIndex.keys(), ...OFF_LIMITS, ...PLACELESS_WATER])], zoom: CONFIG.poi.detailZoom }
    : null;

/**
 * The points, none of them a place itself, where chests, notice boards and wells may stand; requested with each tile.
 */
export function treasureSiteReq(): SiteRequest | null {
  const { treasure, missions, well } = CONFIG;
  const wanted = [
    ...(treasure.enabled ? treasure.sites : []),
    ...(missions.enabled ? missions.cats : []),
    ...(well.enabled ? well.cats : []),
  ] as FeatureCategory[];
  const cats = [...new Set(wanted)].filter((cat) => !poiIndex.has(cat));
  return cats.length ? { cats, zoom: Math.max(treasure.sitesZoom, missions.sitesZoom, well.sitesZoom) } : null;
}
