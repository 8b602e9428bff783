import { clamp, lat2ty, lon2tx, tx2lon, ty2lat, type Projection, type WorldPoint } from '../../../map/earth/geo';
import type { GridTile } from '../../../view/live';
import type { ViewBounds } from '../../../view/types';
import { lodFor, rectDistFrom } from './detail';

/** A tile that the view needs. */
export interface TileJob extends GridTile {
  /** The zoom level of the detail that the tile needs. */
  dz: number;
  /** Metres from the focus. */
  d: number;
  /** Metres from the focus or from the point ahead of it, whichever is nearer. */
  dSel: number;
}

export interface ZoomRange {
  min: number;
  max: number;
}

/** What the camera looks at, and the limits for choosing tiles. Lengths in metres. */
export interface Sight {
  focus: WorldPoint;
  /** A point beyond the focus, seen from the camera. The tiles around it are chosen, too. */
  ahead: WorldPoint;
  bounds: ViewBounds;
  /** Height of the screen. */
  screen: number;
  radius: number;
  maxTiles: number;
  /** The zoom level that tiles are made for, a whole number. */
  level: number;
  grid: ZoomRange;
  detail: ZoomRange;
  sees(center: WorldPoint, half: WorldPoint): boolean;
  /** The detail of a tile that is on the map already. */
  detailOf(key: string): number | undefined;
}

export interface Choice {
  /** The chosen tiles, the nearest first. */
  jobs: TileJob[];
  /** The distance of the nearest tile for which there was no room, if any. */
  leftOut: number | undefined;
}

export const recKey = (z: number, x: number, y: number): string => `${z}/${x}/${y}`;

export function gridTile(proj: Projection, z: number, x: number, y: number): GridTile {
  const [west, east] = [proj.x(tx2lon(x, z)), proj.x(tx2lon(x + 1, z))];
  const [north, south] = [proj.z(ty2lat(y, z)), proj.z(ty2lat(y + 1, z))];
  const center = { x: (west + east) / 2, z: (north + south) / 2 };
  return { key: recKey(z, x, y), z, x, y, center, half: { x: (east - west) / 2, z: (south - north) / 2 } };
}

export const gridZoom = ({ level, grid }: Pick<Sight, 'level' | 'grid'>): number => clamp(level, grid.min, grid.max);

/** The tiles that the view needs, `maxTiles` at most. */
export function chooseTiles(proj: Projection, sight: Sight): Choice {
  const { bounds, maxTiles } = sight;
  const z = gridZoom(sight);
  const [left, right] = [lon2tx(bounds.west, z), lon2tx(bounds.east, z)];
  const [top, bottom] = [lat2ty(bounds.north, z), lat2ty(bounds.south, z)];
  const found: TileJob[] = [];
  for (let x = left; x <= right; x++) {
    for (let y = top; y <= bottom; y++) {
      const job = jobFor(gridTile(proj, z, x, y), sight);
      if (job) found.push(job);
    }
  }
  found.sort((a, b) => a.dSel - b.dSel);
  return { jobs: found.slice(0, maxTiles), leftOut: found[maxTiles]?.dSel };
}

function jobFor(tile: GridTile, sight: Sight): TileJob | undefined {
  const { center, half } = tile;
  const { level, detail, screen } = sight;
  const d = rectDistFrom(sight.focus, center, half);
  const dSel = Math.min(d, rectDistFrom(sight.ahead, center, half));
  if (dSel > sight.radius || !sight.sees(center, half)) return undefined;
  const now = sight.detailOf(tile.key);
  const lod = lodFor(d / screen, now === undefined ? undefined : level - now);
  return { ...tile, d, dSel, dz: clamp(level - lod, detail.min, detail.max) };
}
