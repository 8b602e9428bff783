import type { MapHeader, ZoomInterval } from './header';
import { Reader } from './reader';
import { TagTable } from './tags';
import type { GeoBBox, LonLat, MapPoi, MapWay } from './types';

/** The length in bytes of the signature before each tile and each record of a debug file. */
const SIGNATURE = 32;

const POI_NAME = 0x80;
const POI_HOUSE_NUMBER = 0x40;
const POI_ELEVATION = 0x20;

const WAY_NAME = 0x80;
const WAY_HOUSE_NUMBER = 0x40;
const WAY_REF = 0x20;
const WAY_LABEL_POSITION = 0x10;
const WAY_MULTIPLE_BLOCKS = 0x08;
const WAY_DOUBLE_DELTA = 0x04;

/** Which records of a tile are decoded. */
export type Wanted = 'all' | 'pois' | 'coast';

interface Sides {
  west: number;
  south: number;
  east: number;
  north: number;
}

interface WayFilter {
  coastOnly: boolean;
  /** Ways that don't reach into this area are left out, except coastlines. */
  near: Sides | undefined;
}

/** How many records first show at one display zoom. */
interface ZoomRow {
  zoom: number;
  pois: number;
  ways: number;
}

/** Decodes the records of base tiles. */
export class TileDecoder {
  private readonly signature: number;
  private readonly poiTags: TagTable;
  private readonly wayTags: TagTable;

  constructor({ debug, poiTags, wayTags }: MapHeader) {
    this.signature = debug ? SIGNATURE : 0;
    this.poiTags = new TagTable(poiTags);
    this.wayTags = new TagTable(wayTags);
  }

  /**
   * `west` and `north` are the tile's corner, from which positions are measured. Damaged ways are left out. If `near`
   * is given, so are ways that don't reach into it, except coastlines.
   */
  parseTile(
    bytes: Uint8Array,
    { minZoom, maxZoom }: ZoomInterval,
    west: number,
    north: number,
    wanted: Wanted,
    near?: GeoBBox,
  ): { pois: MapPoi[]; ways: MapWay[] } {
    const pois: MapPoi[] = [];
    const ways: MapWay[] = [];
    const r = new Reader(bytes, this.signature);
    const rows: ZoomRow[] = [];
    for (let zoom = minZoom; zoom <= maxZoom; zoom++) rows.push({ zoom, pois: r.vbeU(), ways: r.vbeU() });
    const poiBytes = r.vbeU();
    const wayStart = r.pos + poiBytes;

    if (wanted !== 'coast') {
      for (const row of rows) {
        for (let i = 0; i < row.pois && r.pos < wayStart; i++) {
          const poi = this.parsePoi(r, west, north, row.zoom);
          // In many towns nearly all points hold only a house number, which the game doesn't use.
          if (poi.name || Object.keys(poi.tags).length) pois.push(poi);
        }
      }
    }
    if (wanted === 'pois') return { pois, ways };

    r.pos = wayStart;
    const filter: WayFilter = { coastOnly: wanted === 'coast', near: near && inMicrodegrees(near, west, north) };
    for (const row of rows) {
      for (let i = 0; i < row.ways && r.pos < bytes.length; i++) {
        const way = this.parseWay(r, west, north, row.zoom, filter);
        if (way) ways.push(way);
      }
    }
    return { pois, ways };
  }

  private parsePoi(r: Reader, west: number, north: number, minZ: number): MapPoi {
    r.pos += this.signature;
    const lat = north + r.vbeS() / 1e6;
    const lon = west + r.vbeS() / 1e6;
    const special = r.u8();
    const tags = this.poiTags.read(r, special & 0x0f);
    const poi: MapPoi = { lat, lon, layer: (special >> 4) - 5, tags, minZ };
    const flags = r.u8();
    if (flags & POI_NAME) poi.name = r.utf8();
    if (flags & POI_HOUSE_NUMBER) poi.houseNumber = r.utf8();
    if (flags & POI_ELEVATION) poi.elevation = r.vbeS();
    return poi;
  }

  /** Always leaves the cursor at the way's end, even if the way is skipped or damaged. */
  private parseWay(r: Reader, west: number, north: number, minZ: number, filter: WayFilter): MapWay | undefined {
    r.pos += this.signature;
    const size = r.vbeU();
    const tileEnd = r.end;
    const wayEnd = r.pos + size;
    r.end = Math.min(wayEnd, tileEnd);
    try {
      return this.wayBody(r, west, north, minZ, filter);
    } catch {
      return undefined;
    } finally {
      r.pos = wayEnd;
      r.end = tileEnd;
    }
  }

  private wayBody(r: Reader, west: number, north: number, minZ: number, filter: WayFilter): MapWay | undefined {
    r.pos += 2; // which parts of the tile the way touches
    const special = r.u8();
    const tags = this.wayTags.read(r, special & 0x0f);
    const isCoast = tags.natural === 'coastline';
    if (filter.coastOnly && !isCoast) return undefined;

    const flags = r.u8();
    const name = flags & WAY_NAME ? r.utf8() : undefined;
    const houseNumber = flags & WAY_HOUSE_NUMBER ? r.utf8() : undefined;
    const ref = flags & WAY_REF ? r.utf8() : undefined;
    const hasLabel = (flags & WAY_LABEL_POSITION) !== 0;
    const labelLat = hasLabel ? r.vbeS() / 1e6 : 0;
    const labelLon = hasLabel ? r.vbeS() / 1e6 : 0;
    const blocks = flags & WAY_MULTIPLE_BLOCKS ? r.vbeU() : 1;
    const double = (flags & WAY_DOUBLE_DELTA) !== 0;
    // Coastlines are never left out: the sea is made from all of them.
    if (filter.near && !isCoast && !reaches(r, blocks, double, filter.near)) return undefined;
    const geometry = decodeGeometry(r, blocks, west, north, double);
    const first = hasLabel ? geometry[0]?.[0]?.[0] : undefined;

    const way: MapWay = { layer: (special >> 4) - 5, tags, geometry, minZ };
    if (first) way.label = [first[0] + labelLon, first[1] + labelLat];
    if (name !== undefined) way.name = name;
    if (houseNumber !== undefined) way.houseNumber = houseNumber;
    if (ref !== undefined) way.ref = ref;
    return way;
  }
}

/** The area's sides in microdegrees from the tile's corner, with a margin for rounding. */
function inMicrodegrees({ minLon, minLat, maxLon, maxLat }: GeoBBox, west: number, north: number): Sides {
  return {
    west: (minLon - west) * 1e6 - 1,
    south: (minLat - north) * 1e6 - 1,
    east: (maxLon - west) * 1e6 + 1,
    north: (maxLat - north) * 1e6 + 1,
  };
}

/**
 * Whether the extent of the points at the cursor touches the area. This check takes far less time than creating points
 * that aren't needed.
 */
function reaches(r: Reader, blocks: number, double: boolean, area: Sides): boolean {
  const { pos } = r;
  let west = Infinity;
  let south = Infinity;
  let east = -Infinity;
  let north = -Infinity;
  for (let block = 0; block < blocks; block++) {
    for (let rings = r.vbeU(); rings > 0; rings--) {
      let [lat, lon, latStep, lonStep] = [0, 0, 0, 0];
      for (let i = 0, count = r.vbeU(); i < count; i++) {
        const carried = double && i > 1;
        latStep = r.vbeS() + (carried ? latStep : 0);
        lonStep = r.vbeS() + (carried ? lonStep : 0);
        lat += latStep;
        lon += lonStep;
        if (lon < west) west = lon;
        if (lon > east) east = lon;
        if (lat < south) south = lat;
        if (lat > north) north = lat;
        if (west <= area.east && east >= area.west && south <= area.north && north >= area.south) {
          r.pos = pos;
          return true;
        }
      }
    }
  }
  return false;
}

// Most ways are one line. An array created with its first element takes less memory than an empty one that is pushed
// to.
function decodeGeometry(r: Reader, blocks: number, west: number, north: number, double: boolean): LonLat[][][] {
  if (blocks === 0) return [];
  const geometry = [decodeBlock(r, west, north, double)];
  for (let i = 1; i < blocks; i++) geometry.push(decodeBlock(r, west, north, double));
  return geometry;
}

function decodeBlock(r: Reader, west: number, north: number, double: boolean): LonLat[][] {
  const rings = r.vbeU();
  if (rings === 0) return [];
  const block = [decodeNodes(r, west, north, double)];
  for (let i = 1; i < rings; i++) block.push(decodeNodes(r, west, north, double));
  return block;
}

/** Every signed number of one or two bytes, at index first byte + 256 * last byte; a single byte counts as both. */
const SHORT_NUMBERS = Int16Array.from({ length: 0x8000 }, (_, bytes) => {
  const first = bytes & 0xff;
  const last = bytes >> 8;
  return new Reader(first < 0x80 ? Uint8Array.of(first) : Uint8Array.of(first, last)).vbeS();
});

/** Microdegrees from a tile's corner to the farthest place on earth. */
const WORLD = 360e6;
const BEYOND = 'A point lies beyond the world.';

/** False for NaN, too. */
const isOnEarth = (lat: number, lon: number): boolean => Math.abs(lat) <= WORLD && Math.abs(lon) <= WORLD;

/**
 * The game's hottest loop: most numbers are short and come from the table, without a call. Each point is computed from
 * the tile's corner, not from the point before, so that ways which share a node have it at exactly the same place.
 */
function decodeNodes(r: Reader, west: number, north: number, double: boolean): LonLat[] {
  const count = r.vbeU();
  if (count * 2 > r.remaining()) throw new RangeError(`There is no room for ${count} points.`);
  if (count === 0) return [];

  let lat = r.vbeS();
  let lon = r.vbeS();
  const nodes = Array<LonLat>(count);
  nodes[0] = [west + lon / 1e6, north + lat / 1e6];

  const { buf } = r;
  let { pos } = r;
  // A bit mask: with double deltas, the step before is added to each number, else it is masked out.
  const carried = double ? -1 : 0;
  let latStep = 0;
  let lonStep = 0;
  if (!isOnEarth(lat, lon)) throw new RangeError(BEYOND);
  for (let i = 1; i < count; i++) {
    let first = buf[pos] as number;
    let last = buf[pos + (first >> 7)] as number;
    let step = 0;
    if (last < 0x80) {
      step = SHORT_NUMBERS[first | (last << 8)] as number;
      pos += 1 + (first >> 7);
    } else {
      r.pos = pos;
      step = r.vbeS();
      pos = r.pos;
    }
    latStep = step + (latStep & carried);

    first = buf[pos] as number;
    last = buf[pos + (first >> 7)] as number;
    if (last < 0x80) {
      step = SHORT_NUMBERS[first | (last << 8)] as number;
      pos += 1 + (first >> 7);
    } else {
      r.pos = pos;
      step = r.vbeS();
      pos = r.pos;
    }
    lonStep = step + (lonStep & carried);

    lat += latStep;
    lon += lonStep;
    if (!isOnEarth(lat, lon)) throw new RangeError(BEYOND);
    nodes[i] = [west + lon / 1e6, north + lat / 1e6];
  }
  r.pos = pos;
  if (pos > r.end) throw new RangeError('The points run over the end of their way.');
  return nodes;
}
