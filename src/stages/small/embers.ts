import {
  type Box3,
  type ColorRepresentation,
  MathUtils,
  type PerspectiveCamera,
  type Scene,
  type Texture,
  Vector3,
  type Vector3Like,
} from 'three';
import { glow, lightTexture } from './light';
import { type Mote, SpritePool } from './spritepool';

export interface EmberSettings {
  /** New embers per second. */
  rate?: number;
  /** How many float at once. */
  max?: number;
}

/** `launch` gets `fel` and `meret` as shares of the figure's height, and turns them into metres. */
interface Flight {
  /** How far the ember rises in a second. */
  fel: number;
  /** How strongly the wind moves the ember. */
  kitett: number;
  meret: number;
}

const PIXELS = 64;
const ORDER = 9;
const TINTS = ['#ff3b18', '#ff5a22', '#e8331a', '#ff7a34'];
const BODY_TINTS = ['#ff7a34', '#ffa040', '#ff5a22', '#ffc05a'];
/** How many more may float while a body crumbles. */
const BODY_MAX = 120;
/** The most embers that begin in one step, so that the field doesn't pop up all at once after a pause. */
const MOST_BIRTHS = 4;
const { randFloat, randInt } = MathUtils;

const forward = new Vector3();
const sideways = new Vector3();

let painted: Texture | undefined;

/** A wide halo around a small, bright core. Painted once for all stages. */
const emberTexture = (): Texture =>
  (painted ??= lightTexture(PIXELS, (pen) => {
    glow(pen, 0, 0.5, { 0: 0.55, 0.45: 0.13, 1: 0 });
    glow(pen, 0, 0.15, { 0: 1, 0.55: 0.7, 1: 0 });
  }));

/** Embers around a figure: a field of them while the player gets ready, and many more from a body that crumbles. */
export class Embers {
  private readonly pool: SpritePool<Flight>;
  private readonly tints: ColorRepresentation[];
  private readonly rate: number;
  private readonly max: number;
  private on = false;
  private clock = randFloat(0, 100);
  private due = 0;

  constructor(
    scene: Scene,
    private readonly camera: PerspectiveCamera,
    tint: ColorRepresentation,
    { rate = 20, max = 36 }: EmberSettings = {},
  ) {
    this.pool = new SpritePool(scene, { map: emberTexture() }, ORDER);
    this.tints = [...TINTS, tint];
    this.rate = rate;
    this.max = max;
  }

  /** Starts or ends the field of embers. Those that already float live out their lives. */
  set(on: boolean): void {
    this.on = on;
    this.due = 0;
  }

  /** Lets embers rise from a body's half that faces the player. */
  testbol(count: number, { min, max }: Box3, height: number): void {
    for (let left = count; left > 0; left--) {
      const flight = { fel: randFloat(0.45, 1.05), kitett: randFloat(0.5, 1.6), meret: randFloat(0.028, 0.07) };
      const ember = this.launch(this.max + BODY_MAX, randFloat(0.8, 1.9), flight, height, BODY_TINTS);
      if (!ember) return;
      const z = randFloat((min.z + max.z) / 2, max.z);
      ember.sprite.position.set(randFloat(min.x, max.x), randFloat(min.y, max.y), z);
    }
  }

  private launch(
    limit: number,
    life: number,
    { fel, kitett, meret }: Flight,
    height: number,
    tints: ColorRepresentation[],
  ): (Mote & Flight) | undefined {
    const ember = this.pool.take(limit, life, { fel: fel * height, kitett, meret: meret * height });
    ember?.sprite.material.color.set(tints[randInt(0, tints.length - 1)] ?? 'white');
    ember?.sprite.scale.setScalar(ember.meret);
    return ember;
  }

  step(dt: number, figure: Vector3Like): void {
    this.clock += dt;
    if (this.on) this.addEmbers(dt, figure);
    // Two slow waves that are in step again only after ten minutes, so that the drift doesn't visibly repeat.
    const wind = Math.sin(0.9 * this.clock) * 0.7 + Math.sin(0.37 * this.clock + 1.3) * 0.45;
    this.pool.step(dt, ({ sprite, fel, kitett, meret }, age) => {
      sprite.position.y += fel * dt;
      sprite.position.x += wind * kitett * figure.x * 0.42 * dt;
      const flicker = 0.82 + 0.18 * Math.sin(7 * this.clock + 11 * kitett);
      sprite.material.opacity = 0.95 * flicker * Math.min(age / 0.12, (1 - age) / 0.88);
      sprite.scale.setScalar(meret * (1 - 0.35 * age));
    });
  }

  private addEmbers(dt: number, figure: Vector3Like): void {
    this.due += dt * this.rate;
    const births = Math.floor(this.due);
    this.due -= births;
    for (let left = Math.min(MOST_BIRTHS, births); left > 0; left--) {
      const flight = { fel: randFloat(0.22, 0.62), kitett: randFloat(0.35, 1.35), meret: randFloat(0.024, 0.058) };
      const ember = this.launch(this.max, randFloat(1.4, 3.1), flight, figure.y, this.tints);
      if (ember) this.spread(ember.sprite.position, figure);
    }
  }

  /** Finds a place near the ground inside the picture, whatever its shape, mostly in front of the figure. */
  private spread(place: Vector3, figure: Vector3Like): void {
    const { camera } = this;
    const reach = Math.max(figure.x, figure.z);
    const depth = Math.max(0.6, camera.position.length() + randFloat(-1.6, 0.9) * reach);
    const halfHeight = depth * Math.tan((camera.fov * Math.PI) / 360);
    camera.getWorldDirection(forward);
    sideways.setFromMatrixColumn(camera.matrixWorld, 0);
    place.copy(camera.position).addScaledVector(forward, depth);
    const bottom = place.y - 0.94 * halfHeight;
    place.addScaledVector(sideways, randFloat(-0.92, 0.92) * halfHeight * camera.aspect);
    place.y = Math.max(bottom, randFloat(-0.02, 0.12) * figure.y);
  }
}
