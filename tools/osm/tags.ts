import { PLACE_TYPES } from '../../src/foundation/config/config.placetypes';
import { classifyPoi, classifyWay, type PoiClass } from '../../src/map/tiles/categorize';
import type { FeatureTags } from '../maps/country';
import { shownFrom } from '../maps/file/zooms';

type Values = Record<string, readonly string[]>;

/** The tags of points that the game reads: for places, for spots where it adds places of its own, and for names. */
// prettier-ignore
export const POINTS = {
  amenity: [
    'atm', 'bank', 'bar', 'bench', 'bus_station', 'cafe', 'charging_station', 'cinema', 'college', 'drinking_water',
    'fast_food', 'fire_station', 'fountain', 'fuel', 'grave_yard', 'hospital', 'kindergarten', 'library', 'monastery',
    'parking', 'pharmacy', 'place_of_worship', 'police', 'post_box', 'post_office', 'pub', 'recycling', 'restaurant',
    'school', 'shelter', 'theatre', 'toilets', 'townhall', 'university',
  ],
  shop: ['bakery', 'bicycle', 'hairdresser', 'laundry', 'mall', 'supermarket'],
  tourism: ['artwork', 'attraction', 'camp_site', 'hostel', 'hotel', 'museum', 'viewpoint'],
  natural: ['cave_entrance', 'peak', 'spring', 'tree'],
  place: ['city', 'hamlet', 'isolated_dwelling', 'locality', 'neighbourhood', 'suburb', 'town', 'village'],
  railway: ['halt', 'station', 'tram_stop'],
  historic: ['castle', 'memorial', 'monument'],
  leisure: ['playground'],
  man_made: ['lighthouse', 'tower', 'windmill'],
  aeroway: ['aerodrome', 'helipad'],
} as const satisfies Values;

/** The tags of ways and areas that the game draws, or that decide whether one may walk there. */
// prettier-ignore
export const WAYS = {
  highway: [
    'bridleway', 'corridor', 'cycleway', 'footway', 'living_street', 'motorway', 'motorway_link', 'path', 'pedestrian',
    'primary', 'primary_link', 'residential', 'road', 'secondary', 'secondary_link', 'service', 'steps', 'tertiary',
    'tertiary_link', 'track', 'trunk', 'trunk_link', 'unclassified', 'via_ferrata',
  ],
  railway: ['funicular', 'light_rail', 'narrow_gauge', 'platform', 'rail', 'subway', 'tram'],
  natural: [
    'bare_rock', 'beach', 'coastline', 'fell', 'grassland', 'heath', 'nosea', 'sand', 'scree', 'scrub', 'sea', 'water',
    'wetland', 'wood',
  ],
  waterway: ['canal', 'dam', 'ditch', 'drain', 'river', 'riverbank', 'stream', 'weir'],
  landuse: [
    'allotments', 'basin', 'brownfield', 'cemetery', 'commercial', 'construction', 'farmland', 'farmyard', 'forest',
    'grass', 'greenfield', 'industrial', 'landfill', 'meadow', 'military', 'orchard', 'quarry', 'railway',
    'recreation_ground', 'reservoir', 'residential', 'retail', 'village_green', 'vineyard',
  ],
  leisure: [
    'dog_park', 'garden', 'golf_course', 'marina', 'nature_reserve', 'park', 'pitch', 'playground', 'sports_centre',
    'stadium', 'swimming_pool', 'track', 'water_park',
  ],
  amenity: ['hospital', 'kindergarten', 'parking', 'school', 'university'],
  building: [
    'apartments', 'barn', 'bungalow', 'cabin', 'carport', 'castle', 'cathedral', 'chapel', 'church', 'civic',
    'commercial', 'detached', 'farm', 'farm_auxiliary', 'fire_station', 'fort', 'garage', 'garages', 'government',
    'greenhouse', 'hangar', 'hospital', 'hotel', 'house', 'hut', 'industrial', 'kindergarten', 'kiosk', 'monastery',
    'mosque', 'museum', 'office', 'palace', 'public', 'residential', 'retail', 'roof', 'ruins', 'school',
    'semidetached_house', 'service', 'shed', 'shrine', 'stable', 'supermarket', 'synagogue', 'temple', 'terrace',
    'tower', 'train_station', 'university', 'warehouse', 'yes',
  ],
  boundary: ['administrative'],
  barrier: ['city_wall', 'fence', 'hedge', 'wall'],
  aeroway: ['aerodrome', 'apron', 'helipad', 'runway', 'taxiway'],
  man_made: ['breakwater', 'groyne', 'pier'],
} as const satisfies Values;

/** Tags that add details to a way that is in the map for another tag. "%f" is any number. */
const DETAILS: Values = {
  admin_level: ['2', '4', '6', '8'],
  area: ['yes'],
  bridge: ['yes'],
  tunnel: ['yes'],
  access: ['no', 'private'],
  foot: ['no', 'private', 'yes', 'designated', 'permissive'],
  height: ['%f'],
  'building:levels': ['%f'],
};

const PLACES = new Set<string>(Object.values(PLACE_TYPES).flatMap(({ on, match }) => (on ? match : [])));
const isPlace = ({ group, subtype }: PoiClass) => PLACES.has(`${group}/${subtype}`);

/** A condition for `osmfilter`: any of the tags that pass. */
const anyOf = (tags: Values, passes: (tag: Record<string, string>) => boolean): string =>
  Object.entries(tags)
    .map(([key, values]) => [key, values.filter((value) => passes({ [key]: value }))] as const)
    .flatMap(([key, values]) => (values.length > 0 ? `${key}=${values.join(' =')}` : []))
    .join(' or ');

/** The areas whose middles are added as points, since the game makes no places from the areas themselves. */
export const AREAS = {
  // A university's buildings are spread over the town, so each is a place. A hospital's often only repeat the tag of
  // its grounds, which are a place already.
  kept: `${anyOf(POINTS, (tag) => isPlace(classifyPoi(tag)) && !isPlace(classifyWay(tag)))} or amenity=university and building=`,
  dropped: [
    anyOf({ ...WAYS, amenity: [] }, (tag) => isPlace(classifyWay(tag))),
    // The middle of a line is no place to visit: that of a heritage railway, an attraction, may lie on its tracks.
    'highway= or waterway= or aerialway= or route= or railway!=station or tourism=attraction and barrier=',
    'leisure=playground or type!=multipolygon',
  ].join(' or '),
};

/** Tells mosques, synagogues and temples from churches: to the game they are monasteries. */
export const RELIGIONS = `<?xml version="1.0" encoding="UTF-8"?>
<translations>
  <translation>
    <match mode="and">
      <tag k="amenity" v="place_of_worship"/>
      <tag k="religion" v="(?!christian).+"/>
    </match>
    <output>
      <copy-unmatched/>
      <tag k="amenity" v="monastery"/>
    </output>
  </translation>
</translations>
`;

function rows(tags: Values, attributes: (tag: FeatureTags) => string): string {
  return Object.entries(tags)
    .flatMap(([key, values]) =>
      values.map((value) => `    <osm-tag key="${key}" value="${value}" ${attributes({ [key]: value })}/>`),
    )
    .join('\n');
}

const shown = (tag: FeatureTags) => `zoom-appear="${shownFrom(tag)}"`;

/** Tells the map writer which of OpenStreetMap's tags to keep, and from which zoom on. */
export const tagFile = (): string => `<?xml version="1.0" encoding="UTF-8"?>
<tag-mapping xmlns="http://mapsforge.org/tag-mapping" default-zoom-appear="16" profile-name="kestrine">
  <pois>
${rows(POINTS, shown)}
  </pois>
  <ways>
${rows(WAYS, (tag) => (tag.building ? `${shown(tag)} label-position="true"` : shown(tag)))}
${rows(DETAILS, () => 'renderable="false"')}
  </ways>
</tag-mapping>
`;
