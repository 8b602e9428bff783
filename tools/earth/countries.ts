// Makes public/data/countries.json, the countries' borders for the game: npx tsx tools/earth/countries.ts
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { geoEquirectangular, geoStream } from 'd3-geo';
import { iso31661NumericToAlpha2 } from 'iso-3166';
import { feature } from 'topojson-client';
import type { GeometryCollection, MultiPolygon, Polygon, Topology } from 'topojson-specification';
import { MAPS } from '../../src/foundation/config/config.services';
import { DIGITS, type BordersFile, type Box, type CountryBorders } from '../../src/map/earth/countries';
import { straightened } from '../maps/file/simplify';

type Country = (Polygon | MultiPolygon) & { id?: string; properties: { name: string } };
type Atlas = Topology<{ countries: GeometryCollection<{ name: string }> }>;
type Point = [number, number];

const PRECISION = 2;
const SCALE = 10 ** PRECISION;

/** How far the simplified borders of countries without a map may stray, in hundredths of a degree. */
const COARSE = 5;
const WITH_MAP = new Set<string>([...MAPS.available, ...MAPS.discover.codes]);

/** Codes of countries that have none in the atlas; other territories without a code are left out. */
const CODES: Record<string, string> = { Kosovo: 'xk', 'N. Cyprus': 'cy', Somaliland: 'so' };

/** The Vatican's outline, to a hundredth of a degree: the atlas shows it two kilometres too far west. */
const VATICAN: Point[] = [
  [12.45, 41.9],
  [12.45, 41.91],
  [12.46, 41.91],
  [12.46, 41.9],
  [12.45, 41.9],
];

/** Moves the one line that is both the Vatican's border and the hole in Italy. */
function moveVatican({ arcs, transform }: Atlas, countries: Country[]): void {
  const vatican = countries.find(({ properties }) => properties.name === 'Vatican');
  const line = vatican?.type === 'Polygon' && vatican.arcs.length === 1 ? vatican.arcs[0] : undefined;
  const [arc] = line ?? [];
  if (!transform || arc === undefined || line?.length !== 1) throw new Error('The atlas draws the Vatican otherwise.');
  const { scale, translate } = transform;
  const grid = VATICAN.map(([lon, lat]): Point => {
    return [Math.round((lon - translate[0]) / scale[0]), Math.round((lat - translate[1]) / scale[1])];
  });
  arcs[arc < 0 ? ~arc : arc] = grid.map(([x, y], i) => [x - (grid[i - 1]?.[0] ?? 0), y - (grid[i - 1]?.[1] ?? 0)]);
}

function encodeNumber(step: number): string {
  let rest = step < 0 ? -2 * step - 1 : 2 * step;
  let text = '';
  for (; rest > 31; rest >>= 5) text += DIGITS[(rest & 31) | 32];
  return text + DIGITS[rest];
}

const encode = (ring: Point[]): string =>
  ring
    .map(([x, y], i) => {
      const [fromX, fromY] = ring[i - 1] ?? [0, 0];
      return encodeNumber(x - fromX) + encodeNumber(y - fromY);
    })
    .join('');

const plane = geoEquirectangular()
  .scale(SCALE * (180 / Math.PI))
  .translate([0, 0])
  .precision(0);

/** A country's outlines on the file's grid, cut where they cross the 180th meridian. */
function ringsOf(atlas: Atlas, country: Country): Point[][] {
  const rings: Point[][] = [];
  const drawing = plane.stream({
    polygonStart() {},
    polygonEnd() {},
    lineStart: () => void rings.push([]),
    lineEnd() {},
    point(x, y) {
      const ring = rings.at(-1);
      const [lastX, lastY] = ring?.at(-1) ?? [];
      const [lon, lat] = [Math.round(x), Math.round(-y)];
      if (lon !== lastX || lat !== lastY) ring?.push([lon, lat]);
    },
  });
  geoStream(feature(atlas, country), drawing);
  // A very small islet becomes a point or a line on the grid. The stream leaves rings open, so they are closed here.
  return rings.filter((ring) => ring.length > 2).map((ring) => [...ring, ...ring.slice(0, 1)]);
}

const pointKey = ([x, y]: Point) => `${x},${y}`;

/** The ring with fewer corners; those on the border of a country with a map are all kept. */
function coarse(ring: Point[], fixed: ReadonlySet<string>): Point[] {
  const stops = ring.flatMap((point, i) => (i === 0 || i === ring.length - 1 || fixed.has(pointKey(point)) ? i : []));
  const plain = stops.slice(1).flatMap((to, i) => straightened(ring.slice(stops[i], to + 1), COARSE).slice(1));
  return plain.length < 3 ? ring : [...ring.slice(0, 1), ...plain];
}

function bordersOf(rings: Point[][]): CountryBorders {
  const lons = rings.flat().map(([x]) => x / SCALE);
  const lats = rings.flat().map(([, y]) => y / SCALE);
  const b: Box = [Math.min(...lons), Math.min(...lats), Math.max(...lons), Math.max(...lats)];
  return { b, r: rings.map(encode) };
}

const atlas = JSON.parse(readFileSync(new URL(import.meta.resolve('world-atlas/countries-50m.json')), 'utf8')) as Atlas;
const drawn = atlas.objects.countries.geometries as Country[];
moveVatican(atlas, drawn);

const borders = new Map<string, Point[][]>();
for (const country of drawn) {
  const code = CODES[country.properties.name] ?? iso31661NumericToAlpha2[country.id ?? '']?.toLowerCase();
  if (code) borders.set(code, [...(borders.get(code) ?? []), ...ringsOf(atlas, country)]);
  else console.log(`Left out: ${country.properties.name}`);
}

const fixed = new Set([...borders].flatMap(([code, rings]) => (WITH_MAP.has(code) ? rings.flat().map(pointKey) : [])));
for (const [code, rings] of borders) {
  if (!WITH_MAP.has(code))
    borders.set(
      code,
      rings.map((ring) => coarse(ring, fixed)),
    );
}

const file: BordersFile = {
  generated: new Date().toISOString().slice(0, 10),
  source: 'Natural Earth, admin-0 countries at 1:50m, public domain',
  precision: PRECISION,
  countries: Object.fromEntries([...borders].map(([code, rings]) => [code, bordersOf(rings)])),
};
const folder = new URL('../../public/data/', import.meta.url);
mkdirSync(folder, { recursive: true });
// Each country gets a line of its own.
writeFileSync(
  new URL('countries.json', folder),
  `${JSON.stringify(file).replaceAll(/(?<=\{|\},)("\w\w":\{)/g, '\n$1')}\n`,
);
console.log(`${borders.size} countries`);
