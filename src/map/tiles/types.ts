import type { LonLat, Tags } from '../file/types';

export type FeatureGroup =
  'water' | 'roads' | 'railway' | 'buildings' | 'nature' | 'landuse' | 'boundary' | 'places' | 'poi' | 'other';

/** Group and subtype, by which the game recognises map features: "poi/pharmacy", "nature/forest". */
export type FeatureCategory = `${FeatureGroup}/${string}`;

export type FeatureGeometry =
  | { type: 'Point'; coordinates: LonLat }
  | { type: 'LineString'; coordinates: LonLat[] }
  | { type: 'MultiLineString'; coordinates: LonLat[][] }
  | { type: 'Polygon'; coordinates: LonLat[][] }
  | { type: 'MultiPolygon'; coordinates: LonLat[][][] };

export interface FeatureProperties {
  g: FeatureGroup;
  /** The subtype, such as "forest". */
  s: string;
  area: boolean;
  name?: string;
  ref?: string;
  layer?: number;
  label?: LonLat;
  tags?: Tags;
}

export interface TileFeature {
  type: 'Feature';
  geometry: FeatureGeometry;
  properties: FeatureProperties;
}

export interface BuiltTile {
  type: 'FeatureCollection';
  meta: {
    z: number;
    x: number;
    y: number;
    dz: number;
    baseZoom: number;
    baseTiles: number;
    /** Ways left out: outside the tile, or too small or minor for the zoom. */
    culled: number;
    ms: number;
  };
  features: TileFeature[];
}
