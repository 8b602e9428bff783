import type { LonLat, MapPoi, MapWay, Tags } from '../file/types';
import { isClosed, wayIsArea, type PoiClass, type WayClass } from './categorize';
import type { FeatureGeometry, FeatureProperties, TileFeature } from './types';

/** The tags of a feature that the drawing and the game use. */
const KEPT_TAGS = [
  'name',
  'name:hu',
  'ref',
  'highway',
  'railway',
  'waterway',
  'building',
  'natural',
  'landuse',
  'leisure',
  'amenity',
  'shop',
  'tourism',
  'boundary',
  'admin_level',
  'bridge',
  'tunnel',
  'oneway',
  'layer',
  'surface',
  'height',
  'building:levels',
];

/** The parts of a way that can be drawn. */
export interface WayShape {
  area: boolean;
  /** Polygons with their holes, or single lines. */
  parts: LonLat[][][];
}

export function wayShape(way: MapWay, cls: WayClass): WayShape | null {
  const firstRing = way.geometry[0]?.[0];
  if (!firstRing || firstRing.length < 2) return null;
  const area = wayIsArea(cls, way.tags, firstRing);
  const parts = area ? surfaceParts(way.geometry) : lineParts(way.geometry);
  return parts.length ? { area, parts } : null;
}

function surfaceParts(blocks: LonLat[][][]): LonLat[][][] {
  return blocks.filter(([outer]) => outer && outer.length > 3);
}

function lineParts(blocks: LonLat[][][]): LonLat[][][] {
  // Nearly every way that isn't an area is a single line.
  if (blocks.length === 1 && blocks[0]?.length === 1) return blocks;
  return blocks.flatMap((block) => block.filter((ring) => ring.length > 1).map((ring) => [ring]));
}

/** Degrees. */
export interface Extent {
  minX: number;
  minY: number;
  maxX: number;
  maxY: number;
  w: number;
  h: number;
}

/** The extent of a shape as it will be drawn, on rounded coordinates. */
export function geomBBox(parts: LonLat[][][]): Extent {
  let minX = Infinity;
  let minY = Infinity;
  let maxX = -Infinity;
  let maxY = -Infinity;
  for (const rings of parts) {
    for (const ring of rings) {
      for (const point of ring) {
        const x = point[0];
        const y = point[1];
        if (x < minX) minX = x;
        if (x > maxX) maxX = x;
        if (y < minY) minY = y;
        if (y > maxY) maxY = y;
      }
    }
  }
  minX = rounded(minX);
  minY = rounded(minY);
  maxX = rounded(maxX);
  maxY = rounded(maxY);
  return { minX, minY, maxX, maxY, w: maxX - minX, h: maxY - minY };
}

export function wayToFeature(way: MapWay, cls: WayClass, { area, parts }: WayShape): TileFeature {
  const properties: FeatureProperties = { g: cls.group, s: cls.subtype, area };
  const name = way.name || way.tags.name;
  if (name) properties.name = name;
  if (way.ref) properties.ref = way.ref;
  const layer = way.tags.layer ? Number(way.tags.layer) : way.layer;
  if (layer) properties.layer = layer;
  if (way.label) properties.label = roundPoint(way.label);
  return feature(area ? surface(parts) : lines(parts), properties, way.tags);
}

export function poiToFeature(poi: MapPoi, cls: PoiClass): TileFeature {
  const properties: FeatureProperties = { g: cls.group, s: cls.subtype, area: false };
  const name = poi.name || poi.tags.name;
  if (name) properties.name = name;
  if (poi.layer) properties.layer = poi.layer;
  return feature({ type: 'Point', coordinates: roundPoint([poi.lon, poi.lat]) }, properties, poi.tags);
}

export function seaFeature(rings: LonLat[][]): TileFeature {
  return {
    type: 'Feature',
    geometry: { type: 'Polygon', coordinates: rings.map(roundRing) },
    properties: { g: 'water', s: 'sea', area: true },
  };
}

function feature(geometry: FeatureGeometry, properties: FeatureProperties, tags: Tags): TileFeature {
  const kept = tagSubset(tags);
  if (kept) properties.tags = kept;
  return { type: 'Feature', geometry, properties };
}

function tagSubset(tags: Tags): Tags | null {
  let kept: Tags | null = null;
  for (const key of KEPT_TAGS) {
    const value = tags[key];
    if (value !== undefined) (kept ??= {})[key] = value;
  }
  return kept;
}

function surface(parts: LonLat[][][]): FeatureGeometry {
  const polygons = parts.map((rings) => rings.map((ring) => closeRing(roundRing(ring), ring)));
  const [only] = polygons;
  return only && polygons.length === 1
    ? { type: 'Polygon', coordinates: only }
    : { type: 'MultiPolygon', coordinates: polygons };
}

function lines(parts: LonLat[][][]): FeatureGeometry {
  const rounded = parts.flatMap((rings) => rings.map(roundRing));
  const [only] = rounded;
  return only && rounded.length === 1
    ? { type: 'LineString', coordinates: only }
    : { type: 'MultiLineString', coordinates: rounded };
}

/** Closes a copied ring whose original is open, by repeating the first point. */
function closeRing(copy: LonLat[], original: LonLat[]): LonLat[] {
  const first = copy[0];
  if (first && original.length > 2 && !isClosed(original)) copy.push([first[0], first[1]]);
  return copy;
}

function roundRing(ring: LonLat[]): LonLat[] {
  return ring.map(roundPoint);
}

function roundPoint([lon, lat]: LonLat): LonLat {
  return [rounded(lon), rounded(lat)];
}

function rounded(degrees: number): number {
  return Math.round(degrees * 1e6) / 1e6;
}
