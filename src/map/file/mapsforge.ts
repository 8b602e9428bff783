import { orajarasi, vagd, vizbenPont } from './coast';
import { MapHeader, type ZoomInterval } from './header';
import { TileDecoder, type Wanted } from './records';
import { TileIndex, type TileRange } from './tileindex';
import { csempeBBox, lat2tileY, lon2tileX } from './tilemath';
import type {
  BaseSea,
  CollectOnly,
  CollectResult,
  GeoBBox,
  LonLat,
  MapContent,
  MapFileInfo,
  MapPoi,
  MapWay,
} from './types';
import { Unreadable } from './types';

export { csempeBBox, lat2tileY, lon2tileX, tileX2lon, tileY2lat } from './tilemath';

/** The contents of one base tile. A tile without bytes has none of the optional fields. */
export interface BaseTileData {
  pois: MapPoi[];
  ways: MapWay[];
  /** The index says that the tile is all water. */
  water: boolean;
  minZoom?: number;
  poisOnly?: true;
  /** Why the tile could not be decoded. It has no contents then. */
  error?: string;
}

export interface CoastTile {
  water: boolean;
  /** Coastlines cut to the tile, land on their left. */
  coast: LonLat[][];
}

type TileSpot = [x: number, y: number];

const TILES_KEPT = 700;
const SEA_ANSWERS_KEPT = 5000;

/** One country's map. Its results are cached and shared: don't change them. */
export class MapFile extends MapHeader implements MapContent {
  /**
   * A decoded tile takes many times the memory of its bytes, and filling new memory costs more time than decoding. So a
   * whole tile is stored only when it is read a second time; the first time, only its key is.
   */
  readonly _tileCache = new Map<string, BaseTileData | CoastTile | undefined>();
  readonly _seaCache = new Map<string, boolean>();
  private readonly index = new TileIndex(this.source);
  private readonly decoder = new TileDecoder(this);

  get info(): MapFileInfo {
    const { minLat, minLon, maxLat, maxLon } = this.bbox;
    return {
      version: this.version,
      projection: this.projection,
      tilePixelSize: this.tilePixelSize,
      bbox: this.bbox,
      startPosition: this.startPosition ?? { lat: (minLat + maxLat) / 2, lon: (minLon + maxLon) / 2 },
      startZoom: this.startZoom,
      comment: this.comment,
      createdBy: this.createdBy,
      creationDate: this.creationDate,
      poiTagCount: this.poiTags.length,
      wayTagCount: this.wayTags.length,
      zoomIntervals: this.zoomIntervals.map(({ baseZoom, minZoom, maxZoom }) => ({ baseZoom, minZoom, maxZoom })),
    };
  }

  /** The index of the interval that serves a display zoom, or of the nearest one if none does. */
  pickZoomInterval(zoom: number): number {
    const serving = this.zoomIntervals.findIndex(({ minZoom, maxZoom }) => minZoom <= zoom && zoom <= maxZoom);
    if (serving >= 0) return serving;
    const first = this.zoomIntervals[0];
    return !first || zoom < first.minZoom ? 0 : this.zoomIntervals.length - 1;
  }

  /** Reads a base tile; null if it lies outside the interval. */
  readBaseTile(ziIndex: number, tileX: number, tileY: number, poisOnly = false): BaseTileData | null {
    const zi = this.zoomIntervals[ziIndex];
    if (!zi || !holds(zi, tileX, tileY)) return null;
    return this.readTiles(ziIndex, zi, [[tileX, tileY]], poisOnly)[0] ?? null;
  }

  /** Reads only the coastlines of a base tile; null if it lies outside the interval. */
  readCoastTile(ziIndex: number, tileX: number, tileY: number): CoastTile | null {
    const zi = this.zoomIntervals[ziIndex];
    if (!zi || !holds(zi, tileX, tileY)) return null;
    const key = tileKey(ziIndex, tileX, tileY);
    const kept = this._tileCache.get(`${key}#coast`);
    if (kept) return kept as CoastTile;

    const whole = this._tileCache.get(key) as BaseTileData | undefined;
    const { ways, water } = whole ?? this.decode(zi, this.index.locate(zi, tileX, tileY), 'coast');
    const tile = { water, coast: partvonalak(ways, csempeBBox(tileX, tileY, zi.baseZoom)) };
    this._cachePut(`${key}#coast`, tile);
    return tile;
  }

  collect(bbox: GeoBBox, zoom: number, limitTiles = 96, only?: CollectOnly): CollectResult {
    const ziIndex = this.pickZoomInterval(zoom);
    const zi = this.zoomIntervals[ziIndex];
    const found: CollectResult = {
      pois: [],
      ways: [],
      bases: [],
      baseZoom: zi?.baseZoom ?? 0,
      ziIndex,
      tileCount: 0,
      truncated: false,
    };
    if (!zi) return found;

    const west = Math.max(zi.minTileX, lon2tileX(bbox.minLon, zi.baseZoom));
    const east = Math.min(zi.maxTileX, lon2tileX(bbox.maxLon, zi.baseZoom));
    const north = Math.max(zi.minTileY, lat2tileY(bbox.maxLat, zi.baseZoom));
    const south = Math.min(zi.maxTileY, lat2tileY(bbox.minLat, zi.baseZoom));
    const cols = Math.max(0, east - west + 1);
    found.tileCount = cols * Math.max(0, south - north + 1);
    found.truncated = found.tileCount > limitTiles;
    const spots = Array.from({ length: Math.min(found.tileCount, limitTiles) }, (_, i): TileSpot => {
      return [west + (i % cols), north + Math.floor(i / cols)];
    });

    const near = only === 'near' ? bbox : undefined;
    this.readTiles(ziIndex, zi, spots, only === 'pois', near).forEach((tile, i) => {
      for (const poi of tile.pois) if (poi.minZ <= zoom && isInside(bbox, poi)) found.pois.push(poi);
      if (only === 'pois') return;
      const ways = tile.ways.filter((way) => way.minZ <= zoom);
      for (const way of ways) found.ways.push(way);
      found.bases.push(this.seaOf(ziIndex, zi, spots[i] as TileSpot, tile.water, ways));
    });
    return found;
  }

  /** Reads tiles of an interval, in the order of `spots`. Tiles that hold only the ways near an area aren't cached. */
  private readTiles(
    ziIndex: number,
    zi: ZoomInterval,
    spots: TileSpot[],
    poisOnly: boolean,
    near?: GeoBBox,
  ): BaseTileData[] {
    const tiles = new Map<string, BaseTileData | undefined>();
    const missing: TileRange[] = [];
    for (const [x, y] of spots) {
      const key = tileKey(ziIndex, x, y);
      const kept = this._tileCache.get(key) ?? (poisOnly ? this._tileCache.get(`${key}#poi`) : undefined);
      tiles.set(key, kept as BaseTileData | undefined);
      if (!kept) missing.push(this.index.locate(zi, x, y));
    }
    for (const [range, bytes] of this.index.readTogether(missing)) {
      const key = tileKey(ziIndex, range.x, range.y);
      const tile = this.decode(zi, range, poisOnly ? 'pois' : 'all', bytes, near);
      tiles.set(key, tile);
      if (poisOnly) this._cachePut(`${key}#poi`, tile);
      else if (!near) this._cachePut(key, this._tileCache.has(key) ? tile : undefined);
    }
    return [...tiles.values()].filter((tile) => tile !== undefined);
  }

  private decode(zi: ZoomInterval, range: TileRange, wanted: Wanted, bytes?: Uint8Array, near?: GeoBBox): BaseTileData {
    const { x, y, water } = range;
    if (range.end <= range.start) return { pois: [], ways: [], water };
    try {
      const { minLon, maxLat } = csempeBBox(x, y, zi.baseZoom);
      const { pois, ways } = this.decoder.parseTile(bytes ?? this.index.read(range), zi, minLon, maxLat, wanted, near);
      return wanted === 'pois' ? { pois, ways, water, poisOnly: true } : { pois, ways, water, minZoom: zi.minZoom };
    } catch (error) {
      if (error instanceof Unreadable) throw error;
      return { pois: [], ways: [], water, error: error instanceof Error ? error.message : String(error) };
    }
  }

  /** The data for drawing the sea of a base tile, from the tile's ways and the index's water `flag`. */
  private seaOf(ziIndex: number, zi: ZoomInterval, [x, y]: TileSpot, flag: boolean, ways: MapWay[]): BaseSea {
    const bbox = csempeBBox(x, y, zi.baseZoom);
    const coast = partvonalak(ways, bbox);
    return { bbox, water: coast.length ? flag : this._vizCsempe(ziIndex, x, y, flag), coast };
  }

  /** Whether a tile without coastline is water. */
  _vizCsempe(ziIndex: number, tileX: number, tileY: number, flag: boolean): boolean {
    if (flag || !this.hasCoast) return flag;
    const key = tileKey(ziIndex, tileX, tileY);
    let water = this._seaCache.get(key);
    if (water === undefined) {
      water = this._tengerE(ziIndex, tileX, tileY);
      if (this._seaCache.size > SEA_ANSWERS_KEPT) this._seaCache.clear();
      this._seaCache.set(key, water);
    }
    return water;
  }

  /** Whether the tile is sea, judged by the coastlines around it in the coarsest interval. */
  private _tengerE(ziIndex: number, tileX: number, tileY: number): boolean {
    const { baseZoom } = this.zoomIntervals[ziIndex] as ZoomInterval;
    const { minLon, minLat, maxLon, maxLat } = csempeBBox(tileX, tileY, baseZoom);
    const lon = (minLon + maxLon) / 2;
    const lat = (minLat + maxLat) / 2;

    const coarsest = this.zoomIntervals.reduce((a, b) => (b.baseZoom < a.baseZoom ? b : a));
    const coarse = this.zoomIntervals.indexOf(coarsest);
    const x = lon2tileX(lon, coarsest.baseZoom);
    const y = lat2tileY(lat, coarsest.baseZoom);
    const lines: LonLat[][] = [];
    for (const row of [y - 1, y, y + 1]) {
      for (const col of [x - 1, x, x + 1]) lines.push(...(this.readCoastTile(coarse, col, row)?.coast ?? []));
    }
    return vizbenPont([lon, lat], lines, lat) ?? this.readCoastTile(coarse, x, y)?.water ?? false;
  }

  /** Adds a tile to the cache. A full cache drops the tile that was added first. */
  _cachePut(key: string, value: BaseTileData | CoastTile | undefined): void {
    this._tileCache.set(key, value);
    if (this._tileCache.size <= TILES_KEPT) return;
    for (const oldest of this._tileCache.keys()) {
      this._tileCache.delete(oldest);
      return;
    }
  }
}

function tileKey(ziIndex: number, tileX: number, tileY: number): string {
  return `${ziIndex}/${tileX}/${tileY}`;
}

function holds({ minTileX, maxTileX, minTileY, maxTileY }: ZoomInterval, tileX: number, tileY: number): boolean {
  return minTileX <= tileX && tileX <= maxTileX && minTileY <= tileY && tileY <= maxTileY;
}

/** Whether a point lies in the box, borders included. */
function isInside({ minLat, minLon, maxLat, maxLon }: GeoBBox, { lat, lon }: MapPoi): boolean {
  return minLat <= lat && lat <= maxLat && minLon <= lon && lon <= maxLon;
}

/**
 * The coastlines among the ways, cut to the rectangle. A closed one counts as an island: if it runs clockwise, it is
 * reversed, so that the land is on its left.
 */
function partvonalak(ways: MapWay[], bbox: GeoBBox): LonLat[][] {
  const rings = ways.filter((way) => way.tags.natural === 'coastline').flatMap((way) => way.geometry.flat());
  const lines = rings.filter((ring) => ring.length > 1);
  return vagd(
    bbox,
    lines.map((line) => (isClosed(line) && orajarasi(line) ? line.toReversed() : line)),
  );
}

function isClosed(line: LonLat[]): boolean {
  const [first, last] = [line[0], line.at(-1)];
  if (!first || !last || line.length < 4) return false;
  return Math.abs(first[0] - last[0]) < 1e-9 && Math.abs(first[1] - last[1]) < 1e-9;
}
