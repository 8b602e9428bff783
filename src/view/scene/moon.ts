import {
  SRGBColorSpace,
  Sprite,
  SpriteMaterial,
  TextureLoader,
  Vector3,
  type PerspectiveCamera,
  type Scene,
} from 'three';
import type { Daypart } from '../../foundation/config/types';

export interface MoonOptions {
  show?: boolean;
  image?: string;
  dayparts?: readonly Daypart[];
  /** Degrees, from north clockwise. */
  azimuth?: number;
  elevation?: number;
  /** Share of the view's height. */
  size?: number;
}

const RADIANS = Math.PI / 180;

export class Moon {
  private readonly sprite: Sprite;
  private readonly dayparts: readonly Daypart[];
  private readonly size: number;
  /** The direction from the camera to the moon. */
  private readonly toMoon: Vector3;

  constructor(scene: Scene, options: MoonOptions = {}) {
    const { image = 'icons/sky/moon.webp', dayparts = ['dusk', 'night'], azimuth = 320, elevation = 6 } = options;
    this.dayparts = dayparts;
    this.size = options.size ?? 0.075;
    const level = Math.cos(elevation * RADIANS);
    this.toMoon = new Vector3(
      Math.sin(azimuth * RADIANS) * level,
      Math.sin(elevation * RADIANS),
      -Math.cos(azimuth * RADIANS) * level,
    );
    const material = new SpriteMaterial({ opacity: 0, depthTest: false, depthWrite: false, fog: false });
    this.sprite = new Sprite(material);
    this.sprite.visible = false;
    this.sprite.renderOrder = -5;
    if (options.show === false) return;
    // If the picture can't be loaded, there is just no moon.
    new TextureLoader().load(image, (picture) => {
      picture.colorSpace = SRGBColorSpace;
      material.map = picture;
      material.needsUpdate = true;
      scene.add(this.sprite);
    });
  }

  /**
   * To be called each frame. Keeps the moon at its place in the sky, and fades it in or out with the part of the day.
   */
  place(camera: PerspectiveCamera, daypart: Daypart): void {
    const { material, position, scale } = this.sprite;
    if (!material.map) return;
    const wanted = this.dayparts.includes(daypart) ? 1 : 0;
    const left = wanted - material.opacity;
    material.opacity = Math.abs(left) > 0.01 ? material.opacity + 0.06 * left : wanted;
    this.sprite.visible = material.opacity > 0.01;
    if (!this.sprite.visible) return;
    const distance = Math.min(camera.far / 2, 12_000);
    position.copy(this.toMoon).multiplyScalar(distance).add(camera.position);
    scale.setScalar(2 * Math.tan((camera.fov / 2) * RADIANS) * distance * this.size);
  }
}
