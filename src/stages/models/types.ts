import type { AnimationClip, Object3D } from 'three';

/** A parsed model, shared by all stages that show it: they clone the scene and never change the original. */
export interface LoadedModel {
  scene: Object3D;
  animations: AnimationClip[];
}
