import { R_LON, RADIANS, segmentDistanceSq } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import type { RawPlace, SurfacePatch } from '../types';
import { Nearby } from './nearby';
import { boxOf, inRing, type Box } from './polygons';

/** A place to be judged, with the patch of wood or water that it stands for. */
export type Judged = Pick<RawPlace, 'lon' | 'lat' | 'folt'> & { type: string };

/** Metres in a degree, where the places lie. */
interface Scale {
  x: number;
  y: number;
}

/** A piece of wood or water, and the group that it belongs to. */
interface Patch {
  n: number;
  ring: readonly LonLat[];
  box: Box;
  /** Another patch of the group. Following `joined` from patch to patch leads to the one that represents the group. */
  joined?: Patch;
  /** Only valid for the patch that represents the group: whether any patch of the group is large enough by itself. */
  big: boolean;
  /** In the patch that represents a group that isn't `big`: the places that count towards the group's least size. */
  spots: Judged[];
}

/** Metres between two patches that still count as touching: the map's borders are drawn by hand. */
const CONTACT = 15;

/**
 * Leaves out the places of woods and waters that are too small to be worth a walk. `min` has the least size by type:
 * points of the world's grid in one patch, or places in patches that touch or have places within `m` metres.
 */
export function csoportSzures<T extends Judged>(
  items: T[],
  min: Partial<Record<string, number>>,
  m: number,
  eps = CONTACT,
): T[] {
  if (!(m > 0)) return items;
  const dropped = new Set<Judged>();
  for (const [type, least = 0] of Object.entries(min)) {
    if (least <= 1) continue;
    const places = items.filter((item) => item.type === type && Number.isFinite(item.lon) && Number.isFinite(item.lat));
    for (const place of tooSmall(places, least, m, eps)) dropped.add(place);
  }
  return dropped.size ? items.filter((item) => !dropped.has(item)) : items;
}

function tooSmall(places: readonly Judged[], least: number, m: number, eps: number): Judged[] {
  const [first] = places;
  if (!first) return [];
  const scale = { x: R_LON * Math.cos(first.lat * RADIANS), y: 110_574 };
  const patches = patchesOf(places, least);
  joinNear(patches, m, scale);
  joinTouching([...new Set(patches.values())], eps, scale);
  return lonely(patches, least, m / 3, scale);
}

/** The patch of each place. Several tiles may bring the same patch. */
function patchesOf(places: readonly Judged[], least: number): Map<Judged, Patch> {
  const bySurface = new Map<SurfacePatch, Patch>();
  const byName = new Map<string, Patch>();
  const patchOf = (place: Judged): Patch => {
    const { folt } = place;
    const known = folt && bySurface.get(folt);
    if (known) return known;
    const ring = folt?.rings[0] ?? [];
    const box = boxOf(ring.length ? ring : [[place.lon, place.lat]]);
    const corners = [box.minX, box.minY, box.maxX, box.maxY];
    const name = ring.length ? `${ring.length}|${corners.map((edge) => edge.toFixed(6)).join()}` : corners.join();
    const n = folt?.n ?? 1;
    const patch = byName.get(name) ?? { n, ring: ring.length < 3 ? [] : ring, box, big: n >= least, spots: [] };
    byName.set(name, patch);
    if (folt) bySurface.set(folt, patch);
    return patch;
  };
  return new Map(places.map((place) => [place, patchOf(place)]));
}

function groupOf(patch: Patch): Patch {
  let head = patch;
  while (head.joined) head = head.joined;
  return head;
}

/** Whether joining the groups of two patches could save a place from being left out. */
function matters(a: Patch, b: Patch): boolean {
  const [one, other] = [groupOf(a), groupOf(b)];
  return one !== other && !(one.big && other.big);
}

/** Joins the groups of two patches, which must be different groups. */
function join(a: Patch, b: Patch): void {
  const [head, other] = [groupOf(a), groupOf(b)];
  other.joined = head;
  head.big ||= other.big;
}

function joinNear(patches: ReadonlyMap<Judged, Patch>, m: number, scale: Scale): void {
  const cells = new Nearby<[Judged, Patch]>(m);
  for (const entry of patches) cells.add(entry[0].lon * scale.x, entry[0].lat * scale.y, entry);
  for (const [place, patch] of patches) {
    if (groupOf(patch).big) continue;
    for (const [near, other] of cells.around(place.lon * scale.x, place.lat * scale.y)) {
      if (matters(patch, other) && distance(place, near, scale) <= m) join(patch, other);
    }
  }
}

const distance = (a: Judged, b: Judged, { x, y }: Scale): number =>
  Math.hypot((a.lon - b.lon) * x, (a.lat - b.lat) * y);

function joinTouching(patches: readonly Patch[], eps: number, scale: Scale): void {
  const reach = { x: eps / scale.x, y: eps / scale.y };
  const eastward = patches.toSorted((a, b) => a.box.minX - b.box.minX);
  for (const [i, patch] of eastward.entries()) {
    for (let j = i + 1; ; j++) {
      const other = eastward[j];
      if (!other || other.box.minX - patch.box.maxX > reach.x) break;
      if (!meet(patch.box, other.box, reach) || !matters(patch, other)) continue;
      if (reaches(patch, other, eps, scale) || reaches(other, patch, eps, scale)) join(patch, other);
    }
  }
}

/** Whether two boxes lie no further apart than `reach`, in degrees. */
const meet = (a: Box, b: Box, reach: Scale): boolean =>
  a.minX - b.maxX <= reach.x && b.minX - a.maxX <= reach.x && a.minY - b.maxY <= reach.y && b.minY - a.maxY <= reach.y;

/** Whether a corner of one patch lies in the other or at its border. */
function reaches(from: Patch, { ring, box }: Patch, eps: number, scale: Scale): boolean {
  const [right, up] = [eps / scale.x, eps / scale.y];
  return from.ring.some(([x, y]) => {
    if (x < box.minX - right || x > box.maxX + right || y < box.minY - up || y > box.maxY + up) return false;
    return inRing(ring, x, y) || ring.some((end, i) => toEdge(x, y, ring.at(i - 1) ?? end, end, scale) <= eps);
  });
}

/** Metres from a point to the line between two others. */
function toEdge(lon: number, lat: number, from: LonLat, to: LonLat, scale: Scale): number {
  const x = (lon - from[0]) * scale.x;
  const y = (lat - from[1]) * scale.y;
  const dx = (to[0] - from[0]) * scale.x;
  const dy = (to[1] - from[1]) * scale.y;
  return Math.sqrt(segmentDistanceSq(x, y, dx, dy));
}

/** The places of groups that have too few places. Those nearer to each other than `apart` metres count as one. */
function lonely(patches: ReadonlyMap<Judged, Patch>, least: number, apart: number, scale: Scale): Judged[] {
  const small = Array.from(patches, ([place, patch]) => ({ place, group: groupOf(patch) })).filter(
    ({ group }) => !group.big,
  );
  for (const { place, group } of small) {
    const counts = group.spots.length < least && group.spots.every((spot) => distance(spot, place, scale) > apart);
    if (counts) group.spots.push(place);
  }
  return small.filter(({ group }) => group.spots.length < least).map(({ place }) => place);
}
