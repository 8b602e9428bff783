import type { LonLat, MapWay, Tags } from '../file/types';
import { R_LAT, R_LON } from '../earth/geo';

/** A position given in metres east and north of 0° N, 0° E. */
export function at(east: number, north: number): LonLat {
  return [east / R_LON, north / R_LAT];
}

/** A way through points given in metres. */
export function way(tags: Tags | string, points: [east: number, north: number][], layer = 0): MapWay {
  const line = points.map(([east, north]) => at(east, north));
  return { tags: typeof tags === 'string' ? { highway: tags } : tags, layer, geometry: [[line]], minZ: 12 };
}

/** A street eastwards with a short lane off it at each of these distances, which makes corners there. */
export function laneStreet(...lanes: number[]): MapWay[] {
  const stops = [-10, ...lanes, (lanes.at(-1) ?? 0) + 10];
  const lane = (x: number) =>
    way('residential', [
      [x, 0],
      [x, 10],
    ]);
  return [
    way(
      'residential',
      stops.map((x) => [x, 0]),
    ),
    ...lanes.map(lane),
  ];
}
