/** Longitude first, in degrees. */
export type LonLat = [lon: number, lat: number];

export interface GeoBBox {
  minLat: number;
  minLon: number;
  maxLat: number;
  maxLon: number;
}

/** The file couldn't be read: the contents are unknown, not empty. */
export class Unreadable extends Error {}

/** The bytes of a map file. Whoever opened the file also closes it. */
export interface RangeSource {
  size: number;
  /** The bytes from `offset` on, fewer only where the data ends. */
  readSync(offset: number, length: number): Uint8Array;
}

/** Map tags by their OpenStreetMap key. */
export type Tags = Record<string, string>;

export interface MapPoi {
  lat: number;
  lon: number;
  layer: number;
  tags: Tags;
  name?: string;
  houseNumber?: string;
  elevation?: number;
  /** The lowest display zoom at which the point shows. */
  minZ: number;
}

export interface MapWay {
  layer: number;
  tags: Tags;
  name?: string;
  houseNumber?: string;
  ref?: string;
  /** Blocks of rings; a block's first ring is the line or outer ring, the others are holes. */
  geometry: LonLat[][][];
  label?: LonLat;
  minZ: number;
}

/** The data from which the sea of one base tile is drawn. */
export interface BaseSea {
  bbox: GeoBBox;
  /** Whether the tile is water where no coastline decides otherwise. */
  water: boolean;
  /** Coastlines cut to `bbox`, land on their left. */
  coast: LonLat[][];
}

export interface CollectResult {
  pois: MapPoi[];
  ways: MapWay[];
  bases: BaseSea[];
  baseZoom: number;
  ziIndex: number;
  /** The number of base tiles in the area, before the limit applies. */
  tileCount: number;
  truncated: boolean;
}

/** `pois` leaves out all ways and the sea, `near` only the ways outside the area, except coastlines. */
export type CollectOnly = 'pois' | 'near';

/** The part of an open map that the tile builders, the searches and the walks use. */
export interface MapContent {
  /** Everything that shows at this display zoom in the base tiles of the area, except what `only` leaves out. */
  collect(bbox: GeoBBox, zoom: number, limitTiles?: number, only?: CollectOnly): CollectResult;
}

export interface MapFileInfo {
  version: number;
  projection: string;
  tilePixelSize: number;
  bbox: GeoBBox;
  startPosition: { lat: number; lon: number };
  startZoom: number | null;
  comment: string | null;
  createdBy: string | null;
  creationDate: number;
  poiTagCount: number;
  wayTagCount: number;
  zoomIntervals: { baseZoom: number; minZoom: number; maxZoom: number }[];
}
