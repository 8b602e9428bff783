/** How a kind of place is found on the map and shown. */
export interface PlaceTypeRow {
  /** False: places of this type are recognised but never shown. */
  on: boolean;
  /** The pin's file in "icons/poi/". */
  icon: string;
  /** The map categories that make a feature a place of this type. */
  match: readonly string[];
  /** Shows the type's name instead of the place's own, which would say nothing, such as the name of a chain. */
  plainName?: true;
  /** Places of this type are made by the game itself, never taken from the map. */
  virtual?: true;
}

/** Every kind of place. A map category belongs to one type at most. */
export const PLACE_TYPES = {
  church: {
    on: true,
    icon: 'church.png',
    match: ['buildings/church', 'buildings/cathedral', 'poi/place-of-worship'],
  },
  chapel: { on: true, icon: 'chapel.png', match: ['buildings/chapel'] },
  cemetery: { on: true, icon: 'cemetery.png', match: ['landuse/cemetery', 'poi/grave-yard'] },
  forest: { on: true, icon: 'forest.png', match: ['nature/forest', 'nature/wood', 'landuse/forest'] },
  farmland: { on: true, icon: 'farmland.png', match: ['landuse/farmland', 'landuse/orchard', 'landuse/vineyard'] },
  spring: { on: true, icon: 'spring.png', match: ['poi/spring'] },
  lake: {
    on: true,
    icon: 'lake.png',
    match: ['water/water', 'water/reservoir', 'water/basin', 'landuse/reservoir'],
  },
  pharmacy: { on: true, icon: 'pharmacy.png', match: ['poi/pharmacy'], plainName: true },
  monastery: { on: true, icon: 'monastery.png', match: ['buildings/monastery', 'buildings/mosque', 'poi/monastery'] },
  // A location-based game must not attract adult strangers to places for children. It puts no chests, wells or forage
  // points there either.
  school: { on: false, icon: 'school.png', match: ['poi/school', 'landuse/school', 'buildings/school'] },
  kindergarten: {
    on: false,
    icon: 'kindergarten.png',
    match: ['poi/kindergarten', 'landuse/kindergarten', 'buildings/kindergarten'],
  },
  university: {
    on: true,
    icon: 'university.png',
    match: ['poi/university', 'poi/college', 'landuse/university', 'buildings/university'],
  },
  library: { on: true, icon: 'library.png', match: ['poi/library'] },
  hospital: { on: true, icon: 'hospital.png', match: ['poi/hospital', 'landuse/hospital', 'buildings/hospital'] },
  police: { on: true, icon: 'police.png', match: ['poi/police'] },
  fireStation: { on: true, icon: 'fireStation.png', match: ['poi/fire-station', 'buildings/fire-station'] },
  townhall: { on: true, icon: 'townhall.png', match: ['poi/townhall'] },
  // Notice boards stand at post offices and inns, so these aren't shown as places themselves.
  postOffice: { on: false, icon: 'postOffice.png', match: ['poi/post-office'] },
  restaurant: { on: false, icon: 'restaurant.png', match: ['poi/restaurant', 'poi/fast-food'] },
  cafe: { on: false, icon: 'cafe.png', match: ['poi/cafe'] },
  pub: { on: false, icon: 'pub.png', match: ['poi/pub', 'poi/bar'] },
  shop: {
    on: false,
    icon: 'shop.png',
    match: ['poi/supermarket', 'poi/bakery', 'poi/mall', 'poi/hairdresser', 'poi/laundry', 'poi/bicycle'],
  },
  bank: { on: false, icon: 'bank.png', match: ['poi/bank', 'poi/atm'] },
  fuel: { on: false, icon: 'fuel.png', match: ['poi/fuel', 'poi/charging-station'] },
  hotel: { on: false, icon: 'hotel.png', match: ['poi/hotel', 'poi/hostel', 'poi/camp-site'] },
  castle: { on: true, icon: 'castle.png', match: ['poi/castle', 'buildings/castle'] },
  ruins: { on: true, icon: 'ruins.png', match: ['buildings/ruins'] },
  // Treasure chests may stand at memorials.
  monument: { on: false, icon: 'monument.png', match: ['poi/monument', 'poi/memorial'] },
  museum: { on: true, icon: 'museum.png', match: ['poi/museum', 'buildings/museum'] },
  attraction: { on: true, icon: 'attraction.png', match: ['poi/attraction'] },
  viewpoint: { on: true, icon: 'viewpoint.png', match: ['poi/viewpoint'] },
  theatre: { on: true, icon: 'theatre.png', match: ['poi/theatre', 'poi/cinema'] },
  playground: { on: false, icon: 'playground.png', match: ['poi/playground', 'landuse/playground'] },
  sports: {
    on: false,
    icon: 'sports.png',
    match: ['landuse/pitch', 'landuse/sports-centre', 'landuse/stadium', 'landuse/track'],
  },
  park: { on: true, icon: 'park.png', match: ['nature/park', 'nature/garden', 'landuse/park'] },
  station: { on: true, icon: 'station.png', match: ['poi/station', 'poi/halt'] },
  busStop: { on: false, icon: 'busStop.png', match: ['poi/bus-stop', 'poi/tram-stop', 'poi/bus-station'] },
  airport: { on: false, icon: 'airport.png', match: ['poi/aerodrome', 'poi/helipad'] },
  parking: { on: false, icon: 'parking.png', match: ['poi/parking', 'landuse/parking'] },
  peak: { on: true, icon: 'peak.png', match: ['poi/peak'] },
  cave: { on: true, icon: 'cave.png', match: ['poi/cave-entrance'] },
  tower: { on: true, icon: 'tower.png', match: ['poi/tower', 'buildings/tower'] },
  windmill: { on: true, icon: 'windmill.png', match: ['poi/windmill', 'poi/generator'] },
  lighthouse: { on: true, icon: 'lighthouse.png', match: ['poi/lighthouse'] },
  wetland: { on: true, icon: 'wetland.png', match: ['water/wetland'] },
  drinkingWater: { on: false, icon: 'drinkingWater.png', match: ['poi/drinking-water', 'poi/fountain'] },
  bench: { on: false, icon: 'bench.png', match: ['poi/bench', 'poi/shelter'] },
  toilets: { on: false, icon: 'toilets.png', match: ['poi/toilets'] },
  recycling: { on: false, icon: 'recycling.png', match: ['poi/recycling', 'poi/post-box'] },
  forage: { on: true, icon: 'forage.png', match: [], plainName: true, virtual: true },
  treasure: { on: true, icon: 'treasure.webp', match: [], plainName: true, virtual: true },
  board: { on: true, icon: 'kuldetes.png', match: [], virtual: true },
  tour: { on: true, icon: 'tour.png', match: [], virtual: true },
  well: { on: true, icon: 'well.png', match: [], virtual: true },
} as const satisfies Record<string, PlaceTypeRow>;

export type PlaceType = keyof typeof PLACE_TYPES;
