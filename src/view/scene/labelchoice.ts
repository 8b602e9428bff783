import type { Projection, WorldPoint } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import type { TileFeature } from '../../map/tiles/types';
import { isBuried } from '../tiles/buried';

export interface LabelOptions {
  /** Layer groups whose features are named. */
  groups: readonly string[];
  maxPerTile: number;
  /** The limit while minor roads are named, too. */
  maxPerTileMinor: number;
  /** The same name isn't repeated within this many pixels. */
  dedupePx: number;
  /** Names farther from the focus than this many heights of the view are hidden. */
  maxScreens: number;
  /** Subtypes of roads that are named only when the map is zoomed in far enough. */
  minorRoads: readonly string[];
}

export const LABEL_DEFAULTS: LabelOptions = {
  groups: ['places', 'water', 'roads', 'nature'],
  maxPerTile: 14,
  maxPerTileMinor: 34,
  dedupePx: 260,
  maxScreens: 1,
  minorRoads: [],
};

export interface NamedPoint {
  text: string;
  world: WorldPoint;
}

/** The names on the map by their text, to keep a street from being named at every corner. */
export class NameIndex<T extends NamedPoint> {
  private readonly byText = new Map<string, Set<T>>();

  add(name: T): void {
    const same = this.byText.get(name.text);
    if (same) same.add(name);
    else this.byText.set(name.text, new Set([name]));
  }

  remove(name: T): void {
    const same = this.byText.get(name.text);
    same?.delete(name);
    if (!same?.size) this.byText.delete(name.text);
  }

  taken(text: string, { x, z }: WorldPoint, radius: number): boolean {
    for (const { world } of this.byText.get(text) ?? []) {
      if ((world.x - x) ** 2 + (world.z - z) ** 2 < radius ** 2) return true;
    }
    return false;
  }
}

/** The name that the map shows for a feature; null if it shows none at this detail. */
export function labelText({ properties }: TileFeature, options: LabelOptions, detail: boolean): string | null {
  const { g, s, name, ref } = properties;
  if (isBuried(properties)) return null;
  if (!options.groups.includes(g) || (!detail && g === 'roads' && options.minorRoads.includes(s))) return null;
  return name || ref || null;
}

/** Where a feature's name stands: at its own label point, in the middle of its line or of its outline. */
export function labelPoint({ geometry: { type, coordinates }, properties: { label } }: TileFeature): LonLat | null {
  if (label) return label;
  if (type === 'Point') return coordinates;
  if (type === 'LineString') return middle(coordinates);
  if (type === 'MultiLineString') return middle(coordinates[0]);
  return centroid(type === 'Polygon' ? coordinates[0] : coordinates[0]?.[0]);
}

const middle = (line: LonLat[] = []): LonLat | null => line[line.length >> 1] ?? null;

/** The mean of a ring's points. */
export function centroid(ring: LonLat[] = []): LonLat | null {
  if (!ring.length) return null;
  const sum = (axis: 0 | 1) => ring.reduce((total, point) => total + point[axis], 0);
  return [sum(0) / ring.length, sum(1) / ring.length];
}

export interface LabelChoice extends NamedPoint {
  feature: TileFeature;
}

/** Chooses the first features of a tile that can be named, up to the limit. */
export function chooseLabels(
  features: TileFeature[],
  proj: Projection,
  names: NameIndex<NamedPoint>,
  options: LabelOptions,
  detail: boolean,
  dz: number,
): LabelChoice[] {
  const limit = detail ? options.maxPerTileMinor : options.maxPerTile;
  const radius = proj.mpp(dz) * options.dedupePx;
  const chosen: LabelChoice[] = [];
  const own = new NameIndex();
  for (const feature of features) {
    if (chosen.length >= limit) break;
    const text = labelText(feature, options, detail);
    const point = text && labelPoint(feature);
    if (!text || !point) continue;
    const world = { x: proj.x(point[0]), z: proj.z(point[1]) };
    if (names.taken(text, world, radius) || own.taken(text, world, radius)) continue;
    const choice = { feature, text, world };
    chosen.push(choice);
    own.add(choice);
  }
  return chosen;
}
