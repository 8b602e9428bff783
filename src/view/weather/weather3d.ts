import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  Group,
  NormalBlending,
  Points,
  PointsMaterial,
  type Camera,
  type Object3D,
} from 'three';
import type { Daypart } from '../../foundation/config/types';
import type { WeatherConditions } from '../../foundation/weather';
import type { WorldPoint } from '../../map/earth/geo';
import type { Theme } from '../theme/theme3d';
import { rainTexture, snowTexture } from './drops';
import { fallBox, fallSpeed, Swarm, whatFalls, type Falling } from './particles';

export interface WeatherFxOptions {
  precipitation?: boolean;
  maxParticles?: number;
}

/** The particles are made again when the strength of rain or snow changes by more than this. */
const NOTICED = 0.05;
/** Each kind of drop or flake is `step` pixels larger than the one before; the first is `size` pixels large. */
const LOOKS = {
  rain: { texture: rainTexture, color: '#cfe3f5', opacity: 0.55, size: 16, step: 5, blending: AdditiveBlending },
  snow: { texture: snowTexture, color: '#ffffff', opacity: 0.9, size: 8, step: 4, blending: NormalBlending },
};

/**
 * Where each kind of particle falls, from 0 at the focus to 1 at the camera. If all fell around the focus, they would
 * fill only the upper half of the tilted view. Larger drops are mostly nearer.
 */
const NEARNESS = [0, 0.45, 0.3, 0.55, 0.65];

interface Layer {
  swarm: Swarm;
  points: Points<BufferGeometry, PointsMaterial>;
}

/** Rain and snow over the ground that the camera looks at. */
export class WeatherFx {
  daypart: Daypart = 'day';
  private readonly root = new Group();
  private layers: Layer[] = [];
  private snowy = false;
  private conditions: WeatherConditions = { cloudCover: 0, rain: 0, snow: 0, fog: false, thunder: false, wind: 0 };
  private time = 0;

  constructor(
    private readonly scene: Object3D,
    private readonly theme: Theme,
    private readonly options: WeatherFxOptions = {},
  ) {
    scene.add(this.root);
  }

  setConditions(conditions: WeatherConditions): void {
    const { rain, snow } = this.conditions;
    this.conditions = { ...this.conditions, ...conditions };
    const change = Math.max(Math.abs(this.conditions.rain - rain), Math.abs(this.conditions.snow - snow));
    if (change > NOTICED) this.build();
  }

  /** The colours change only with the next `refreshTheme`. */
  setDaypart(daypart: Daypart): void {
    this.daypart = daypart;
  }

  refreshTheme(): void {
    this.build();
  }

  update(dt: number, camera: Camera, focus: WorldPoint, mpp: number): void {
    this.time += dt;
    if (!this.layers.length) return;
    const { x, y, z } = camera.position;
    const box = fallBox(Math.hypot(x - focus.x, y, z - focus.z));
    const { fall, drift } = fallSpeed(mpp, this.snowy, this.conditions.wind);
    const sway = this.snowy ? 26 * mpp : 0;
    this.layers.forEach(({ swarm, points }, kind) => {
      const near = NEARNESS[kind % NEARNESS.length] as number;
      const size = 1 - near;
      swarm.step((fall * dt) / box, (drift * dt) / box, box * size, sway * size, this.time);
      points.geometry.getAttribute('position').needsUpdate = true;
      points.position.set(focus.x + (x - focus.x) * near, 0, focus.z + (z - focus.z) * near);
    });
  }

  dispose(): void {
    this.clear();
    this.scene.remove(this.root);
  }

  private build(): void {
    this.clear();
    const falling = this.options.precipitation ? whatFalls(this.conditions, this.options.maxParticles || 900) : null;
    if (!falling) return;
    this.snowy = falling.snowy;
    this.layers = Array.from({ length: falling.kinds }, (_, kind) => this.layer(falling, kind));
    this.root.add(...this.layers.map(({ points }) => points));
  }

  private layer({ snowy, each }: Falling, kind: number): Layer {
    const name = snowy ? 'snow' : 'rain';
    const look = LOOKS[name];
    const swarm = new Swarm(each, Math.random);
    const positions = new BufferAttribute(swarm.positions, 3).setUsage(DynamicDrawUsage);
    const material = new PointsMaterial({
      map: look.texture(kind),
      color: this.theme.varColor(`--${name}-color`, look.color),
      opacity: this.theme.varNum(`--${name}-opacity`, look.opacity),
      size: look.size + look.step * kind,
      blending: look.blending,
      sizeAttenuation: false,
      transparent: true,
      depthTest: false,
      depthWrite: false,
      fog: false,
    });
    const points = new Points(new BufferGeometry().setAttribute('position', positions), material);
    points.frustumCulled = false;
    points.renderOrder = 95;
    return { swarm, points };
  }

  private clear(): void {
    for (const { points } of this.layers) {
      points.geometry.dispose();
      points.material.map?.dispose();
      points.material.dispose();
    }
    this.layers = [];
    this.root.clear();
  }
}
