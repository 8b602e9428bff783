import { Box3, BufferAttribute, BufferGeometry, Group, Mesh, Points, Sphere, type Material } from 'three';
import type { FeatureGroup, TileFeature } from '../../map/tiles/types';
import type { FaceFeatures, SceneMaterials, TileObject } from '../types';
import { TileFill, type FillOptions } from './filltile';
import type { DotArrays, MeshArrays } from './tribuf';

export interface TileBuildOptions extends FillOptions {
  materials: SceneMaterials;
  /** Whether surfaces carry patterns. */
  uv: boolean;
}

/** The order in which the layers are drawn. Which surface hides another depends on their heights (`heights.ts`). */
export const GROUP_ORDER = [
  'landuse',
  'nature',
  'water',
  'other',
  'boundary',
  'railway',
  'roads',
  'buildings',
  'poi',
  'places',
] as const satisfies FeatureGroup[];

const DOTS_ORDER = 50;

/** Builds a display tile as one object with a mesh for each layer, so that a frame needs few draw calls. */
export function buildTileObject({ features }: { features: TileFeature[] }, options: TileBuildOptions): TileObject {
  const { center, materials, theme, uv } = options;
  const pattern = { ...center, scale: Math.max(1, theme.varNum('--texture-scale', 30)) };
  const { triangles, dots } = new TileFill(features, options);
  const object = new Group();
  object.position.set(center.x, 0, center.z);
  const groups = new Map<string, Group>();

  GROUP_ORDER.forEach((group, order) => {
    const ownSurfaces = triangles.layers.filter((key) => key.startsWith(`${group}:`));
    for (const key of [group, ...ownSurfaces]) {
      const parts: (Mesh | Points)[] = [];
      if (triangles.layers.includes(key)) {
        const arrays = triangles.arrays(key, uv && group !== 'buildings' ? pattern : null);
        parts.push(meshOf(arrays, group, materialOf(materials, group, key), order));
      }
      const cloud = dots.get(key);
      if (cloud) parts.push(cloudOf(cloud.arrays(), group, group === 'places' ? materials.place : materials.poi));
      if (!parts.length) continue;

      const holder = new Group().add(...parts);
      holder.name = key;
      groups.set(key, holder);
      object.add(holder);
    }
  });
  triangles.free();
  return { object, features, groups };
}

/** Frees the tile's geometries, but not its materials, which belong to the scene. */
export function disposeTileObject({ object }: TileObject): void {
  object.traverse((part) => {
    if (part instanceof Mesh || part instanceof Points) part.geometry.dispose();
  });
  object.clear();
}

function materialOf({ building, ground, surface }: SceneMaterials, group: FeatureGroup, key: string): Material {
  if (group === 'buildings') return building;
  return surface?.[key] ?? surface?.[group] ?? ground;
}

function meshOf(arrays: MeshArrays, group: FeatureGroup, material: Material, order: number): Mesh {
  const geometry = geometryOf(arrays);
  geometry.setAttribute('normal', new BufferAttribute(arrays.normal, 3));
  if (arrays.uv) geometry.setAttribute('uv', new BufferAttribute(arrays.uv, 2));
  const mesh = new Mesh(geometry, material);
  mesh.castShadow = mesh.receiveShadow = group === 'buildings';
  mesh.renderOrder = order;
  mesh.userData['group'] = group;
  return mesh;
}

function cloudOf(arrays: DotArrays, group: FeatureGroup, material: Material): Points {
  const cloud = new Points(geometryOf(arrays), material);
  cloud.renderOrder = DOTS_ORDER;
  cloud.userData['group'] = group;
  return cloud;
}

function geometryOf({ position, color, faceFeature }: DotArrays): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position, 3));
  geometry.setAttribute('color', new BufferAttribute(color, 3));
  geometry.userData = { faceFeature } satisfies FaceFeatures;
  geometry.boundingSphere = sphereAround(position);
  return geometry;
}

/**
 * A sphere around the box of all vertices. It is somewhat larger than the one that the engine would compute, but takes
 * a fraction of the time.
 */
function sphereAround(position: Float32Array): Sphere {
  const box = new Box3();
  const { min, max } = box;
  for (let i = 0; i < position.length; i += 3) {
    const x = position[i] as number;
    const y = position[i + 1] as number;
    const z = position[i + 2] as number;
    if (x < min.x) min.x = x;
    if (x > max.x) max.x = x;
    if (y < min.y) min.y = y;
    if (y > max.y) max.y = y;
    if (z < min.z) min.z = z;
    if (z > max.z) max.z = z;
  }
  return box.getBoundingSphere(new Sphere());
}
