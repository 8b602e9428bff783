import type { Projection, WorldPoint } from '../map/earth/geo';
import type { TileFeature } from '../map/tiles/types';
import type { SiteRecord } from '../map/worker/messages';
import type { TpsCamera } from './camera/camera3d';
import type { MapScene } from './scene/scene3d';
import type { Theme } from './theme/theme3d';
import type { TourRoute } from './tour/tour3d';

/** A square of the grid; sizes in metres of the projection. */
export interface GridTile {
  /** "z/x/y" */
  key: string;
  z: number;
  x: number;
  y: number;
  center: WorldPoint;
  /** Half its width and height. */
  half: WorldPoint;
}

/** A tile on the map, with the worker's data for it. */
export interface TileRecord extends GridTile {
  /** The detail zoom for which the tile was made. */
  dz: number;
  features: TileFeature[];
  /** The features that decide where places stand, at a fixed detail; null if `features` is to be used instead. */
  poiFeatures: TileFeature[] | null;
  sites: SiteRecord[];
  /** Whether the tile belongs to a grid that is being replaced. */
  stale: boolean;
}

/** The tiles of the running map. */
export interface LiveTiles {
  readonly records: ReadonlyMap<string, TileRecord>;
  /** Lets the next frames fetch the tiles that the view lacks. */
  requestUpdate(): void;
  /** To be called when the device's maps have changed. Forgets every tile, also those still loading. */
  restart(): void;
  /** To be called when the theme has changed. Recolours the scene, and draws every tile again, the nearest first. */
  repaint(): void;
}

/** The running map. The code of its parts loads when the map starts: import only their types. */
export interface Viewer {
  readonly proj: Projection;
  readonly theme: Theme;
  readonly scene: MapScene;
  readonly tourRoute: TourRoute;
  readonly cam: TpsCamera;
  readonly tiles: LiveTiles;
  /**
   * Whether the view came from the page's address or from before a reload. The first position fix then keeps its zoom.
   */
  readonly openedWithView: boolean;
  /** Whether the view moves fast, or did a moment ago. */
  moving: boolean;
}

let running: Viewer | undefined;

/** The running map; none before it started. */
export const viewer = (): Viewer | undefined => running;

export const setViewer = (started: Viewer): void => void (running = started);
