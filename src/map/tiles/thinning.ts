import type { MapPoi } from '../file/types';
import type { WayClass } from './categorize';
import type { Extent } from './features';
import type { FeatureGroup } from './types';

const LOWZOOM_ROADS = new Set([
  'motorway',
  'trunk',
  'primary',
  'secondary',
  'tertiary',
  'motorway-link',
  'trunk-link',
  'primary-link',
]);

const LOWZOOM_RAIL = new Set(['rail', 'light-rail', 'subway', 'tram', 'narrow-gauge']);

const MINOR_PATHS = new Set([
  'footway',
  'path',
  'steps',
  'cycleway',
  'track',
  'bridleway',
  'corridor',
  'via-ferrata',
  'pedestrian',
  'service',
]);

const IMPORTANT_POI = new Set([
  'hospital',
  'police',
  'fire_station',
  'townhall',
  'fuel',
  'pharmacy',
  'bank',
  'hotel',
  'museum',
  'attraction',
  'station',
  'halt',
  'airport',
  'aerodrome',
  'university',
  'theatre',
  'cinema',
  'place_of_worship',
  'monastery',
]);

/** The width in degrees of one pixel at a detail zoom. */
export function pixelOf(dz: number): number {
  return 360 / (256 * 2 ** dz);
}

/** Whether a detail zoom leaves out all ways of this class, regardless of their size. */
export function tooMinor({ group, subtype }: WayClass, dz: number): boolean {
  if (dz > 14) return false;
  return group === 'buildings' || group === 'other' || (group === 'roads' && MINOR_PATHS.has(subtype));
}

/** Whether a way is large enough for a detail zoom, and below zoom 14 also important enough. */
export function showsAt(dz: number, cls: WayClass, { w, h }: Extent): boolean {
  const size = Math.max(w, h) / pixelOf(dz);
  if (size < smallest(cls, dz)) return false;
  return dz > 13 || (LOWZOOM[cls.group]?.(cls.subtype, dz, size) ?? false);
}

/** The size in pixels below which a way is left out. */
function smallest({ group }: WayClass, dz: number): number {
  if (group === 'buildings' && (dz === 15 || dz === 16)) return 11;
  if (dz > 15) return 1.4;
  return dz === 15 ? 3 : 4;
}

/** What shows below detail zoom 14, by subtype, detail zoom and size in pixels. Groups not listed here don't show. */
const LOWZOOM: Partial<Record<FeatureGroup, (subtype: string, dz: number, size: number) => boolean>> = {
  roads: (subtype) => LOWZOOM_ROADS.has(subtype),
  railway: (subtype, dz) => dz >= 12 && LOWZOOM_RAIL.has(subtype),
  water: (_, _dz, size) => size > 6,
  boundary: (subtype, dz) => Number.parseInt(subtype.slice('admin-'.length), 10) <= (dz >= 12 ? 8 : 6),
  nature: (_, _dz, size) => size > 60,
  landuse: (_, _dz, size) => size > 60,
};

export function poiShowsAt(dz: number, poi: MapPoi): boolean {
  if (dz > 15) return true;
  return dz > 13 && ((dz === 15 && Boolean(poi.name)) || poiIsImportant(poi));
}

function poiIsImportant({ tags }: MapPoi): boolean {
  if (tags.place) return true;
  const { amenity, tourism, railway, aeroway, historic } = tags;
  return [amenity, tourism, railway, aeroway, historic].some((value) => value && IMPORTANT_POI.has(value));
}
