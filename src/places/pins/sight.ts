import { Vector3, type PerspectiveCamera } from 'three';
import { clamp, type WorldPoint } from '../../map/earth/geo';
import type { MapScene } from '../../view/scene/scene3d';

/** A point on the map's part of the page, in pixels. */
export interface PixelPoint {
  x: number;
  y: number;
}

/** A place as the player sees it. */
export interface Seen extends PixelPoint {
  /** The opacity of the place's mark: the denser the fog, the lower. */
  opacity: number;
}

/** Marks fade between these two amounts of fog, down to the opacity `least`: far places can still be tapped. */
const FADE = { from: 0.4, to: 0.9, least: 0.35 };

export function fogOpacity(fog: number): number {
  const lost = clamp((fog - FADE.from) / (FADE.to - FADE.from), 0, 1);
  return Math.round((1 - (1 - FADE.least) * lost) * 100) / 100;
}

/** Finds points of the ground on the screen. Call `aim` in each frame; `look` returns the same object every time. */
export class Sight {
  private readonly point = new Vector3();
  private readonly seen: Seen = { x: 0, y: 0, opacity: 1 };
  private scene!: MapScene;
  private camera!: PerspectiveCamera;

  aim(scene: MapScene, camera: PerspectiveCamera): void {
    this.scene = scene;
    this.camera = camera;
  }

  /** Returns undefined for a place behind the camera, or further outside the screen than `margin` pixels. */
  look(place: WorldPoint, margin: number): Readonly<Seen> | undefined {
    const { seen, scene } = this;
    const isAhead = this.project(place, seen);
    const isOff = seen.x < -margin || seen.x > scene.w + margin || seen.y < -margin || seen.y > scene.h + margin;
    if (!isAhead || isOff) return undefined;
    seen.opacity = fogOpacity(scene.fogAt(place.x, place.z, this.camera));
    return seen;
  }

  private project({ x, z }: WorldPoint, into: PixelPoint): boolean {
    const { point, scene } = this;
    point.set(x, 0, z).applyMatrix4(this.camera.matrixWorldInverse);
    // The camera's far plane doesn't count: it moves with the fog, and a place that the fog hides keeps its mark.
    const isAhead = point.z < 0;
    point.applyMatrix4(this.camera.projectionMatrix);
    into.x = (point.x / 2 + 0.5) * scene.w;
    into.y = (0.5 - point.y / 2) * scene.h;
    return isAhead;
  }
}
