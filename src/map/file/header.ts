import { Reader } from './reader';
import { lat2tileY, lon2tileX } from './tilemath';
import type { GeoBBox, RangeSource } from './types';

export type TagPair = [key: string, value: string];

/** The tiles of one base zoom, which serve a range of display zooms. */
export interface ZoomInterval {
  baseZoom: number;
  minZoom: number;
  maxZoom: number;
  /** Where the interval's tile index begins in the file. The tiles follow the index. */
  subFileStart: number;
  subFileSize: number;
  minTileX: number;
  maxTileX: number;
  minTileY: number;
  maxTileY: number;
  cols: number;
  rows: number;
  /** The length in bytes of the debug signature before the index; 0 in ordinary files. */
  indexSigLen: number;
}

const MAGIC = 'mapsforge binary OSM';
const NO_HEADER = 'Nem Mapsforge térképfájl (hibás fejléc)';
const FIRST_READ = 2 ** 20;
/** In bytes. Real headers have a few thousand; a damaged file may claim gigabytes. */
const LONGEST_HEADER = 2 ** 24;

const HEADER_DEBUG = 0x80;
const HEADER_START_POSITION = 0x40;
const HEADER_START_ZOOM = 0x20;
const HEADER_LANGUAGE = 0x10;
const HEADER_COMMENT = 0x08;
const HEADER_CREATED_BY = 0x04;

/** The header of a map file. */
export class MapHeader {
  readonly source: RangeSource;
  readonly version: number;
  /** The size that the header states. Real files may differ from it. */
  readonly fileSize: number;
  /** Milliseconds since 1970. */
  readonly creationDate: number;
  readonly bbox: GeoBBox;
  readonly tilePixelSize: number;
  readonly projection: string;
  /** Whether a debug signature precedes the index, each tile and each record. */
  readonly debug: boolean;
  readonly startPosition?: { lat: number; lon: number };
  readonly startZoom: number | null;
  readonly languagePreference: string | null;
  readonly comment: string | null;
  readonly createdBy: string | null;
  readonly poiTags: TagPair[];
  readonly wayTags: TagPair[];
  readonly hasCoast: boolean;
  readonly zoomIntervals: ZoomInterval[];

  constructor(source: RangeSource) {
    this.source = source;
    const r = openHeader(source);
    this.version = r.u32();
    this.fileSize = r.u64();
    this.creationDate = r.u64();
    this.bbox = { minLat: degrees(r), minLon: degrees(r), maxLat: degrees(r), maxLon: degrees(r) };
    this.tilePixelSize = r.u16();
    this.projection = r.utf8();

    const flags = r.u8();
    this.debug = (flags & HEADER_DEBUG) !== 0;
    if (flags & HEADER_START_POSITION) this.startPosition = { lat: degrees(r), lon: degrees(r) };
    this.startZoom = flags & HEADER_START_ZOOM ? r.u8() : null;
    this.languagePreference = flags & HEADER_LANGUAGE ? r.utf8() : null;
    this.comment = flags & HEADER_COMMENT ? r.utf8() : null;
    this.createdBy = flags & HEADER_CREATED_BY ? r.utf8() : null;

    this.poiTags = readList(r.u16(), () => splitTag(r.utf8()));
    this.wayTags = readList(r.u16(), () => splitTag(r.utf8()));
    this.hasCoast = this.wayTags.some(([key, value]) => key === 'natural' && value === 'coastline');
    this.zoomIntervals = readList(r.u8(), () => readInterval(r, this.bbox, this.debug));
  }
}

/** Whether the file holds all the tiles that its header describes. A truncated file can still be opened. */
export const isWhole = ({ source, zoomIntervals }: MapHeader): boolean =>
  zoomIntervals.every(({ subFileStart, subFileSize }) => subFileStart + subFileSize <= source.size);

/** A reader of the whole header, positioned after its size field. */
function openHeader(source: RangeSource): Reader {
  let r = new Reader(source.readSync(0, Math.min(source.size, FIRST_READ)));
  if (r.ascii(MAGIC.length) !== MAGIC) throw new Error(NO_HEADER);
  const length = r.u32() + r.pos;
  if (length > r.end && r.end < source.size) {
    if (length > LONGEST_HEADER) throw new Error(NO_HEADER);
    const start = r.pos;
    r = new Reader(source.readSync(0, Math.min(source.size, length)), start);
  }
  return r;
}

function readInterval(r: Reader, bbox: GeoBBox, debug: boolean): ZoomInterval {
  const baseZoom = r.u8();
  // If the map reaches the world's edge, this edge belongs to the last tile, not to another one beyond.
  const last = 2 ** baseZoom - 1;
  const minTileX = lon2tileX(bbox.minLon, baseZoom);
  const maxTileX = Math.min(last, lon2tileX(bbox.maxLon, baseZoom));
  const minTileY = Math.max(0, lat2tileY(bbox.maxLat, baseZoom));
  const maxTileY = Math.min(last, lat2tileY(bbox.minLat, baseZoom));
  return {
    baseZoom,
    minZoom: r.u8(),
    maxZoom: r.u8(),
    subFileStart: r.u64(),
    subFileSize: r.u64(),
    minTileX,
    maxTileX,
    minTileY,
    maxTileY,
    cols: maxTileX - minTileX + 1,
    rows: maxTileY - minTileY + 1,
    indexSigLen: debug ? 16 : 0,
  };
}

function readList<T>(length: number, read: () => T): T[] {
  return Array.from({ length }, read);
}

function degrees(r: Reader): number {
  return r.s32() / 1e6;
}

function splitTag(text: string): TagPair {
  const at = text.indexOf('=');
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at + 1)];
}
