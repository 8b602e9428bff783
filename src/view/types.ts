import type { Color, Group, Material } from 'three';
import type { WorldPoint } from '../map/earth/geo';
import type { FeatureGroup, TileFeature } from '../map/tiles/types';

/** A colour of the style sheet: sRGB bytes and an opacity above 0. An invisible colour is null. */
export interface RgbaColor {
  r: number;
  g: number;
  b: number;
  a: number;
}

/** How the theme draws one kind of map feature. Shared by every reader: never changed after it is made. */
export interface LayerStyle {
  fill: RgbaColor | null;
  stroke: RgbaColor | null;
  /** Style pixels, which `--road-width-scale` turns into metres. */
  strokeWidth: number;
  dash: readonly [on: number, off: number] | null;
  /** The colour of the edges on both sides of a line, and their width in style pixels. */
  casing: RgbaColor | null;
  casingW: number | null;
  /** Style pixels from one railway sleeper to the next. */
  tieGap: number | null;
  /** The size of a sleeper across and along the track, as multiples of the line's width. */
  tieLen: number | null;
  tieW: number | null;
  tieColor: RgbaColor | null;
  labelColor: RgbaColor | null;
  /** Metres. */
  height: number | null;
  width: number | null;
  /** The layer's height above the ground, in layer-height units (`tiles/heights.ts`). */
  y: number | null;
}

/** The part of the theme that the meshes use. Tests pass a plain record. */
export interface ThemeStyles {
  styleFor(group: string, subtype: string): LayerStyle;
  /** The renderer's colour for `color` laid over `under`, or over the ground. */
  bake(color: RgbaColor, under?: RgbaColor): Color;
  varNum(name: string, fallback: number): number;
}

/** The materials that all tiles share; the scene owns them. */
export interface SceneMaterials {
  ground: Material;
  building: Material;
  poi: Material;
  place: Material;
  /** Patterned surfaces by group or "group:subtype"; absent without patterns. */
  surface?: Record<string, Material>;
}

/** The `geometry.userData` of every mesh and point cloud of a tile, used for picking. */
export interface FaceFeatures {
  /** The feature id of each triangle, or of each dot. */
  faceFeature: Int32Array;
}

export interface TileObject {
  /** Stands at the tile's centre. Its meshes and point clouds name their layer group in `userData.group`. */
  object: Group;
  /** A feature id in the geometry is an index into this list. */
  features: TileFeature[];
  /** One holder for each layer that has anything. */
  groups: Map<string, Group>;
  /** The detail zoom for which the tile was made. Set by the shell. */
  dz?: number;
  /** The names that stand on the tile. Set by the scene. */
  labels?: MapLabel[] | null;
}

/** A name that stands above the map. */
export interface MapLabel {
  group: FeatureGroup;
  world: WorldPoint;
  text: string;
  /** Whether the name is shown: it has room on the screen, and its picture is drawn. */
  visible: boolean;
  /** Whether the name's tile belongs to an old grid, below the current tiles. */
  stale: boolean;
  /** Page pixels. */
  px: { w: number; h: number };
}

/** The values to which the fog at the edge of the loaded tiles is fitted in each frame. */
export interface FogFit {
  /** The radius of the circle that loaded tiles cover, and how far ahead of the focus its centre lies; in metres. */
  cover: number;
  ahead: number;
  /** The distance from the camera to the focus. */
  dist: number;
  /** In radians. At a right angle, the camera looks straight down. */
  pitch: number;
  /** The tangent of half the camera's vertical field of view. */
  tanHalf: number;
  aspect: number;
}

/** Degrees. */
export interface ViewBounds {
  west: number;
  east: number;
  north: number;
  south: number;
}
