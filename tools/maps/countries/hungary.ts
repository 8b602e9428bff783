/*
 * Lays out one country as fixed tables and hands them to `build`, which returns the finished
 * `Country`. Courses and places are in metres, with x to the east and y to the north. Several
 * tables share corners, so a point moved in one often has to be moved in another too. Two
 * functions add what the tables can't hold: `terrain` draws river, streams, rails, ring and
 * motorway onto a `Land`, and `sites` derives the list of special places from the villages. A few
 * constants are computed while the module loads, so the tables they read must stand above them.
 */
import type { Country } from '../country';
import type { Block, Land } from '../ground/land';
import { at, beside, between, curve, distance, plus, sin, points, type Point } from '../ground/plane';
import { drawRiver } from '../ground/water';
import { hungarianStreet } from '../names/hungarian';
import { countryside, type Nature } from '../town/countryside';
import {
  campus,
  castleHill,
  cemetery,
  churchyard,
  lake,
  park,
  square,
  station,
  stationStreet,
} from '../town/landmarks';
import { build, type Plan, type Village } from '../town/plan';
import { layRoad, type Settlement } from '../town/settlements';
import type { Trade } from '../town/trades';

/** An old market town between a castle hill and a river, with villages, fields and woods around. */
export function hungary(): Country {
  // The tables are read only when this runs, after the whole module has loaded, so they may stand
  // below the function. `start` is in degrees, longitude first, unlike the places in the tables.
  return build({
    code: 'hu',
    language: 'hu',
    start: [17.62, 47.05],
    reach: { east: 8000, north: 7000 },
    town: { name: 'Vércsevár', edge: TOWN_EDGE, quarters: TOWN_QUARTERS },
    roads: ROADS,
    villages: VILLAGES,
    mainStreet: 'Fő utca',
    streetName: hungarianStreet,
    countryside: countryside({ seed: 'hu', woods: WOODS, crops: CROPS }),
    terrain,
    sites,
    sights: SIGHTS,
    trades: TRADES,
    monuments: MONUMENTS,
  });
}

/**
 * Listed from north to south. Both ends, at y = 7400 and y = -7400, lie beyond the 7000 of
 * `reach`, so the river doesn't stop short of the edge.
 */
const RIVER = points(
  [-2300, 7400],
  [-2600, 6100],
  [-1700, 5000],
  [-2100, 3900],
  [-1200, 3000],
  [-800, 2200],
  [-50, 1650],
  [360, 950],
  [330, 250],
  [470, -300],
  [900, -850],
  [1000, -1600],
  [1700, -2400],
  [1500, -3400],
  [2400, -4500],
  [2600, -5800],
  [3600, -7400],
);

/**
 * The first corner isn't repeated at the end, because `terrain` closes the loop. Four corners are
 * also the first points of roads: (-500, -180) of southwest, (800, 660) of northeast, (850, -210)
 * of southeast and (-320, 800) of north. The corner (-520, 520) is shared with HILL. Change such a
 * point in both places, or the streets no longer meet.
 */
const RING = points(
  [360, -380],
  [60, -470],
  [-280, -420],
  [-500, -180],
  [-540, 180],
  [-520, 520],
  [-320, 800],
  [0, 880],
  [420, 900],
  [800, 660],
  [930, 240],
  [850, -210],
  [620, -400],
);

const TOWN_EDGE = points(
  [-160, 1730],
  [-700, 1500],
  [-1150, 1350],
  [-1350, 900],
  [-1500, 350],
  [-1750, -150],
  [-1350, -500],
  [-1150, -1050],
  [-550, -1300],
  [-420, -1750],
  [0, -1700],
  [350, -1350],
  [900, -1450],
  [1400, -1350],
  [1500, -900],
  [1350, -500],
  [1900, -150],
  [1950, 350],
  [1500, 700],
  [1450, 1250],
  [950, 1500],
  [400, 1750],
);

/**
 * The type annotation is needed: without it TypeScript would infer plain arrays of mixed strings
 * and points instead of pairs, and a misspelt kind wouldn't be noticed here.
 */
const TOWN_QUARTERS: Plan['town']['quarters'] = [
  ['core', at(-60, 60)],
  ['core', at(-150, 450)],
  ['core', at(-200, -200)],
  ['inner', at(620, 200)],
  ['inner', at(250, 650)],
  ['inner', at(-800, 150)],
  ['inner', at(-150, -700)],
  ['estate', at(1150, 850)],
  ['estate', at(700, 1200)],
  ['works', at(500, -1250)],
  ['works', at(1150, -1150)],
  ['gardens', at(-1000, 800)],
  ['gardens', at(0, 1300)],
  ['gardens', at(-1100, -400)],
  ['gardens', at(1500, 100)],
  ['gardens', at(-250, -1450)],
  ['gardens', at(1100, -500)],
];

const RAILWAY = points(
  [-8200, 1500],
  [-5500, 900],
  [-3300, -300],
  [-1900, -850],
  [-900, -960],
  [-300, -980],
  [300, -1000],
  [1100, -1150],
  [2300, -1200],
  [4200, -300],
  [8200, -200],
);

/**
 * Must run from west to east with x growing all the way. `motorway` takes the first point with a
 * greater x as the place of the bridge, and derives the driving directions from this order.
 */
const MOTORWAY = points([-8200, -3100], [-5000, -3900], [-2000, -3700], [1000, -4000], [4000, -3600], [8200, -4300]);

/**
 * The last point of each stream lies close to RIVER. The first one ends at (1290, -2030), while
 * the straight line between the river's points passes y = -1931 at that x. If the river moves
 * there, these ends have to follow.
 */
const STREAMS: [string, Point[]][] = [
  [
    'Séd',
    points(
      [-4300, -1900],
      [-3000, -1450],
      [-2300, -1700],
      [-1300, -1650],
      [-600, -2000],
      [300, -1900],
      [950, -2000],
      [1290, -2030],
    ),
  ],
  ['Remete-patak', points([-2700, 3600], [-2200, 2900], [-1500, 1900], [-950, 1700], [-500, 1780], [-230, 1830])],
  ['Ér', points([5200, 2600], [3700, 1600], [2700, 1100], [2350, 500], [2500, -500], [2100, -1500], [1500, -2060])],
];

/**
 * The keys are what `on` in VILLAGES refers to, and `south` is also read for JUNCTION. West and
 * east carry the same number and meet at the main square: west ends at its corner (-50, 20) and
 * east starts at (50, -5), so the streets around SQUARE join them. South starts at another corner,
 * (-5, -45).
 */
const ROADS: Plan['roads'] = {
  west: {
    kind: 'primary',
    ref: '86',
    street: 'Vásár út',
    course: points([-8200, 3300], [-5600, 3100], [-3300, 2200], [-1500, 950], [-540, 350], [-230, 110], [-50, 20]),
  },
  east: {
    kind: 'primary',
    ref: '86',
    street: 'Híd utca',
    course: points([50, -5], [330, -40], [900, 50], [2300, 150], [4700, 900], [8200, 600]),
  },
  south: {
    kind: 'secondary',
    ref: '8402',
    street: 'Malom út',
    course: points([-5, -45], [-60, -460], [-200, -1300], [-160, -2700], [-800, -4600], [-650, -7200]),
  },
  southwest: {
    kind: 'secondary',
    ref: '8417',
    street: 'Szőlőhegyi út',
    course: points([-500, -180], [-1400, -100], [-2500, -250], [-4700, -1300], [-8200, -1500]),
  },
  northeast: {
    kind: 'tertiary',
    ref: '8431',
    street: 'Erdő út',
    course: points([800, 660], [1350, 1500], [2400, 3000], [2500, 5000], [3500, 7200]),
  },
  southeast: {
    kind: 'tertiary',
    ref: '8433',
    street: 'Gát út',
    course: points([850, -210], [1550, -850], [3000, -2100], [4800, -2500], [8200, -4000]),
  },
  north: {
    kind: 'tertiary',
    ref: '8435',
    street: 'Kolostor út',
    course: points([-320, 800], [-700, 1400], [-1900, 2350], [-3600, 4300], [-4200, 7200]),
  },
};

/**
 * `on` is a key of ROADS and `at` lies close to that road. At x = -2500 the straight line between
 * the points of `west` passes y = 1644, and Hársberek is put at y = 1700. The order matters too,
 * since `sites` picks the saint of each church by index.
 */
const VILLAGES: Village[] = [
  { name: 'Malomszeg', place: 'suburb', on: 'east', at: at(2450, 170), length: 950, depth: 260 },
  { name: 'Hársberek', place: 'village', on: 'west', at: at(-2500, 1700), length: 1300, depth: 270 },
  { name: 'Darutelek', place: 'village', on: 'south', at: at(-170, -2500), length: 1200, depth: 230 },
  { name: 'Nyírkút', place: 'village', on: 'northeast', at: at(2000, 2400), length: 1150, depth: 250 },
  { name: 'Somosalja', place: 'village', on: 'southwest', at: at(-3500, -700), length: 1200, depth: 200 },
  { name: 'Gémesrév', place: 'village', on: 'southeast', at: at(3000, -2100), length: 1200, depth: 220 },
  { name: 'Remeteszállás', place: 'hamlet', on: 'north', at: at(-2000, 2450), length: 500, depth: 120 },
  { name: 'Felsőzsombék', place: 'village', on: 'east', at: at(5300, 900), length: 1300, depth: 230 },
  { name: 'Cserkeszeg', place: 'village', on: 'west', at: at(-5900, 3100), length: 1200, depth: 220 },
  { name: 'Rókalyuk', place: 'village', on: 'northeast', at: at(2700, 5200), length: 1100, depth: 200 },
  { name: 'Kisborókás', place: 'village', on: 'south', at: at(-750, -5500), length: 1200, depth: 210 },
  { name: 'Szilasfő', place: 'village', on: 'north', at: at(-3900, 5200), length: 1100, depth: 200 },
  { name: 'Tarkavölgy', place: 'village', on: 'southwest', at: at(-6400, -1450), length: 1100, depth: 200 },
  { name: 'Vámosfok', place: 'village', on: 'southeast', at: at(6200, -3000), length: 1100, depth: 200 },
];

/**
 * Three of these corners are the ends of the roads west, south and east. The outline encloses
 * about 7800 square metres, close to the `area` of 8000 that `sites` gives the square, so the two
 * should change together.
 */
const SQUARE = points([-50, 20], [-42, -38], [-5, -45], [48, -40], [50, -5], [44, 42], [-20, 46]);

/** The lane around the castle hill. */
const HILL = points(
  [-520, 520],
  [-490, 400],
  [-350, 350],
  [-190, 390],
  [-110, 520],
  [-160, 660],
  [-310, 710],
  [-450, 660],
);

const WOODS: Nature['woods'] = [
  [at(-1700, 3300), 1300],
  [at(3900, 3300), 1400],
  [at(-3000, -2300), 1100],
  [at(4700, -1200), 900],
  [at(-6600, 900), 1300],
  [at(6500, 5200), 1700],
  [at(-6500, 5900), 1500],
  [at(5600, -5900), 1500],
  [at(-5200, -5700), 1600],
  [at(600, 6300), 900],
];

const CROPS: Nature['crops'] = [
  [0.6, { landuse: 'vineyard' }],
  [-0.55, { landuse: 'farmland' }],
  [-0.9, { landuse: 'meadow' }],
];

/**
 * About 45 metres north of the straight line between the railway's points, on the side of the town
 * centre. The station street and the station's site both use it, so they stay together.
 */
const STATION = at(-450, -930);
/**
 * Computed once, so that the track in `terrain` and the station in `sites` work with the very same
 * points.
 */
const RAILS = curve(RAILWAY, 50);

/**
 * Only the first settlement is used, and it is taken to be the town; with an empty list the dykes
 * are laid as if there were no town.
 */
function terrain(land: Land, [town]: Settlement[]): void {
  // Half the width swings between 10 and 20 metres along the river, so the 32 of `dyke` stays
  // greater than it everywhere.
  const dykes = drawRiver(land, RIVER, { name: 'Sólyom', half: (i) => 15 + 5 * sin(i / 7), dyke: 32 });
  for (const [i, dyke] of dykes.entries()) {
    const quay = ['Malom sor', 'Tímár sor'][i] ?? '';
    // Only the town is passed on, so a dyke is a named street inside the town and a path
    // elsewhere, even where it passes a village.
    layRoad(land, dyke, town ? [town] : [], (here) => (here ? { kind: 'residential', name: quay } : { kind: 'path' }));
  }
  for (const [name, course] of STREAMS) land.way(curve(course, 35), 'stream', name);
  motorway(land);
  land.way(RAILS, 'rail');
  land.way(stationStreet(RAILS, STATION, 80), 'residential', 'Állomás utca');
  // Adding the first corner again closes the loop. `slice(0, 1)` gives a list of one, which avoids
  // the possibly undefined `RING[0]`. The square and the lane around the hill are closed in the
  // same way.
  land.way(curve([...RING, ...RING.slice(0, 1)], 30), 'secondary', 'Körút');
  land.way([...SQUARE, ...SQUARE.slice(0, 1)], 'livingStreet', 'Fő tér');
  land.way(curve([...HILL, ...HILL.slice(0, 1)], 30), 'residential', 'Várkör');
}

/**
 * This has to be a function, also because it reads CASTLE and SAINTS: they are declared further
 * down and would throw an error if read while the module loads. Each village church stands 45
 * metres east and 70 north of the village's middle, so a middle at (2450, 170) gives (2495, 240).
 */
const sites: Plan['sites'] = (villages) => [
  { at: at(0, 0), area: 8000, fill: square('Fő tér', marketPlace) },
  { at: at(95, 95), area: 5000, fill: churchyard('Szent Mihály-templom', 46) },
  { at: at(-310, 530), area: 100_000, fill: castleHill(CASTLE) },
  { at: at(640, -80), area: 34_000, fill: park('Népliget') },
  { at: at(-700, -280), area: 26_000, fill: park('Gesztenyéskert', { landuse: 'orchard' }) },
  { at: at(690, -240), area: 50_000, fill: lake('Csónakázó-tó', 'lake', 'Révész világítótornya') },
  { at: at(-1050, 1100), area: 32_000, fill: cemetery('Hegyi temető', 'Szent Anna-kápolna') },
  { at: at(-350, 1150), area: 12_000, fill: churchyard('Remete-kolostor', 52, 'monastery') },
  {
    at: at(1050, 350),
    area: 26_000,
    fill: campus({ landuse: 'commercial' }, { building: 'yes', 'building:levels': 4 }),
  },
  { at: STATION, area: 20_000, fill: station(RAILS, 'Vércsevár') },
  { at: at(1900, 900), area: 160_000, fill: lake('Vércse-tó') },
  { at: at(-1900, -1250), area: 110_000, fill: lake('Nádas-tó', 'pond') },
  ...villages.map(({ at: middle }, i) => ({
    at: plus(middle, at(45, 70)),
    area: 5000,
    fill: churchyard(`${SAINTS[i % SAINTS.length]}-templom`, 30),
  })),
];

/**
 * Both spots are offsets from the middle of the block and move along with it. They are about 38
 * metres apart, on opposite sides of the middle.
 */
function marketPlace({ middle }: Block, land: Land): void {
  land.spot(plus(middle, at(-16, -8)), { amenity: 'fountain' }, 'Sólyom-kút');
  land.spot(plus(middle, at(18, 10)), { historic: 'memorial' }, 'Szent Flórián-szobor');
}

/** Metres from the middle of the motorway to its fences and to its carriageways. */
const FENCE = 26;
/**
 * Must stay smaller than FENCE, or the carriageways would lie on or outside the borders; now 19
 * metres remain between them.
 */
const LANE = 7;

/** Two carriageways between fences, and the junction with the road to the south. */
function motorway(land: Land): void {
  const line = curve(MOTORWAY, 60);
  land.gap(line, FENCE);
  for (const by of [FENCE, -FENCE]) land.way(beside(line, by), 'border');
  const lanes = [LANE, -LANE].map((by) => beside(line, by));
  // The index links three things: lane 0 belongs to JUNCTION[0], the northern corner, and lane 1
  // to the southern one. Both lists must keep this order.
  for (const [i, lane] of lanes.entries()) {
    // Lane 0 is reversed and so leads west, while lane 1 keeps the order of MOTORWAY and leads
    // east. Only the drawn line is turned round: `lane` itself still runs from west to east, as
    // the search for the bridge needs.
    land.line(i ? lane : lane.toReversed(), { highway: 'motorway', oneway: 'yes' });
    // Each slip road joins its carriageway well away from the bridge, and the road outside the fence.
    const bridge = lane.findIndex((point) => point.x > (JUNCTION[i]?.x ?? 0));
    // A point of the curved south road, the one nearest to a place set by hand. Between its listed
    // points the motorway passes about y = -3845 at x = -545, so the place at y = -3700 is some
    // 145 metres north of it, far outside the fence.
    const onRoad = JUNCTION[i];
    for (const away of [-6, 6]) {
      // The ramp leaves the lane six points from the bridge and is bent by a point derived from
      // the lane three points away. Near the end of a lane an index can fall outside it; that
      // gives undefined, and the ramp is skipped.
      const [start, next] = [lane[bridge + away], lane[bridge + away / 2]];
      if (!start || !next || !onRoad) continue;
      // Drawn from the motorway to the road, which is right for an exit; an entry is reversed
      // below. Lane 1 leads east, so its ramp west of the bridge (-6) comes first and is the exit,
      // and the one at +6 is the entry. For lane 0, which leads west, it is the other way round.
      const ramp = curve([start, between(next, onRoad, 0.35), onRoad], 30);
      land.way(away < 0 === Boolean(i) ? ramp : ramp.toReversed(), 'slipRoad');
    }
  }
}

/** Corners of the road over the motorway, north and south of it. */
const JUNCTION = [at(-545, -3700), at(-640, -3980)].map((place) =>
  curve(ROADS.south?.course ?? [], 45).reduce((a, b) => (distance(a, place) < distance(b, place) ? a : b)),
);

/**
 * `castleHill` receives this whole object, and STRONGHOLDS reads `castle` from it while the module
 * loads, so it has to stay above that line.
 */
const CASTLE = {
  hill: 'Várhegy',
  castle: 'Vércse vára',
  chapel: 'Szent László-kápolna',
  ruins: 'Öregtorony romja',
  tower: 'Őrtorony',
  cave: 'Baglyos-barlang',
  view: 'Várfok kilátó',
  road: 'Vár út',
  stairs: 'Várlépcső',
};

/** The names of the places that a rival holds when the game begins. */
export const STRONGHOLDS = [CASTLE.castle, 'Vércse Színház'];

/**
 * Seven names serve fourteen villages: the index wraps round, so villages 0 and 7 both get Szent
 * Márton. The list must not be empty, or the remainder would be NaN and the name undefined.
 */
const SAINTS = [
  'Szent Márton',
  'Szent Katalin',
  'Szent György',
  'Szent Borbála',
  'Szent Miklós',
  'Szent Vendel',
  'Szent Anna',
];

/**
 * Some of these belong to entries in `sites` and should move with them: the hospital has exactly
 * the coordinates of the campus at (1050, 350), and the windmill stands 14 metres from the middle
 * of the orchard.
 */
const SIGHTS: Plan['sights'] = [
  [at(1050, 350), { amenity: 'hospital' }, 'Vércsevári Kórház'],
  [at(-1420, 1980), { natural: 'spring' }, 'Remete-forrás'],
  [at(-425, 440), { natural: 'spring' }, 'Várforrás'],
  [at(70, 125), { amenity: 'grave_yard' }, 'Régi sírkert'],
  [at(-690, -290), { man_made: 'windmill' }, 'Gesztenyési szélmalom'],
  [at(-1250, 2250), { natural: 'cave_entrance' }, 'Róka-lyuk'],
  [at(1750, 1650), { tourism: 'viewpoint' }, 'Tóra néző'],
  [at(-900, 2050), { natural: 'spring' }, 'Szarvas-kút'],
];

/**
 * The name of the theatre is repeated as plain text in STRONGHOLDS, so rename both together.
 * Pharmacies have two entries whose ranges don't overlap, one up to 650 and one from 700 to 3500,
 * which allows a different number and spacing in each.
 */
const TRADES: Trade[] = [
  { tags: { amenity: 'townhall' }, names: ['Városháza'], count: 1, apart: 0, to: 120 },
  { tags: { amenity: 'theatre' }, names: ['Vércse Színház'], count: 1, apart: 0, from: 100, to: 300 },
  {
    tags: { tourism: 'museum' },
    names: ['Tímárház Múzeum', 'Kékfestő Múzeum', 'Vasúti Gyűjtemény'],
    count: 3,
    apart: 350,
    to: 900,
  },
  { tags: { amenity: 'library' }, names: ['Városi Könyvtár', 'Fiókkönyvtár'], count: 2, apart: 700, to: 900 },
  { tags: { amenity: 'university' }, names: ['Erdészeti Főiskola'], count: 1, apart: 0, from: 300, to: 800 },
  { tags: { amenity: 'police' }, names: ['Rendőrkapitányság'], count: 1, apart: 0, from: 200, to: 700 },
  { tags: { amenity: 'fire_station' }, names: ['Tűzoltóság'], count: 1, apart: 0, from: 400, to: 1100 },
  {
    tags: { tourism: 'attraction' },
    names: ['Harangjáték', 'Bíró háza', 'Kötélverő udvar', 'Vízikerék'],
    count: 4,
    apart: 300,
    to: 1000,
  },
  { tags: { amenity: 'cinema' }, names: ['Csillag Mozi'], count: 1, apart: 0, to: 800 },
  { tags: { amenity: 'pharmacy' }, names: ['Kígyó Patika'], count: 2, apart: 300, to: 650 },
  {
    tags: { amenity: 'pharmacy' },
    names: ['Arany Sas Gyógyszertár', 'Mérleg Patika'],
    count: 7,
    apart: 500,
    from: 700,
    to: 3500,
  },
  { tags: { amenity: 'post_office' }, names: ['Posta'], count: 5, apart: 900, to: 6000 },
  {
    tags: { amenity: 'pub' },
    names: ['Vén Malom', 'Három Holló', 'Kerékvető', 'Fekete Kakas', 'Részeg Daru', 'Nyúlcipő'],
    count: 34,
    apart: 330,
    to: 9000,
  },
  {
    tags: { amenity: 'cafe' },
    names: ['Tintaleves', 'Kéményseprő', 'Csipkebogyó', 'Szélkakas'],
    count: 22,
    apart: 260,
  },
  {
    tags: { amenity: 'restaurant' },
    names: ['Halászcsárda', 'Diófa Vendéglő', 'Vadkan Étterem'],
    count: 14,
    apart: 320,
    to: 4000,
  },
  { tags: { shop: 'bakery' }, names: ['Pékség'], count: 12, apart: 380, to: 4000 },
  { tags: { shop: 'supermarket' }, names: ['Vegyesbolt'], count: 12, apart: 450, to: 9000 },
  { tags: { amenity: 'bank' }, names: ['Takarékpénztár'], count: 4, apart: 250 },
  { tags: { tourism: 'hotel' }, names: ['Arany Szarvas Fogadó', 'Hotel Vércse'], count: 4, apart: 300 },
  { tags: { historic: 'memorial', memorial: 'plaque' }, names: ['Emléktábla'], count: 30, apart: 160, to: 1200 },
];

/**
 * The same shape as TRADES, but handed to `build` separately. Entries without `names`, such as the
 * bus stops, carry only their tags.
 */
const MONUMENTS: Trade[] = [
  { tags: { amenity: 'drinking_water' }, count: 26, apart: 300, to: 3500 },
  {
    tags: { amenity: 'fountain' },
    names: ['Halas-kút', 'Békás kút', 'Lányok kútja', 'Medvés kút'],
    count: 12,
    apart: 260,
    to: 1300,
  },
  {
    tags: { historic: 'memorial' },
    names: ['Nepomuki Szent János', 'Hősi emlékmű', 'Szent Vendel', 'Pestisoszlop', 'Szent Orbán'],
    count: 55,
    apart: 220,
    to: 9000,
  },
  {
    tags: { tourism: 'artwork' },
    names: ['Olvasó lány', 'Bronzszarvas', 'Kis halász', 'Vándor'],
    count: 18,
    apart: 240,
  },
  { tags: { highway: 'bus_stop' }, count: 30, apart: 300, to: 9000 },
];
