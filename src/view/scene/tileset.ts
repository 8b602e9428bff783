import { Group } from 'three';
import type { TileObject } from '../types';
import { disposeTileObject } from '../tiles/build3d';
import { GROUND_Y, type Ground } from './ground';
import type { Labels } from './labels';

/** Metres by which tiles of an old grid are lowered, so that their areas and roads lie below those of the new tiles. */
const STALE_DROP = 6;

/** The tiles that are on the map, under the caller's keys. */
export class TileSet {
  readonly root = new Group();
  readonly tiles = new Map<string, TileObject>();
  private readonly stale = new Set<string>();

  constructor(
    private readonly ground: Ground,
    private readonly labels: Labels,
    /** Layers that no tile shows. */
    private readonly hiddenGroups: Set<string>,
  ) {}

  add(key: string, tile: TileObject): void {
    tile.object.traverse((part) => (part.userData['tile'] = key));
    for (const [name, holder] of tile.groups) holder.visible = !this.hiddenGroups.has(name);
    if (this.labels.shown) this.labels.build(tile);
    this.root.add(tile.object);
    this.tiles.set(key, tile);
  }

  remove(key: string): void {
    const tile = this.tiles.get(key);
    if (!tile) return;
    this.labels.drop(tile);
    this.root.remove(tile.object);
    disposeTileObject(tile);
    this.tiles.delete(key);
    this.noteStale(key, false);
  }

  clear(): void {
    for (const key of this.tiles.keys()) this.remove(key);
  }

  /** Lowers a tile of an old grid below the new tiles, or raises it again. */
  setStale(key: string, stale: boolean): void {
    const tile = this.tiles.get(key);
    if (!tile) return;
    tile.object.position.y = stale ? -STALE_DROP : 0;
    for (const label of tile.labels ?? []) label.stale = stale;
    this.noteStale(key, stale);
  }

  setGroupVisible(name: string, visible: boolean): void {
    if (visible) this.hiddenGroups.delete(name);
    else this.hiddenGroups.add(name);
    for (const { groups } of this.tiles.values()) {
      const holder = groups.get(name);
      if (holder) holder.visible = visible;
    }
  }

  /** Whether anything on the map throws a shadow: only buildings do. */
  get castsShadow(): boolean {
    return [...this.tiles.values()].some(({ groups }) => groups.get('buildings')?.visible);
  }

  private noteStale(key: string, stale: boolean): void {
    if (stale) this.stale.add(key);
    else this.stale.delete(key);
    this.ground.mesh.position.y = this.stale.size ? -STALE_DROP - 2 : GROUND_Y;
  }
}
