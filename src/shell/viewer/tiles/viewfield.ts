import { Box3, Frustum, Matrix4, type PerspectiveCamera } from 'three';
import type { WorldPoint } from '../../../map/earth/geo';

/** The heights between which a tile has anything to show, in metres. */
const FLOOR = -5;
const ROOF = 60;

/** What the camera sees of the ground. */
export class ViewField {
  private readonly frustum = new Frustum();
  private readonly matrix = new Matrix4();
  private readonly box = new Box3();

  aim({ projectionMatrix, matrixWorldInverse }: PerspectiveCamera): void {
    this.frustum.setFromProjectionMatrix(this.matrix.multiplyMatrices(projectionMatrix, matrixWorldInverse));
    // Removes the far plane: land that the fog hides is wanted too, or the fog would never lift.
    this.frustum.planes[4]?.setComponents(0, 0, 0, 1);
  }

  readonly sees = ({ x, z }: WorldPoint, half: WorldPoint): boolean => {
    this.box.min.set(x - half.x, FLOOR, z - half.z);
    this.box.max.set(x + half.x, ROOF, z + half.z);
    return this.frustum.intersectsBox(this.box);
  };
}
