import type { FeatureTags } from '../country';

interface WayKind {
  /** None: the line only parts the land and isn't in the file. */
  tags?: FeatureTags;
  /** Half its width in metres, pavement included. */
  half: number;
  /** Houses stand along it. */
  lived: boolean;
  /** Other ways may end on it. */
  joins: boolean;
}

export const WAYS = {
  motorway: { tags: { highway: 'motorway', oneway: 'yes' }, half: 9, lived: false, joins: false },
  slipRoad: { tags: { highway: 'motorway_link', oneway: 'yes' }, half: 6, lived: false, joins: false },
  trunk: { tags: { highway: 'trunk' }, half: 9, lived: false, joins: true },
  primary: { tags: { highway: 'primary' }, half: 8, lived: true, joins: true },
  secondary: { tags: { highway: 'secondary' }, half: 7, lived: true, joins: true },
  tertiary: { tags: { highway: 'tertiary' }, half: 6.5, lived: true, joins: true },
  unclassified: { tags: { highway: 'unclassified' }, half: 5, lived: true, joins: true },
  residential: { tags: { highway: 'residential' }, half: 5, lived: true, joins: true },
  livingStreet: { tags: { highway: 'living_street' }, half: 4, lived: true, joins: true },
  pedestrian: { tags: { highway: 'pedestrian' }, half: 4, lived: true, joins: true },
  service: { tags: { highway: 'service' }, half: 3, lived: false, joins: true },
  track: { tags: { highway: 'track' }, half: 2.5, lived: false, joins: true },
  footway: { tags: { highway: 'footway' }, half: 1.5, lived: false, joins: true },
  path: { tags: { highway: 'path' }, half: 1, lived: false, joins: true },
  steps: { tags: { highway: 'steps' }, half: 1.5, lived: false, joins: true },
  rail: { tags: { railway: 'rail' }, half: 8, lived: false, joins: false },
  stream: { tags: { waterway: 'stream' }, half: 7, lived: false, joins: false },
  /** Where land meets the sea; the coastline itself is drawn separately. */
  shore: { half: 2, lived: false, joins: false },
  /** Separates two gardens or fields. */
  hedge: { half: 1, lived: false, joins: true },
  /** The edge of something that no way crosses or ends on. */
  border: { half: 1, lived: false, joins: false },
} as const satisfies Record<string, WayKind>;

export type WayName = keyof typeof WAYS;

export interface Way {
  kind: WayName;
  name?: string;
  ref?: string;
}
