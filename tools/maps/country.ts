import type { GeoBBox, LonLat } from '../../src/map/file/types';

/** Texts go into the file's tag tables; numbers are stored with each record. */
export type FeatureTags = Record<string, string | number>;

interface Feature {
  tags: FeatureTags;
  name?: string;
  layer?: number;
}

export interface PointFeature extends Feature {
  at: LonLat;
}

export interface WayFeature extends Feature {
  ref?: string;
  /** One line, or the outline of an area followed by its holes. */
  rings: LonLat[][];
  area: boolean;
}

/** All that a country's map file holds. Coordinates are in degrees, rounded to a millionth. */
export interface Country {
  code: string;
  language: string;
  start: LonLat;
  bounds: GeoBBox;
  points: PointFeature[];
  ways: WayFeature[];
  /** Whether a spot away from every coastline is open sea. */
  isSea: (at: LonLat) => boolean;
}
