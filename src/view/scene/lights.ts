import { AmbientLight, Color, DirectionalLight, HemisphereLight, type Scene } from 'three';
import { clamp, type WorldPoint } from '../../map/earth/geo';
import type { Theme } from '../theme/theme3d';
import { levelLight } from './levelmaterial';
import type { Sky } from './sky';

const RADIANS = Math.PI / 180;
const FLASH_LIGHT = 1.6;

/** The sky's light, the sun with its shadow, and the flashes of a thunderstorm. */
export class Lights {
  readonly hemi = new HemisphereLight();
  readonly ambient = new AmbientLight();
  readonly sun = new DirectionalLight();
  readonly groundLight = levelLight();
  private readonly part = new Color();
  private themeAmbient = 0;
  /** The direction from the focus to the sun. */
  private readonly toSun = { x: 0, y: 1, z: 0 };

  constructor(
    scene: Scene,
    private readonly theme: Theme,
  ) {
    const { shadow, target } = this.sun;
    shadow.mapSize.set(2048, 2048);
    shadow.bias = -0.0006;
    shadow.normalBias = 0.6;
    scene.add(this.hemi, this.ambient, this.sun, target);
  }

  /**
   * Takes all lights from the theme. The sky's colour and the sun's strength also depend on how overcast the sky is.
   */
  paint(sky: Sky): void {
    const { theme } = this;
    this.hemi.groundColor.copy(theme.varColor('--hemi-ground', '#2a3450'));
    this.hemi.intensity = theme.varNum('--hemi-intensity', 1.7);
    this.themeAmbient = theme.varNum('--ambient-intensity', 0.35);
    this.ambient.intensity = this.themeAmbient;
    this.sun.color.copy(theme.varColor('--sun-color', '#ffe6c0'));
    const azimuth = theme.varNum('--sun-azimuth', 135) * RADIANS;
    const elevation = theme.varNum('--sun-elevation', 48) * RADIANS;
    this.toSun.x = Math.sin(azimuth) * Math.cos(elevation);
    this.toSun.y = Math.sin(elevation);
    this.toSun.z = -Math.cos(azimuth) * Math.cos(elevation);
    this.follow(sky);
  }

  follow(sky: Sky): void {
    this.hemi.color.copy(sky.color('--hemi-sky', '#8fb0d6'));
    const lost = sky.grade * (1 - this.theme.varNum('--sun-overcast', 1));
    this.sun.intensity = this.theme.varNum('--sun-intensity', 1.5) * (1 - lost);
    this.lightLevelGround();
  }

  /** Moves the sun with the focus, and fits the box in which it casts shadows to the visible ground. */
  updateSun(focus: WorldPoint, radius: number): void {
    const { position, target, shadow } = this.sun;
    const distance = Math.max(600, 2 * radius);
    position.set(focus.x + this.toSun.x * distance, this.toSun.y * distance, focus.z + this.toSun.z * distance);
    target.position.set(focus.x, 0, focus.z);
    if (!this.sun.castShadow) return;
    const box = shadow.camera;
    const half = clamp(radius, 200, 2500);
    const far = 3 * distance;
    if (box.right === half && box.far === far) return;
    box.left = -half;
    box.bottom = -half;
    box.right = half;
    box.top = half;
    box.near = 10;
    box.far = far;
    box.updateProjectionMatrix();
  }

  flash(on: boolean): void {
    const light = this.themeAmbient + (on ? FLASH_LIGHT : 0);
    if (Math.abs(light - this.ambient.intensity) <= 0.01) return;
    this.ambient.intensity = light;
    this.lightLevelGround();
  }

  /** Computes how the engine would light a surface that faces straight up, and one that faces down. */
  private lightLevelGround(): void {
    const { hemi, ambient, sun, toSun } = this;
    const front = this.groundLight.front.value.copy(hemi.color).multiplyScalar(hemi.intensity);
    const back = this.groundLight.back.value.copy(hemi.groundColor).multiplyScalar(hemi.intensity);
    front.add(this.part.copy(sun.color).multiplyScalar(sun.intensity * Math.max(0, toSun.y)));
    for (const side of [front, back]) {
      side.add(this.part.copy(ambient.color).multiplyScalar(ambient.intensity)).multiplyScalar(1 / Math.PI);
    }
  }
}
