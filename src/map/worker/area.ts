import { type GeoBBox, type MapContent, Unreadable } from '../file/types';
import type { MapInfo } from './messages';

/** The part of an open map that requests for map content use. */
export interface MapSource {
  map: MapContent;
  info: Pick<MapInfo, 'code' | 'bbox'>;
}

/** The open maps by country. Where maps overlap, earlier ones have priority. */
export type MapSources = ReadonlyMap<string, MapSource>;

export const NOT_OPEN = 'a térkép nincs megnyitva';

/** Whether two boxes overlap or touch. */
export function overlaps(a: GeoBBox, b: GeoBBox): boolean {
  return a.minLon <= b.maxLon && a.maxLon >= b.minLon && a.minLat <= b.maxLat && a.maxLat >= b.minLat;
}

/** The square that reaches `km` to each side of a point. */
export function squareAround(lon: number, lat: number, km: number): GeoBBox {
  const dLat = km / 111;
  const dLon = km / (111 * Math.max(0.1, Math.cos((lat * Math.PI) / 180)));
  return { minLon: lon - dLon, maxLon: lon + dLon, minLat: lat - dLat, maxLat: lat + dLat };
}

export function sourcesIn(maps: MapSources, box: GeoBBox): MapSource[] {
  return [...maps.values()].filter(({ info }) => overlaps(info.bbox, box));
}

/** The results of `read` for all maps. A damaged map adds nothing, but a file that can't be read is an error. */
export function fromEach<T>(sources: readonly MapSource[], read: (map: MapContent) => T[]): T[] {
  return sources.flatMap(({ map }) => {
    try {
      return read(map);
    } catch (error) {
      if (error instanceof Unreadable) throw error;
      return [];
    }
  });
}
