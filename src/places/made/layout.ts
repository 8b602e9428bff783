import { CONFIG } from '../../foundation/config/config';
import type { Habitat } from '../../foundation/config/config.items';
import { hash, rng } from '../../foundation/rng';
import type { GeoPoint } from '../../map/earth/geo';
import { gridStep, METERS_PER_LAT, metersPerLon, metersFrom } from '../grid';
import type { ForagePlace, Unplaced } from '../types';

interface Cluster {
  habitat: Habitat;
  members: GeoPoint[];
}

const isHabitat = (type: string): type is Habitat => Object.hasOwn(CONFIG.forage.items, type);

const fromWest = (a: GeoPoint, b: GeoPoint) => a.lon - b.lon || a.lat - b.lat;

/** The places by kind and cell of the world's grid. */
function clusters(places: readonly (GeoPoint & { type: string })[]): Map<string, Cluster> {
  const { radiusMeters, cellSteps } = CONFIG.forage;
  const size = radiusMeters ?? gridStep() * cellSteps;
  const found = new Map<string, Cluster>();
  for (const { type, lon, lat } of places) {
    if (!isHabitat(type) || !Number.isFinite(lon) || !Number.isFinite(lat)) continue;
    const x = Math.floor(lon / (size / metersPerLon(lat)));
    const y = Math.floor(lat / (size / METERS_PER_LAT));
    const id = `${type}|${x}|${y}`;
    const cluster = found.get(id) ?? { habitat: type, members: [] };
    cluster.members.push({ lon, lat });
    found.set(id, cluster);
  }
  return found;
}

/** The middles of the grid's squares around the members: as far from the members' own pins as can be. */
function middles(members: readonly GeoPoint[]): GeoPoint[] {
  const half = gridStep() / 2;
  const found = new Map<string, GeoPoint>();
  for (const { lon, lat } of members) {
    const east = half / metersPerLon(lat);
    const north = half / METERS_PER_LAT;
    for (const x of [lon - east, lon + east]) {
      for (const y of [lat - north, lat + north]) {
        const id = `${y.toFixed(6)},${x.toFixed(6)}`;
        if (!found.has(id)) found.set(id, { lon: x, lat: y });
      }
    }
  }
  return [...found.values()].toSorted(fromWest);
}

/** Up to `n` spots, those deep inside the cluster first; `random` decides between equals. */
function spots(members: readonly GeoPoint[], n: number, random: () => number): GeoPoint[] {
  const step = gridStep();
  const ranked = middles(members)
    .map((spot) => ({
      spot,
      around: members.filter((member) => metersFrom(member, spot) <= 0.75 * step).length,
      draw: random(),
    }))
    .toSorted((a, b) => b.around - a.around || a.draw - b.draw);
  const placed: GeoPoint[] = [];
  for (const { spot } of ranked) {
    if (placed.length === n) break;
    if (placed.every((other) => metersFrom(spot, other) >= 0.9 * step)) placed.push(spot);
  }
  return placed;
}

/** A cluster of the last layout. */
interface Laid {
  day: number;
  members: readonly GeoPoint[];
  points: Unplaced<ForagePlace>[];
}

/** The last layout, by cluster. A drag changes the map by a tile at a time, which leaves most clusters as they were. */
let laid = new Map<string, Laid>();

const isSame = (a: readonly GeoPoint[], b: readonly GeoPoint[]) =>
  a.length === b.length && a.every(({ lon, lat }, i) => lon === b[i]?.lon && lat === b[i]?.lat);

function pointsOf(id: string, habitat: Habitat, members: readonly GeoPoint[], day: number): Unplaced<ForagePlace>[] {
  const { perCluster, maxPerCell } = CONFIG.forage;
  // A forage point counts as a member of its own cluster.
  const n = Math.min(maxPerCell, Math.floor((members.length + 1) / (Math.max(1, perCluster) + 1)));
  if (n === 0) return [];
  return spots(members, n, rng(hash(`${id}|${day}`))).map((spot, i) => ({
    type: 'forage',
    place: habitat,
    key: `f|${id}|${i}|${day}`,
    name: '',
    ...spot,
  }));
}

/** Every forage point of a day, the same on every device whatever the order of the places. */
export function layout(places: readonly (GeoPoint & { type: string })[], day: number): Unplaced<ForagePlace>[] {
  const found = Array.from(clusters(places), ([id, { habitat, members }]): [string, Laid] => {
    const fromTheWest = members.toSorted(fromWest);
    const before = laid.get(id);
    if (before?.day === day && isSame(before.members, fromTheWest)) return [id, before];
    return [id, { day, members: fromTheWest, points: pointsOf(id, habitat, fromTheWest, day) }];
  });
  laid = new Map(found);
  return found.flatMap(([, { points }]) => points);
}
