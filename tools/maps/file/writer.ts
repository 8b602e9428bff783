import type { LonLat } from '../../../src/map/file/types';
import { Bytes } from './bytes';
import type { Country, FeatureTags, PointFeature, WayFeature } from '../country';
import { simplified, type Detail } from './simplify';
import { TileGrid, type Tile } from './tilegrid';
import { shownFrom } from './zooms';

export interface Edition {
  /** The header's comment, from which the game reads the file's version. */
  comment: string;
  createdBy: string;
  /** Milliseconds since 1970. */
  created: number;
}

interface Interval extends Detail {
  /** The zoom whose tiles hold the features of all zooms from `min` to `max`. */
  base: number;
  min: number;
  max: number;
}

const INTERVALS: Interval[] = [
  { base: 5, min: 0, max: 7, leastArea: 0.02, lines: 3e-4, areas: 3e-4 },
  { base: 10, min: 8, max: 11, leastArea: 0.01, lines: 1e-4, areas: 1e-4 },
  { base: 14, min: 12, max: 21, leastArea: 0, lines: 0, areas: 4e-6 },
];

const HAS_START_POSITION = 0x40;
const HAS_START_ZOOM = 0x20;
const HAS_LANGUAGE = 0x10;
const HAS_COMMENT = 0x08;
const HAS_CREATOR = 0x04;

const HAS_NAME = 0x80;
const HAS_REF = 0x20;
const HAS_LABEL = 0x10;

const MAGIC = 'mapsforge binary OSM';
const SEA_TILE = 2 ** 39;
/** Marks a way as touching all 16 parts of its tile; the game's reader skips this field. */
const ALL_PARTS = 0xffff;
const START_ZOOM = 17;

/** A country as a map file: a header, then for each interval of zooms an index and the tiles. */
export function encodeCountry(country: Country, edition: Edition): Uint8Array {
  const tags = { points: new TagTable(country.points), ways: new TagTable(country.ways) };
  const parts = INTERVALS.map((interval) => encodeInterval(country, interval, tags));

  // The header holds positions that depend on its own size. A draft is just as long, as these fields have fixed widths.
  const headerSize = encodeHeader(country, edition, tags, parts, 0).length;
  const file = new Bytes();
  file.raw(encodeHeader(country, edition, tags, parts, headerSize).data);
  for (const part of parts) file.raw(part.data);
  return file.data;
}

interface Tables {
  points: TagTable;
  ways: TagTable;
}

function encodeHeader(country: Country, edition: Edition, tags: Tables, parts: Bytes[], headerSize: number): Bytes {
  const { bounds, start } = country;
  const body = new Bytes();
  body.u32(5); // version of the file format
  body.u64(parts.reduce((size, part) => size + part.length, headerSize));
  body.u64(edition.created);
  for (const degrees of [bounds.minLat, bounds.minLon, bounds.maxLat, bounds.maxLon]) body.s32(micro(degrees));
  body.u16(256); // side of a tile in pixels
  body.text('Mercator');
  body.u8(HAS_START_POSITION | HAS_START_ZOOM | HAS_LANGUAGE | HAS_COMMENT | HAS_CREATOR);
  body.s32(micro(start[1]));
  body.s32(micro(start[0]));
  body.u8(START_ZOOM);
  body.text(country.language);
  body.text(edition.comment);
  body.text(edition.createdBy);
  tags.points.write(body);
  tags.ways.write(body);
  body.u8(INTERVALS.length);
  let position = headerSize;
  for (const [i, { base, min, max }] of INTERVALS.entries()) {
    const size = parts[i]?.length ?? 0;
    for (const zoom of [base, min, max]) body.u8(zoom);
    body.u64(position);
    body.u64(size);
    position += size;
  }

  const header = new Bytes();
  header.raw(new TextEncoder().encode(MAGIC));
  header.u32(body.length);
  header.raw(body.data);
  return header;
}

/** The tag texts of a file, the commonest first so that their numbers stay short. */
class TagTable {
  readonly #ids: Map<string, number>;

  constructor(features: { tags: FeatureTags }[]) {
    const uses = new Map<string, number>();
    for (const { tags } of features) {
      for (const text of Object.entries(tags).map(tagText)) uses.set(text, (uses.get(text) ?? 0) + 1);
    }
    const sorted = [...uses].toSorted(([a, usesOfA], [b, usesOfB]) => usesOfB - usesOfA || (a < b ? -1 : 1));
    this.#ids = new Map(sorted.map(([text], id) => [text, id]));
  }

  write(out: Bytes): void {
    out.u16(this.#ids.size);
    for (const text of this.#ids.keys()) out.text(text);
  }

  /** Writes the ids of all tags, then the values of the numeric ones. */
  writeTagsOf({ tags, layer = 0 }: WayFeature | PointFeature, out: Bytes): void {
    const entries = Object.entries(tags);
    out.u8(((layer + 5) << 4) | entries.length);
    for (const entry of entries) out.varUnsigned(this.#ids.get(tagText(entry)) ?? 0);
    for (const [, value] of entries) {
      if (typeof value !== 'number') continue;
      if (isSmall(value)) out.u8(value);
      else out.f32(value);
    }
  }
}

const isSmall = (value: number): boolean => Number.isInteger(value) && value >= 0 && value < 128;

function tagText([key, value]: [string, string | number]): string {
  if (typeof value === 'string') return `${key}=${value}`;
  return `${key}=${isSmall(value) ? '%b' : '%f'}`;
}

function encodeInterval(country: Country, interval: Interval, tags: Tables): Bytes {
  const grid = new TileGrid(country.bounds, interval.base);
  for (const point of country.points) {
    if (shownFrom(point.tags) <= interval.max) grid.tileOf(point.at)?.points.push(point);
  }
  for (const way of country.ways) {
    if (shownFrom(way.tags) > interval.max) continue;
    const plain = simplified(way, interval);
    if (plain) for (const tile of grid.touchedBy(plain)) tile.ways.push(plain);
  }

  const index = new Bytes();
  const bodies = new Bytes();
  const indexSize = grid.tiles.length * 5;
  for (const tile of grid.tiles) {
    index.u40(indexSize + bodies.length + (isOpenSea(tile, country) ? SEA_TILE : 0));
    encodeTile(tile, interval, tags, bodies);
  }
  index.raw(bodies.data);
  return index;
}

function isOpenSea({ box, ways }: Tile, country: Country): boolean {
  const centre: LonLat = [(box.minLon + box.maxLon) / 2, (box.minLat + box.maxLat) / 2];
  return !ways.some((way) => way.tags.natural === 'coastline') && country.isSea(centre);
}

function encodeTile(tile: Tile, { min, max }: Interval, tags: Tables, out: Bytes): void {
  const rows = Array.from({ length: max - min + 1 }, (_, i) => min + i);
  const showsAt = (zoom: number) => (feature: WayFeature | PointFeature) =>
    Math.max(min, shownFrom(feature.tags)) === zoom;
  const points = rows.map((zoom) => tile.points.filter(showsAt(zoom)));
  const ways = rows.map((zoom) => tile.ways.filter(showsAt(zoom)));

  for (const row of rows.keys()) {
    out.varUnsigned(points[row]?.length ?? 0);
    out.varUnsigned(ways[row]?.length ?? 0);
  }
  const corner = { lon: tile.box.minLon * 1e6, lat: tile.box.maxLat * 1e6 };
  const pointSection = new Bytes();
  for (const point of points.flat()) encodePoint(point, corner, tags.points, pointSection);
  out.varUnsigned(pointSection.length);
  out.raw(pointSection.data);
  for (const way of ways.flat()) {
    const record = encodeWay(way, corner, tags.ways);
    out.varUnsigned(record.length);
    out.raw(record.data);
  }
}

/** The north-west corner of a tile in millionths of a degree, from which its features are measured. */
interface Corner {
  lon: number;
  lat: number;
}

/** A place relative to a tile's corner, in whole millionths: readers get it back by rounding to a millionth. */
const fromCorner = ([lon, lat]: LonLat, corner: Corner): Corner => ({
  lon: Math.round(micro(lon) - corner.lon),
  lat: Math.round(micro(lat) - corner.lat),
});

function encodePoint(point: PointFeature, corner: Corner, tags: TagTable, out: Bytes): void {
  const { lon, lat } = fromCorner(point.at, corner);
  out.varSigned(lat);
  out.varSigned(lon);
  tags.writeTagsOf(point, out);
  out.u8(point.name ? HAS_NAME : 0);
  if (point.name) out.text(point.name);
}

function encodeWay(way: WayFeature, corner: Corner, tags: TagTable): Bytes {
  const out = new Bytes();
  const label = way.area && way.name ? labelOffset(way.rings[0] ?? []) : undefined;
  out.u16(ALL_PARTS);
  tags.writeTagsOf(way, out);
  out.u8((way.name ? HAS_NAME : 0) | (way.ref ? HAS_REF : 0) | (label ? HAS_LABEL : 0));
  if (way.name) out.text(way.name);
  if (way.ref) out.text(way.ref);
  if (label) {
    out.varSigned(label.lat);
    out.varSigned(label.lon);
  }
  out.varUnsigned(way.rings.length);
  for (const ring of way.rings) {
    out.varUnsigned(ring.length);
    let last: Corner = { lon: 0, lat: 0 };
    for (const place of ring) {
      const next = fromCorner(place, corner);
      out.varSigned(next.lat - last.lat);
      out.varSigned(next.lon - last.lon);
      last = next;
    }
  }
  return out;
}

/** The offset from an outline's first point to the middle of its corners. */
function labelOffset(ring: LonLat[]): Corner | undefined {
  const [first] = ring;
  if (!first) return undefined;
  const corners = ring.slice(1);
  const mean = (axis: 0 | 1) => corners.reduce((sum, corner) => sum + corner[axis], 0) / corners.length;
  return { lon: micro(mean(0) - first[0]), lat: micro(mean(1) - first[1]) };
}

const micro = (degrees: number): number => Math.round(degrees * 1e6);
