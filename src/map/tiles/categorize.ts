import type { LonLat, Tags } from '../file/types';
import type { FeatureGroup } from './types';

export const ALL_GROUPS = [
  'water',
  'roads',
  'railway',
  'buildings',
  'nature',
  'landuse',
  'boundary',
  'places',
  'poi',
  'other',
] as const satisfies readonly FeatureGroup[];

export interface PoiClass {
  group: FeatureGroup;
  subtype: string;
}

export interface WayClass extends PoiClass {
  /** Whether the tags alone make the way a surface, whatever its shape. */
  area: boolean;
}

/** A closed way with one of these tags stays a line, unless its classification says otherwise. */
const AREA_LINE_KEYS = ['highway', 'waterway', 'railway', 'barrier', 'power'];

const WILD_GROUND = new Set(['scrub', 'heath', 'grassland', 'fell', 'scree', 'bare_rock', 'sand', 'beach']);
const GREENS = new Set(['park', 'garden', 'nature_reserve']);
const GROUNDS = new Set(['parking', 'school', 'kindergarten', 'university', 'hospital']);
const RUNWAYS = new Set(['taxiway', 'runway']);

/** Classifies a way by the first rule that fits. */
export function classifyWay(tags: Tags): WayClass {
  const { natural, waterway, landuse, highway, railway, building, leisure, amenity, barrier, aeroway } = tags;

  if (natural === 'coastline') return line('water', 'coastline');
  if (natural === 'water' || waterway || landuse === 'reservoir' || landuse === 'basin' || tags.water) {
    const subtype = slug(waterway || (natural === 'water' && natural) || tags.water || natural || 'water');
    return { group: 'water', subtype, area: !waterway || waterway === 'riverbank' };
  }
  if (natural === 'wetland') return area('water', 'wetland');
  if (highway) return { group: 'roads', subtype: slug(highway), area: tags.area === 'yes' };
  if (railway) return line('railway', slug(railway));
  if (building || tags['building:part']) return area('buildings', building ? slug(building) : 'part');
  if (natural === 'wood' || landuse === 'forest') return area('nature', 'forest');
  if (natural && WILD_GROUND.has(natural)) return area('nature', slug(natural));
  if (leisure && GREENS.has(leisure)) return area('nature', slug(leisure));
  if (landuse) return area('landuse', slug(landuse));
  if (leisure) return area('landuse', slug(leisure));
  if (amenity && GROUNDS.has(amenity)) return area('landuse', slug(amenity));
  if (tags.boundary === 'administrative') return line('boundary', `admin-${tags.admin_level || 'x'}`);
  if (barrier) return line('other', `barrier-${slug(barrier)}`);
  if (aeroway) return { group: 'other', subtype: `aeroway-${slug(aeroway)}`, area: !RUNWAYS.has(aeroway) };
  if (tags.man_made) return line('other', `man_made-${slug(tags.man_made)}`);
  return line('other', 'unknown');
}

const POI_KEYS = [
  'amenity',
  'shop',
  'tourism',
  'natural',
  'place',
  'railway',
  'historic',
  'leisure',
  'man_made',
  'aeroway',
];

export function classifyPoi(tags: Tags): PoiClass {
  for (const key of POI_KEYS) {
    const value = tags[key];
    if (value) return { group: key === 'place' ? 'places' : 'poi', subtype: slug(value) };
  }
  return { group: 'poi', subtype: 'other' };
}

export function isClosed(ring: readonly LonLat[]): boolean {
  const first = ring[0];
  const last = ring.at(-1);
  return ring.length > 3 && first?.[0] === last?.[0] && first?.[1] === last?.[1];
}

/** Whether a way is drawn as a surface. */
export function wayIsArea(cls: WayClass, tags: Tags, firstRing: readonly LonLat[]): boolean {
  if (cls.area) return true;
  if (tags.natural === 'coastline' || !isClosed(firstRing)) return false;
  return !AREA_LINE_KEYS.some((key) => tags[key]);
}

function area(group: FeatureGroup, subtype: string): WayClass {
  return { group, subtype, area: true };
}

function line(group: FeatureGroup, subtype: string): WayClass {
  return { group, subtype, area: false };
}

function slug(value: string): string {
  // Most values are slugs already.
  if (/^[a-z0-9]+$/.test(value)) return value;
  return value
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}
