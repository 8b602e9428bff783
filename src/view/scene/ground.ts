import { BufferAttribute, Mesh, MeshLambertMaterial, PlaneGeometry, type Scene, type Texture } from 'three';
import type { WorldPoint } from '../../map/earth/geo';
import type { Theme } from '../theme/theme3d';
import { levelMaterial, type LevelLight } from './levelmaterial';
import { applyPattern, type Surfaces } from './surfaces';

/** Below the layers of all tiles. */
export const GROUND_Y = -0.2;

/** The land beneath and around the tiles. */
export class Ground {
  readonly mesh: Mesh;
  private readonly plain;
  /** Shows shadows, but takes longer to draw. */
  private readonly shaded = new MeshLambertMaterial();
  private pattern: Texture | null = null;
  private patternScale = 30;

  constructor(
    scene: Scene,
    private readonly theme: Theme,
    light: LevelLight,
  ) {
    // With vertex colours, as the tiles have them, so that one shader serves both.
    const plane = new PlaneGeometry().setAttribute('color', new BufferAttribute(new Float32Array(12).fill(1), 3));
    this.plain = levelMaterial(light);
    this.mesh = new Mesh(plane, this.plain);
    this.mesh.rotation.x = -Math.PI / 2;
    this.mesh.position.y = GROUND_Y;
    this.mesh.receiveShadow = true;
    // After the tiles, which cover most of it.
    this.mesh.renderOrder = 40;
    scene.add(this.mesh);
  }

  paint({ paper }: Surfaces): void {
    this.pattern?.dispose();
    // A copy, since its `repeat` is set for the size of the land. Both share one picture.
    this.pattern = paper?.clone() ?? null;
    this.patternScale = Math.max(1, this.theme.varNum('--texture-scale', 30));
    for (const material of [this.plain, this.shaded]) {
      applyPattern(material, this.pattern);
      material.color.multiply(this.theme.groundColor());
    }
  }

  takeShadows(on: boolean): void {
    this.mesh.material = on ? this.shaded : this.plain;
  }

  /** Moves the land with the focus, while its pattern stays in place. */
  follow({ x, z }: WorldPoint, viewRadius: number): void {
    const size = Math.max(20_000, 8 * viewRadius);
    this.mesh.scale.set(size, size, 1);
    this.mesh.position.x = x;
    this.mesh.position.z = z;
    if (!this.pattern) return;
    const repeats = size / this.patternScale;
    this.pattern.repeat.set(repeats, repeats);
    this.pattern.offset.set((x / this.patternScale - repeats / 2) % 1, (-z / this.patternScale - repeats / 2) % 1);
  }
}
