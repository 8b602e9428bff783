/*
 * Builds the map of a town named Vércsevár, fourteen smaller places and the country around them,
 * from fixed coordinates in metres with the market at the origin. The constants hold what is
 * decided beforehand: courses, places, quarters, names and trades. `hungary` gives `Land` a
 * function that picks the quarter for a place, lays the frame, river, motorway, roads and railway,
 * adds the sites, and only then calls `settle`. Sights, street names and trades follow, the trades
 * taking the land's doors and corners. At the end the land is turned into a `Country`.
 */
import type { Country, FeatureTags } from './country';
import { box } from './ground/division';
import { longhouses, ranks, rows, villas } from './ground/houses';
import { Land, type Block, type Quarter } from './ground/land';
import { campus, castleHill, cemetery, churchyard, lake, park, square, station } from './ground/landmarks';
import { frayed, hills } from './ground/noise';
import { at, beside, curve, distance, distanceTo, isInside, plus, type Point } from './ground/plane';
import { nameStreets, ribbon, road, type Settlement } from './ground/settlements';
import { survey } from './ground/survey';
import { openTrades, type Trade } from './ground/trades';
import { river } from './ground/water';
import { hungarianStreet } from './names/hungarian';

const trail = (...metres: [number, number][]): Point[] => metres.map(([x, y]) => at(x, y));

const MARKET = at(0, 0);
/**
 * Counted from the market, so the map is 16 by 14 kilometres. The river, the railway, the motorway
 * and the outer ends of the roads run a little past it, to 8200 or 7200 for instance, so that they
 * cross the frame instead of ending inside it.
 */
const REACH = { east: 8000, north: 7000 };

/**
 * Listed from north to south. The order matters, because `beside` counts left and right along the
 * course: here the left is the eastern bank.
 */
const RIVER = trail(
  [-2300, 7400], [-2600, 6100], [-1700, 5000], [-2100, 3900], [-1200, 3000], [-800, 2200], [-50, 1650], [360, 950],
  [330, 250], [470, -300], [900, -850], [1000, -1600], [1700, -2400], [1500, -3400], [2400, -4500], [2600, -5800], [3600, -7400],
);

/**
 * The first corner isn't repeated here; `hungary` appends it when it lays the ring as a way.
 */
const RING = trail(
  [360, -380], [60, -470], [-280, -420], [-500, -180], [-540, 180], [-520, 520], [-320, 800], [0, 880], [420, 900],
  [800, 660], [930, 240], [850, -210], [620, -400],
);

const TOWN_EDGE = trail(
  [-160, 1730], [-700, 1500], [-1150, 1350], [-1350, 900], [-1500, 350], [-1750, -150], [-1350, -500], [-1150, -1050],
  [-550, -1300], [-420, -1750], [0, -1700], [350, -1350], [900, -1450], [1400, -1350], [1500, -900], [1350, -500],
  [1900, -150], [1950, 350], [1500, 700], [1450, 1250], [950, 1500], [400, 1750],
);

const RAILWAY = trail(
  [-8200, 1500], [-5500, 900], [-3300, -300], [-1900, -850], [-900, -960], [-300, -980], [300, -1000], [1100, -1150],
  [2300, -1200], [4200, -300], [8200, -200],
);

const MOTORWAY = trail([-8200, -3100], [-5000, -3900], [-2000, -3700], [1000, -4000], [4000, -3600], [8200, -4300]);

/**
 * The ends of these courses fit other lines. West, east and south begin or end at corners of
 * `SQUARE`, such as [-50, 20]; northeast, southeast and north begin at corners of `RING`, such as
 * [800, 660]. A curve runs through the points it is given, so the lines meet exactly there;
 * whoever moves one of these corners has to move it in both lists.
 */
const ROADS = {
  west: { kind: 'primary', ref: '86', street: 'Vásár út', course: trail([-8200, 3300], [-5600, 3100], [-3300, 2200], [-1500, 950], [-540, 350], [-230, 110], [-50, 20]) },
  east: { kind: 'primary', ref: '86', street: 'Híd utca', course: trail([50, -5], [330, -40], [900, 50], [2300, 150], [4700, 900], [8200, 600]) },
  south: { kind: 'secondary', ref: '8402', street: 'Malom út', course: trail([-5, -45], [-60, -460], [-200, -1300], [-160, -2700], [-800, -4600], [-650, -7200]) },
  southwest: { kind: 'secondary', ref: '8417', street: 'Szőlőhegyi út', course: trail([-500, -100], [-1400, -100], [-2500, -250], [-4700, -1300], [-8200, -1500]) },
  northeast: { kind: 'tertiary', ref: '8431', street: 'Erdő út', course: trail([800, 660], [1350, 1500], [2400, 3000], [2500, 5000], [3500, 7200]) },
  southeast: { kind: 'tertiary', ref: '8433', street: 'Gát út', course: trail([850, -210], [1550, -850], [3000, -2100], [4800, -2500], [8200, -4000]) },
  north: { kind: 'tertiary', ref: '8435', street: 'Kolostor út', course: trail([-320, 800], [-700, 1400], [-1900, 2350], [-3600, 4300], [-4200, 7200]) },
} as const;

/**
 * `on` names the road whose course shapes the village. `at` does more than mark the middle: the
 * name, the church and the test for outskirts are all placed by it, so it should stay close to
 * that road.
 */
const VILLAGES: { name: string; place: Settlement['place']; on: keyof typeof ROADS; at: Point; length: number; depth: number }[] = [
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

const SQUARE = trail([-50, 20], [-42, -38], [-5, -45], [48, -40], [50, -5], [44, 42], [-20, 46]);

const WOODS: [Point, number][] = [
  [at(-1700, 3300), 1300], [at(3900, 3300), 1400], [at(-3000, -2300), 1100], [at(4700, -1200), 900], [at(-6600, 900), 1300],
  [at(6500, 5200), 1700], [at(-6500, 5900), 1500], [at(5600, -5900), 1500], [at(-5200, -5700), 1600], [at(600, 6300), 900],
];

const rough = hills('wood', 700);
/**
 * The noise lies between -1 and 1, so the edge of a wood wanders between 0.55 and 1.45 times its
 * reach: for a reach of 1000 metres, from 550 to 1450.
 */
const isWooded = (place: Point): boolean =>
  WOODS.some(([middle, reach]) => distance(middle, place) < reach * (1 + 0.45 * rough(place)));

const residential = (build: (block: Block, land: Land) => void) => (block: Block, land: Land) => {
  land.area(block.outline, { landuse: 'residential' });
  build(block, land);
};

/**
 * Gives a function instead of finished tags, so that each call draws a new height. A draw of 0.6
 * gives 4 + 2 = 6 levels; draws from 0 up to 1 give 4 to 7.
 */
const flats = (land: Land) => () => ({ building: 'apartments', 'building:levels': 4 + Math.floor(land.random() * 4) });

/**
 * How finely each quarter is divided, which way divides it and what fills its blocks. In the last
 * four the way depends on the area: in `fields`, 600,000 gives a track but 300,000 only a hedge.
 * That limit grows with the grain, from 150,000 in `outskirts` to 1,500,000 in `farFields`.
 */
const QUARTERS = {
  old: { grain: { depth: 78, length: 125, freedom: 0.9 }, street: () => 'livingStreet', fill: residential((b, l) => rows(b, l, 2)) },
  inner: { grain: { depth: 100, length: 170, freedom: 0.7 }, street: () => 'residential', fill: residential((b, l) => rows(b, l, 1.6)) },
  gardens: { grain: { depth: 105, length: 220, freedom: 0.7 }, street: () => 'residential', fill: residential((b, l) => villas(b, l, 26)) },
  estate: {
    grain: { depth: 150, length: 230, freedom: 0.3 },
    street: () => 'residential',
    fill: residential((b, l) => ranks(b, l, { width: 46, depth: 12, apart: 34, tags: flats(l) })),
  },
  works: {
    grain: { depth: 190, length: 260, freedom: 0.3 },
    street: () => 'unclassified',
    fill: (b, l) => campus({ landuse: 'industrial' }, { building: 'industrial', height: 9 }, undefined, 58)(b, l),
  },
  village: { grain: { depth: 150, length: 280, freedom: 0.6 }, street: () => 'residential', fill: residential(longhouses) },
  outskirts: { grain: { depth: 130, length: 260, freedom: 0.7 }, street: (area) => (area > 150_000 ? 'track' : 'hedge'), fill: country },
  woods: { grain: { depth: 400, length: 750, freedom: 0.8 }, street: (area) => (area > 900_000 ? 'track' : 'path'), fill: country },
  fields: { grain: { depth: 230, length: 480, freedom: 0.6 }, street: (area) => (area > 500_000 ? 'track' : 'hedge'), fill: country },
  farFields: { grain: { depth: 420, length: 850, freedom: 0.6 }, street: (area) => (area > 1_500_000 ? 'track' : 'hedge'), fill: country },
} as const satisfies Record<string, Quarter>;

const SOIL = hills('soil', 900);

/**
 * Fills a block outside the built quarters with one use, judged at its middle, so a block is never
 * half wood and half field. The slow noise gives neighbouring blocks similar soil, and the draw
 * mixes them a little: noise of 0.6 with a draw of 0.4 makes 0.8, farmland, while a draw of 0.6
 * makes 0.9, a vineyard.
 */
function country(block: Block, land: Land): void {
  if (isWooded(block.middle)) return land.area(frayed(block.outline, 22, 55), { landuse: 'forest' });
  const soil = SOIL(block.middle) + land.random() * 0.5;
  // The draw only adds, by up to 0.5. A vineyard therefore needs noise above 0.35, and a meadow
  // noise below -0.55 to begin with.
  const use = soil > 0.85 ? { landuse: 'vineyard' } : soil < -0.55 ? { landuse: 'meadow' } : { landuse: 'farmland' };
  land.area(block.outline, use);
}

/** The nearest of these decides how a block of the town is built. */
const TOWN_QUARTERS: [keyof typeof QUARTERS, Point][] = [
  ['old', at(-60, 60)], ['old', at(-150, 450)], ['old', at(-200, -200)], ['inner', at(620, 200)], ['inner', at(250, 650)], ['inner', at(-800, 150)],
  ['inner', at(-150, -700)], ['estate', at(1150, 850)], ['estate', at(700, 1200)], ['works', at(500, -1250)], ['works', at(1150, -1150)],
  ['gardens', at(-1000, 800)], ['gardens', at(0, 1300)], ['gardens', at(-1100, -400)], ['gardens', at(1500, 100)], ['gardens', at(-250, -1450)], ['gardens', at(1100, -500)],
];

export function hungary(): Country {
  const townEdge = curve(TOWN_EDGE, 60, true);
  // The first match wins, so a wood close to a village counts as outskirts. The function reads
  // `villages` and `settlements`, which are declared further down: asking it about a place outside
  // the town before both are set would throw.
  const land: Land = new Land('Vércsevár', (place) => {
    if (isInside(townEdge, place)) {
      // On a tie the later entry wins. There is no starting value, so the list must not be empty.
      const nearest = TOWN_QUARTERS.reduce((a, b) => (distance(a[1], place) < distance(b[1], place) ? a : b));
      return QUARTERS[nearest[0]];
    }
    if (villages.some(({ outline }) => isInside(outline, place))) return QUARTERS.village;
    // The first test is cheap and spares most places the walk along a whole outline. Its limit has
    // to exceed the size of the largest settlement plus 260: the town's farthest listed corner,
    // [1950, 350], is about 1981 metres from the market, which makes 2241.
    const isNear = ({ at, outline }: Settlement) => distance(at, place) < 2400 && distanceTo(outline, place, true) < 260;
    if (settlements.some(isNear)) return QUARTERS.outskirts;
    if (isWooded(place)) return QUARTERS.woods;
    return distance(place, MARKET) < 3600 ? QUARTERS.fields : QUARTERS.farFields;
  });
  // Called below without `land` in front of it, so it must not depend on `this`.
  const { random } = land;
  const town: Settlement = { name: 'Vércsevár', place: 'town', at: MARKET, outline: townEdge };
  const villages = VILLAGES.map(({ name, place, on, at, length, depth }): Settlement => {
    // The outline is made from the listed course, not from the smoothed curve that is laid as the
    // road later.
    return { name, place, at, outline: ribbon(ROADS[on].course, at, length, depth, random) };
  });
  const settlements = [town, ...villages];

  const frame = box(-REACH.east, -REACH.north, REACH.east, REACH.north);
  // Parcels are found by following lines around them, so the land at the map's edge needs this
  // line to close it.
  land.way([...frame, ...frame.slice(0, 1)], 'border');
  // Half the width swings between 10 and 20 metres. The dykes, 32 metres from the middle, thus
  // stay about 12 metres or more from the water.
  const dykes = river(land, RIVER, { name: 'Sólyom', half: (i) => 15 + 5 * Math.sin(i / 7), dyke: 32 });
  // Only the town is handed over, so a dyke becomes a named street there and stays a path
  // elsewhere, even beside a village.
  for (const [i, dyke] of dykes.entries()) {
    const quay = ['Malom sor', 'Tímár sor'][i] ?? '';
    road(land, dyke, [town], (here) => (here ? { kind: 'residential', name: quay } : { kind: 'path' }));
  }
  motorway(land);
  land.way(curve([...RING, ...RING.slice(0, 1)], 30), 'secondary', 'Körút');
  land.way([...SQUARE, ...SQUARE.slice(0, 1)], 'livingStreet', 'Fő tér');
  for (const { kind, ref, street, course } of Object.values(ROADS)) {
    // Needs an entry for each sort of settlement. In a hamlet and in open country the road has no
    // name, but it keeps its number.
    const names = { town: street, village: 'Fő utca', suburb: 'Fő utca', hamlet: undefined };
    road(land, curve(course, 45), settlements, (here) => ({ kind, ref, name: here && names[here.place] }));
  }
  // Kept in a variable because the station has to get the same curve that is laid as the line.
  const railway = curve(RAILWAY, 50);
  land.way(railway, 'rail');

  land.sites.push(
    { at: MARKET, area: 8000, fill: square('Fő tér', marketPlace) },
    { at: at(95, 95), area: 5000, fill: churchyard('Szent Mihály-templom', 46) },
    { at: at(-280, 560), area: 80_000, fill: castleHill(CASTLE) },
    { at: at(640, -80), area: 34_000, fill: park('Népliget') },
    { at: at(-700, -280), area: 16_000, fill: park('Gesztenyéskert') },
    { at: at(-1050, 1100), area: 32_000, fill: cemetery('Hegyi temető', 'Szent Anna-kápolna') },
    { at: at(-350, 1150), area: 12_000, fill: churchyard('Remete-kolostor', 52, 'monastery') },
    { at: at(1050, 350), area: 26_000, fill: campus({ landuse: 'commercial' }, { building: 'yes', 'building:levels': 4 }) },
    { at: at(-330, -920), area: 14_000, fill: station(railway, 'Vércsevár') },
    { at: at(1900, 900), area: 160_000, fill: lake('Vércse-tó') },
    { at: at(-1900, -1250), area: 110_000, fill: lake('Nádas-tó', 'pond') },
    ...villages
      .filter(({ place }) => place !== 'hamlet')
      .map(({ at: middle }, i) => ({
        at: plus(middle, at(45, 70)),
        area: 5000,
        fill: churchyard(`${SAINTS[i % SAINTS.length]}-templom`, 30),
      })),
  );
  land.settle();
  // The same point as the commercial site above; the two must move together.
  land.spot(at(1050, 350), { amenity: 'hospital' }, 'Vércsevári Kórház');
  for (const [place, tags, name] of SIGHTS) {
    land.trail(place);
    land.spot(place, tags, name);
  }

  // Streets are numbered separately in each settlement. The town starts at 0, but a village starts
  // at a random number below 150, so that villages don't all begin with the same names: a draw of
  // 0.5 gives 75, then 76 and 77. A street outside any settlement gets no name.
  const counters = new Map<Settlement, number>();
  nameStreets(land, (place, kind) => {
    const home = settlements.find(({ outline }) => isInside(outline, place));
    if (!home) return undefined;
    const next = counters.get(home) ?? (home === town ? 0 : Math.floor(random() * 150));
    counters.set(home, next + 1);
    return hungarianStreet(next, kind);
  });
  for (const { name, place, at: middle } of settlements) land.spot(middle, { place }, name);
  openTrades(land, land.doors, TRADES);
  // Monuments and bus stops stand at corners, not at the doors of houses, hence the second list.
  openTrades(land, land.corners(), MONUMENTS);
  // Longitude comes first. This is where the market lies, the point from which the metres are
  // counted.
  return survey(land, { code: 'hu', language: 'hu', start: [17.62, 47.05], reach: REACH });
}

function marketPlace({ middle }: Block, land: Land): void {
  land.spot(plus(middle, at(-16, -8)), { amenity: 'fountain' }, 'Sólyom-kút');
  land.spot(plus(middle, at(18, 10)), { historic: 'memorial' }, 'Szent Flórián-szobor');
}

/**
 * Lays only the two fences as ways that divide the land; the lanes are drawn as plain lines
 * between them.
 */
function motorway(land: Land): void {
  const line = curve(MOTORWAY, 60);
  // As wide as the fences are apart. A road that crosses both has a node at each, so the piece
  // between them has its middle in the gap and becomes a bridge. With different numbers the bridge
  // would no longer match the fences.
  land.gap(line, 26);
  for (const by of [26, -26]) land.way(beside(line, by), 'border');
  for (const by of [7, -7]) {
    const lane = beside(line, by);
    // A one-way road runs in the order of its points. The course goes from west to east, so the
    // left lane, the northern one, is turned around and leads west: traffic keeps to the right.
    land.line(by > 0 ? lane.toReversed() : lane, { highway: 'motorway', oneway: 'yes' });
  }
}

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

/**
 * Given out in turn to the villages with a church. There are thirteen of those and seven names, so
 * the eighth, Cserkeszeg, has Szent Márton again.
 */
const SAINTS = ['Szent Márton', 'Szent Katalin', 'Szent György', 'Szent Borbála', 'Szent Miklós', 'Szent Vendel', 'Szent Anna'];

const SIGHTS: [Point, FeatureTags, string][] = [
  [at(-1420, 1980), { natural: 'spring' }, 'Remete-forrás'],
  [at(-1950, 380), { man_made: 'windmill' }, 'Hegyi szélmalom'],
  [at(-1250, 2250), { natural: 'cave_entrance' }, 'Róka-lyuk'],
  [at(1750, 1650), { tourism: 'viewpoint' }, 'Tóra néző'],
  [at(-900, 2050), { natural: 'spring' }, 'Szarvas-kút'],
];

/**
 * There can be fewer names than places, as with six names for 34 pubs. Where `count` is 1, `apart`
 * is 0, since there is no second one to keep away from.
 */
const TRADES: Trade[] = [
  { tags: { amenity: 'townhall' }, names: ['Városháza'], count: 1, apart: 0, to: 120 },
  { tags: { amenity: 'theatre' }, names: ['Vércse Színház'], count: 1, apart: 0, from: 100, to: 300 },
  { tags: { tourism: 'museum' }, names: ['Tímárház Múzeum', 'Kékfestő Múzeum', 'Vasúti Gyűjtemény'], count: 3, apart: 350, to: 900 },
  { tags: { amenity: 'library' }, names: ['Városi Könyvtár', 'Fiókkönyvtár'], count: 2, apart: 700 },
  { tags: { amenity: 'university' }, names: ['Erdészeti Főiskola'], count: 1, apart: 0, from: 300, to: 800 },
  { tags: { amenity: 'police' }, names: ['Rendőrkapitányság'], count: 1, apart: 0, from: 200, to: 700 },
  { tags: { amenity: 'fire_station' }, names: ['Tűzoltóság'], count: 1, apart: 0, from: 400, to: 1100 },
  { tags: { tourism: 'attraction' }, names: ['Harangjáték', 'Bíró háza', 'Kötélverő udvar', 'Vízikerék'], count: 4, apart: 300, to: 1000 },
  { tags: { amenity: 'cinema' }, names: ['Csillag Mozi'], count: 1, apart: 0, to: 800 },
  { tags: { amenity: 'pharmacy' }, names: ['Arany Sas Gyógyszertár', 'Kígyó Patika', 'Mérleg Patika'], count: 7, apart: 500, to: 3500 },
  { tags: { amenity: 'post_office' }, names: ['Posta'], count: 5, apart: 900, to: 6000 },
  { tags: { amenity: 'pub' }, names: ['Vén Malom', 'Három Holló', 'Kerékvető', 'Fekete Kakas', 'Részeg Daru', 'Nyúlcipő'], count: 34, apart: 330, to: 9000 },
  { tags: { amenity: 'cafe' }, names: ['Tintaleves', 'Kéményseprő', 'Csipkebogyó', 'Szélkakas'], count: 22, apart: 260 },
  { tags: { amenity: 'restaurant' }, names: ['Halászcsárda', 'Diófa Vendéglő', 'Vadkan Étterem'], count: 14, apart: 320, to: 4000 },
  { tags: { shop: 'bakery' }, names: ['Pékség'], count: 12, apart: 380, to: 4000 },
  { tags: { shop: 'supermarket' }, names: ['Vegyesbolt'], count: 12, apart: 450, to: 9000 },
  { tags: { amenity: 'bank' }, names: ['Takarékpénztár'], count: 4, apart: 250 },
  { tags: { tourism: 'hotel' }, names: ['Arany Szarvas Fogadó', 'Hotel Vércse'], count: 4, apart: 300 },
  { tags: { historic: 'memorial', memorial: 'plaque' }, names: ['Emléktábla'], count: 30, apart: 160, to: 1200 },
];

/**
 * Names are optional: drinking water and bus stops have none.
 */
const MONUMENTS: Trade[] = [
  { tags: { amenity: 'drinking_water' }, count: 26, apart: 300, to: 3500 },
  { tags: { amenity: 'fountain' }, names: ['Halas-kút', 'Békás kút', 'Lányok kútja', 'Medvés kút'], count: 12, apart: 260, to: 1300 },
  { tags: { historic: 'memorial' }, names: ['Nepomuki Szent János', 'Hősi emlékmű', 'Szent Vendel', 'Pestisoszlop', 'Szent Orbán'], count: 55, apart: 220, to: 9000 },
  { tags: { tourism: 'artwork' }, names: ['Olvasó lány', 'Bronzszarvas', 'Kis halász', 'Vándor'], count: 18, apart: 240 },
  { tags: { highway: 'bus_stop' }, count: 30, apart: 300, to: 9000 },
];
