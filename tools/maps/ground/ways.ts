import type { FeatureTags } from '../country';

interface WayKind {
  /** If missing, the line only divides the land and isn't in the file. */
  tags?: FeatureTags;
  /** Half its width in metres, pavement included. */
  half: number;
  /** Houses stand along it. */
  hasHouses: boolean;
  /** Other ways may end on it. */
  joins: boolean;
}

export const WAYS = {
  motorway: { tags: { highway: 'motorway', oneway: 'yes' }, half: 9, hasHouses: false, joins: false },
  slipRoad: { tags: { highway: 'motorway_link', oneway: 'yes' }, half: 6, hasHouses: false, joins: false },
  trunk: { tags: { highway: 'trunk' }, half: 9, hasHouses: false, joins: true },
  primary: { tags: { highway: 'primary' }, half: 8, hasHouses: true, joins: true },
  secondary: { tags: { highway: 'secondary' }, half: 7, hasHouses: true, joins: true },
  tertiary: { tags: { highway: 'tertiary' }, half: 6.5, hasHouses: true, joins: true },
  unclassified: { tags: { highway: 'unclassified' }, half: 5, hasHouses: true, joins: true },
  residential: { tags: { highway: 'residential' }, half: 5, hasHouses: true, joins: true },
  livingStreet: { tags: { highway: 'living_street' }, half: 4, hasHouses: true, joins: true },
  pedestrian: { tags: { highway: 'pedestrian' }, half: 4, hasHouses: true, joins: true },
  service: { tags: { highway: 'service' }, half: 3, hasHouses: false, joins: true },
  track: { tags: { highway: 'track' }, half: 2.5, hasHouses: false, joins: true },
  footway: { tags: { highway: 'footway' }, half: 1.5, hasHouses: false, joins: true },
  path: { tags: { highway: 'path' }, half: 1, hasHouses: false, joins: true },
  steps: { tags: { highway: 'steps' }, half: 1.5, hasHouses: false, joins: true },
  rail: { tags: { railway: 'rail' }, half: 8, hasHouses: false, joins: false },
  stream: { tags: { waterway: 'stream' }, half: 7, hasHouses: false, joins: false },
  /** Where land meets the sea; the coastline itself is drawn separately. */
  shore: { half: 2, hasHouses: false, joins: false },
  /** Separates two gardens or fields. */
  hedge: { half: 1, hasHouses: false, joins: true },
  /** An undrawn line on which no street ends, such as the map's frame or a motorway's fence. */
  border: { half: 1, hasHouses: false, joins: false },
} as const satisfies Record<string, WayKind>;

export type WayName = keyof typeof WAYS;

export interface Way {
  kind: WayName;
  name?: string;
  ref?: string;
}
