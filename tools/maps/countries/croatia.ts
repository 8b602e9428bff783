import type { Country } from '../country';
import { drawCoast, linkIslands, ragged, SHORE_PATH } from '../ground/coast';
import type { Block, Land } from '../ground/land';
import { at, corridor, curve, distance, plus, region, points, type Point } from '../ground/plane';
import { croatianStreet } from '../names/croatian';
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

/** A fishing town on a tongue of land, with islands before it and olive groves behind. */
export function croatia(): Country {
  return build({
    code: 'hr',
    language: 'hr',
    start: [13.95, 45.2],
    reach: { east: 7000, north: 7000 },
    town: { name: 'Vjetruša', edge: TOWN_EDGE, quarters: TOWN_QUARTERS },
    roads: ROADS,
    villages: VILLAGES,
    mainStreet: 'Glavna ulica',
    streetName: croatianStreet,
    countryside: countryside({ seed: 'hr', woods: WOODS, crops: CROPS }),
    isSea,
    isUntouched,
    terrain,
    sites,
    sights: SIGHTS,
    trades: TRADES,
    monuments: MONUMENTS,
  });
}

/** From north to south, so that the land is on its left; its ends lie far beyond the map. */
const SHORE = points(
  [-9000, 42000],
  [-6000, 30000],
  [-4600, 20000],
  [-3300, 12000],
  [-2500, 8000],
  [-2900, 6200],
  [-1900, 4700],
  [-2100, 3300],
  [-1300, 2400],
  [-760, 1900],
  [-700, 1450],
  [-330, 1050],
  [-370, 700],
  [-520, 470],
  [-760, 400],
  [-970, 280],
  [-1060, 60],
  [-980, -150],
  [-760, -250],
  [-500, -220],
  [-280, -190],
  [-130, -330],
  [-80, -640],
  [-290, -920],
  [-650, -1120],
  [-930, -1400],
  [-820, -1800],
  [-330, -2050],
  [-330, -2700],
  [-1000, -3300],
  [-1500, -4200],
  [-900, -5200],
  [-1300, -6500],
  [-700, -8000],
  [200, -12000],
  [1500, -20000],
  [3500, -30000],
  [6000, -42000],
);

/** How far the shore strays from its course, in metres: little at the town's quays, more away from them. */
const wildness = (place: Point): number => Math.min(650, Math.max(12, distance(place, at(-450, 0)) * 0.7 - 650));
const MAINLAND = ragged(SHORE, wildness);

const ISLANDS = [
  points([-2700, 500], [-2450, 300], [-2000, 380], [-1800, 700], [-2050, 980], [-2500, 900]),
  points([-1950, -900], [-1820, -960], [-1720, -860], [-1800, -760], [-1930, -780]),
  points([-4300, -2500], [-3700, -3100], [-2900, -3000], [-2500, -2500], [-3000, -2100], [-3800, -2000]),
  points([-5400, 2200], [-4900, 1800], [-4200, 2100], [-4100, 2900], [-4700, 3300], [-5300, 2900]),
  points([-3300, 1900], [-3100, 1800], [-2950, 1980], [-3150, 2120]),
  points([-5900, -600], [-5600, -800], [-5300, -600], [-5500, -350]),
].map((shore) => ragged(shore, () => 170, true));

const lands = [[...MAINLAND, at(60_000, -42_000), at(60_000, 42_000)], ...ISLANDS].map(region);
const isSea = (place: Point): boolean => !lands.some((isOn) => isOn(place));

const TOWN_EDGE = points(
  [-1300, 400],
  [-1300, -300],
  [-500, -500],
  [-250, -1000],
  [300, -1250],
  [900, -1000],
  [1000, -450],
  [1350, 0],
  [1150, 650],
  [700, 1100],
  [200, 1500],
  [-450, 1400],
  [-500, 800],
);

const TOWN_QUARTERS: Plan['town']['quarters'] = [
  ['old', at(-750, 80)],
  ['core', at(-250, 60)],
  ['core', at(0, -250)],
  ['inner', at(200, 250)],
  ['inner', at(150, -650)],
  ['gardens', at(700, 0)],
  ['gardens', at(100, 900)],
  ['gardens', at(500, 600)],
  ['gardens', at(450, -950)],
  ['estate', at(950, -550)],
];

const ROADS: Plan['roads'] = {
  north: {
    kind: 'secondary',
    ref: '66',
    street: 'Istarska ulica',
    course: points([360, 60], [330, 600], [250, 1200], [-350, 2300], [-900, 3500], [-1000, 5000], [-1700, 7200]),
  },
  south: {
    kind: 'secondary',
    ref: '66',
    street: 'Put Solina',
    course: points([360, 60], [330, -500], [250, -1100], [500, -2000], [200, -3200], [-300, -4700], [300, -7200]),
  },
  east: {
    kind: 'primary',
    ref: '21',
    street: 'Kopnena cesta',
    course: points([50, 10], [360, 60], [1100, 150], [2400, 700], [4300, 500], [7200, 1400]),
  },
  hills: {
    kind: 'tertiary',
    ref: '5002',
    street: 'Put Lokve',
    course: points([330, -500], [1100, -800], [2300, -1900], [3600, -2300], [7200, -4200]),
  },
  groves: {
    kind: 'tertiary',
    ref: '5014',
    street: 'Put Maslinika',
    course: points([330, 600], [900, 1300], [2000, 2500], [2600, 4300], [4100, 7200]),
  },
  island: {
    kind: 'unclassified',
    street: '',
    course: points([-4100, -2500], [-3600, -2550], [-3100, -2480], [-2700, -2530]),
  },
  harbour: {
    kind: 'tertiary',
    street: 'Gradska ulica',
    course: points([-50, 0], [-260, 30], [-480, 60], [-740, 90], [-900, 70]),
  },
};

const VILLAGES: Village[] = [
  { name: 'Donje Soline', place: 'suburb', on: 'south', at: at(470, -1950), length: 1000, depth: 200 },
  { name: 'Kamenići', place: 'village', on: 'east', at: at(2200, 640), length: 1000, depth: 230 },
  { name: 'Suhi Dol', place: 'village', on: 'groves', at: at(1900, 2380), length: 950, depth: 210 },
  { name: 'Uvala Galeba', place: 'village', on: 'north', at: at(-350, 2300), length: 850, depth: 190 },
  { name: 'Gornja Lokva', place: 'village', on: 'hills', at: at(2500, -2000), length: 950, depth: 200 },
  { name: 'Škoj', place: 'village', on: 'island', at: at(-3350, -2520), length: 800, depth: 170 },
  { name: 'Brnjevac', place: 'village', on: 'east', at: at(5000, 700), length: 1000, depth: 210 },
  { name: 'Stari Mlini', place: 'village', on: 'groves', at: at(3000, 5200), length: 900, depth: 190 },
  { name: 'Borova Draga', place: 'village', on: 'south', at: at(-250, -4600), length: 900, depth: 180 },
  { name: 'Crljenica', place: 'village', on: 'north', at: at(-1100, 5300), length: 900, depth: 180 },
  { name: 'Orlov Krš', place: 'village', on: 'hills', at: at(5300, -3200), length: 850, depth: 190 },
];

const WOODS: Nature['woods'] = [
  [at(-500, -1600), 650],
  [at(1300, -3400), 1100],
  [at(3800, 2400), 1100],
  [at(500, 3600), 900],
  [at(5500, -1200), 1300],
  [at(5700, 4700), 1500],
  [at(3600, -5600), 1500],
  [at(1000, 6300), 1100],
];

const CROPS: Nature['crops'] = [
  [0.45, { landuse: 'vineyard' }],
  [0.1, { landuse: 'orchard' }],
  [-0.3, { landuse: 'farmland' }],
  [-0.5, { landuse: 'meadow' }],
];

const SHORES = [MAINLAND, ...ISLANDS.map((shore) => [...shore, ...shore.slice(0, 1)])];
const strips = SHORES.map((shore) => corridor(shore, SHORE_PATH - 2));
const isUntouched = (place: Point): boolean => isSea(place) || strips.some((isStrip) => isStrip(place));

const STATION = at(780, -270);
const RAILS = curve(points([7200, -1300], [4200, -700], [2200, -350], [1200, -330], [620, -300]), 50);

function terrain(land: Land, [town]: Settlement[]): void {
  const promenade = drawCoast(land, MAINLAND);
  layRoad(land, promenade, town ? [town] : [], (here) =>
    here ? { kind: 'pedestrian', name: 'Riva' } : { kind: 'path' },
  );
  for (const island of ISLANDS) land.way(drawCoast(land, island, true), 'path');
  linkIslands(land, ISLANDS, MAINLAND);
  land.way(points([-2560, 470], [-2230, 640], [-1880, 740]), 'track');
  for (const [place, reach] of BEACHES) beach(land, place, reach);
  for (const [from, to] of PIERS) land.line([from, to], { man_made: 'pier' });
  land.way(RAILS, 'rail');
  land.way(stationStreet(RAILS, STATION, -75), 'residential', 'Kolodvorska ulica');
  land.way([...SQUARE, ...SQUARE.slice(0, 1)], 'livingStreet', 'Trg ribara');
  land.way(curve([...HILL, ...HILL.slice(0, 1)], 30), 'residential', 'Podgradina');
}

const SQUARE = points([-50, 0], [-30, -42], [38, -36], [50, 10], [30, 44], [-34, 38]);

/** The lane around the fortress hill. */
const HILL = points([330, 600], [390, 480], [530, 420], [690, 450], [770, 570], [730, 710], [590, 770], [430, 730]);

const BEACHES: [Point, number][] = [
  [at(-350, 850), 150],
  [at(-420, -1010), 170],
  [at(-350, -2350), 220],
  [at(-900, 2050), 130],
];

function beach(land: Land, place: Point, reach: number): void {
  const shore = MAINLAND.filter((point) => distance(point, place) < reach);
  const inland = shore.map((point) => plus(point, at(11, 0)));
  if (shore.length > 2) land.area([...shore, ...inland.toReversed()], { natural: 'beach' });
}

const PIERS: [Point, Point][] = [
  [at(-400, -205), at(-390, -330)],
  [at(-250, -215), at(-225, -300)],
  [at(-600, -235), at(-560, -350)],
];

const sites: Plan['sites'] = (villages) => [
  { at: at(0, 0), area: 7000, fill: square('Trg ribara', fishMarket) },
  { at: at(-760, 100), area: 5000, fill: churchyard('Crkva svete Eufrazije', 44) },
  { at: at(560, 595), area: 100_000, fill: castleHill(FORTRESS) },
  { at: at(190, -190), area: 24_000, fill: park('Park pinija') },
  { at: at(850, -850), area: 24_000, fill: cemetery('Gradsko groblje', 'Kapela svetog Roka') },
  { at: at(-60, 1250), area: 12_000, fill: churchyard('Samostan svetog Franje', 48, 'monastery') },
  {
    at: at(800, 180),
    area: 22_000,
    fill: campus({ landuse: 'commercial' }, { building: 'yes', 'building:levels': 4 }),
  },
  { at: STATION, area: 20_000, fill: station(RAILS, 'Vjetruša') },
  { at: at(1650, -750), area: 150_000, fill: lake('Lokva') },
  { at: at(900, -1850), area: 70_000, fill: lake('Slano blato', 'pond') },
  ...villages.map(({ at: middle }, i) => ({
    at: plus(middle, at(40, 60)),
    area: 4000,
    fill: churchyard(`Crkva ${SAINTS[i % SAINTS.length]}`, 26),
  })),
];

function fishMarket({ middle }: Block, land: Land): void {
  land.spot(plus(middle, at(-14, -6)), { amenity: 'fountain' }, 'Fontana s dupinom');
  land.spot(plus(middle, at(17, 9)), { historic: 'memorial' }, 'Spomenik ribaru');
}

const FORTRESS = {
  hill: 'Gradina',
  castle: 'Tvrđava Vjetruša',
  chapel: 'Kapela svete Barbare',
  ruins: 'Stara kula',
  tower: 'Stražarnica',
  cave: 'Šišmiševa špilja',
  view: 'Vidikovac Gradina',
  road: 'Put Gradine',
  stairs: 'Tvrđavske stube',
};

const SAINTS = ['svetog Nikole', 'svete Lucije', 'svetog Jurja', 'svetog Martina', 'svete Ane', 'svetog Mateja'];

const SIGHTS: Plan['sights'] = [
  [at(800, 180), { amenity: 'hospital' }, 'Opća bolnica Vjetruša'],
  [at(-870, -1440), { man_made: 'lighthouse' }, 'Svjetionik Rt Galeba'],
  [at(-1830, -860), { man_made: 'lighthouse' }, 'Svjetionik Hridi'],
  [at(1250, 1050), { man_made: 'windmill' }, 'Stara vjetrenjača'],
  [at(1500, 1500), { natural: 'spring' }, 'Izvor Studenac'],
  [at(-500, -1500), { natural: 'cave_entrance' }, 'Morska špilja'],
  [at(-560, -1750), { tourism: 'viewpoint' }, 'Pogled na otoke'],
  [at(1350, -1350), { natural: 'spring' }, 'Zdenac Lokva'],
];

const TRADES: Trade[] = [
  { tags: { amenity: 'townhall' }, names: ['Gradska vijećnica'], count: 1, apart: 0, to: 130 },
  { tags: { amenity: 'theatre' }, names: ['Kazalište Vjetruša'], count: 1, apart: 0, from: 90, to: 400 },
  {
    tags: { tourism: 'museum' },
    names: ['Pomorski muzej', 'Kuća batane', 'Muzej soli'],
    count: 3,
    apart: 250,
    to: 1000,
  },
  { tags: { amenity: 'library' }, names: ['Gradska knjižnica'], count: 1, apart: 0, to: 800 },
  { tags: { amenity: 'university' }, names: ['Pomorski fakultet'], count: 1, apart: 0, from: 250, to: 900 },
  { tags: { amenity: 'police' }, names: ['Policijska postaja'], count: 1, apart: 0, from: 200, to: 900 },
  { tags: { amenity: 'fire_station' }, names: ['Vatrogasni dom'], count: 1, apart: 0, from: 300, to: 1200 },
  {
    tags: { tourism: 'attraction' },
    names: ['Sunčani sat', 'Balbijev luk', 'Stara ribarnica', 'Kapetanova kuća'],
    count: 4,
    apart: 200,
    to: 1100,
  },
  { tags: { amenity: 'cinema' }, names: ['Kino Plaža'], count: 1, apart: 0, to: 900 },
  { tags: { amenity: 'pharmacy' }, names: ['Ljekarna Centar'], count: 1, apart: 0, to: 500 },
  {
    tags: { amenity: 'pharmacy' },
    names: ['Ljekarna Kadulja', 'Ljekarna Maslina'],
    count: 5,
    apart: 450,
    from: 700,
    to: 3000,
  },
  { tags: { amenity: 'post_office' }, names: ['Pošta'], count: 4, apart: 800, to: 6000 },
  {
    tags: { amenity: 'pub' },
    names: ['Stari Mornar', 'Kod Sidra', 'Crni Galeb', 'Bura', 'Tri Vesla'],
    count: 28,
    apart: 300,
    to: 8000,
  },
  { tags: { amenity: 'cafe' }, names: ['Maestral', 'Lungomare', 'Smokva', 'Bonaca'], count: 20, apart: 230 },
  {
    tags: { amenity: 'restaurant' },
    names: ['Konoba Lampara', 'Konoba Maslina', 'Riblja Kuća'],
    count: 16,
    apart: 250,
    to: 4000,
  },
  { tags: { shop: 'bakery' }, names: ['Pekara'], count: 9, apart: 350, to: 4000 },
  { tags: { shop: 'supermarket' }, names: ['Trgovina'], count: 9, apart: 450, to: 8000 },
  { tags: { amenity: 'bank' }, names: ['Štedionica'], count: 3, apart: 250 },
  { tags: { tourism: 'hotel' }, names: ['Hotel Jadranka', 'Pansion Lavanda'], count: 6, apart: 250 },
  { tags: { historic: 'memorial', memorial: 'plaque' }, names: ['Spomen-ploča'], count: 26, apart: 140, to: 1300 },
];

const MONUMENTS: Trade[] = [
  { tags: { amenity: 'drinking_water' }, count: 22, apart: 280, to: 3500 },
  {
    tags: { amenity: 'fountain' },
    names: ['Mala česma', 'Kamena česma', 'Lavlja česma'],
    count: 10,
    apart: 230,
    to: 1300,
  },
  {
    tags: { historic: 'memorial' },
    names: ['Spomenik pomorcima', 'Kip svetog Nikole', 'Kameni križ', 'Sidro'],
    count: 45,
    apart: 200,
    to: 8000,
  },
  {
    tags: { tourism: 'artwork' },
    names: ['Djevojka s ribom', 'Galebovi', 'Stari kapetan', 'Val'],
    count: 16,
    apart: 220,
  },
  { tags: { highway: 'bus_stop' }, count: 24, apart: 300, to: 8000 },
];
