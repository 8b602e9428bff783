import { Raycaster, Vector2, type Camera, type Intersection, type Mesh, type Vector3 } from 'three';
import type { TileFeature } from '../../map/tiles/types';
import type { FaceFeatures } from '../types';
import type { TileSet } from './tileset';

export interface PickHit {
  feature: TileFeature;
  /** In world metres. */
  point: Vector3;
  group: string;
}

const ray = new Raycaster();

/** The nearest feature under a point in device coordinates. `mpp`: metres per pixel. */
export function pickFeature({ root, tiles }: TileSet, camera: Camera, at: Vector2, mpp: number): PickHit | null {
  ray.params.Points.threshold = Math.max(2, 6 * mpp);
  ray.setFromCamera(at, camera);
  for (const hit of ray.intersectObject(root)) {
    const id = featureId(hit);
    const feature = id === undefined ? undefined : tiles.get(hit.object.userData['tile'])?.features[id];
    if (feature) return { feature, point: hit.point, group: hit.object.userData['group'] };
  }
  return null;
}

function featureId({ object, faceIndex, index }: Intersection): number | undefined {
  if (!object.visible || !object.parent?.visible) return undefined;
  const { faceFeature } = ((object as Partial<Mesh>).geometry?.userData ?? {}) as Partial<FaceFeatures>;
  return faceFeature?.[faceIndex ?? index ?? -1];
}
