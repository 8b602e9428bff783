import type { AnimationClip, Object3D } from 'three';

/** A parsed enemy, shared by all who show it: clone the scene, change nothing of it. */
export interface LoadedModel {
  scene: Object3D;
  animations: AnimationClip[];
}
