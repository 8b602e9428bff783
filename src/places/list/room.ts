import { CONFIG } from '../../foundation/config/config';
import type { PointTest } from '../../map/earth/cells';
import type { Projection } from '../../map/earth/geo';
import { METERS_PER_LAT, metersPerLon } from '../grid';
import type { MapPlace } from '../types';
import { Nearby } from './nearby';

/** A test whether a point lies closer than `m` metres to one of these places; undefined when `m` is 0. */
export function foglalhatoKozel(places: readonly MapPlace[], m: number, proj: Projection): PointTest | undefined {
  if (!(m > 0)) return undefined;
  const nearby = new Nearby<MapPlace>(m);
  for (const place of places) nearby.add(place.x, place.z, place);
  return (lon, lat) => {
    const [x, z] = [proj.x(lon), proj.z(lat)];
    return nearby.around(x, z).some((place) => Math.hypot(place.x - x, place.z - z) < m);
  };
}

/** Leaves one place in each cell of `minDistanceM` metres: the one nearest to its middle. */
export function thinPois(places: MapPlace[], step = CONFIG.poi.minDistanceM): MapPlace[] {
  if (!(step > 0)) return places;
  const kept = new Map<string, { place: MapPlace; off: number }>();
  for (const place of places) {
    const [x, y] = [(place.lon * metersPerLon(place.lat)) / step, (place.lat * METERS_PER_LAT) / step];
    const [column, row] = [Math.floor(x), Math.floor(y)];
    const off = Math.hypot(x - column - 0.5, y - row - 0.5);
    const cell = `${column},${row}`;
    const held = kept.get(cell);
    if (!held || off < held.off || (off === held.off && place.id < held.place.id)) kept.set(cell, { place, off });
  }
  return Array.from(kept.values(), ({ place }) => place);
}
