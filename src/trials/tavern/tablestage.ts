import {
  MathUtils,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  PointLight,
  Vector3,
  type Vector3Like,
} from 'three';
import { ease } from '../../stages/small/ease';
import { glow, lightTexture } from '../../stages/small/light';
import { SmallStage, type SmallStageOptions } from '../../stages/small/smallstage';
import { candle, flame, tankard } from './props';

/** What the player must see, and the places of the table's decorations. Metres; z grows towards the player. */
export interface TableView {
  aim: Vector3Like;
  inView: readonly Vector3Like[];
  tankard: [x: number, z: number];
  candle: [x: number, z: number];
}

/** A movement; `at` is called with its progress, from 0 to 1. */
interface Motion {
  from: number;
  ms: number;
  at: (t: number) => void;
}

/** From the table to the player's eyes. */
const UP = new Vector3(0, 0.95, 0.82).normalize();
/** The share of the picture that the points of `inView` may fill. */
const FILLED = 0.9;
const FLAME = 0.135;
/** Metres above the table at which a thing casts no shade any more. */
const FADED = 0.3;
const LIGHT = { colour: 0xffb060, power: 0.9, range: 1.8, decay: 1.6 };
const BURSTS_MS = [0, 170, 340];
const { randFloat, randFloatSpread } = MathUtils;

/** A table in a tavern, seen from the player's seat. Its motions go by the page's clock: the screen waits for them. */
export abstract class TableStage extends SmallStage {
  private readonly motions = new Map<object, Motion>();
  private readonly shades: (() => void)[] = [];
  private readonly blot = lightTexture(64, (pen) => glow(pen, 0, 0.5, { 0: 0.75, 0.45: 0.55, 1: 0 }));
  private readonly flame = flame();
  private readonly light = new PointLight(LIGHT.colour, LIGHT.power, LIGHT.range, LIGHT.decay);
  private readonly aim: Vector3Like;
  private readonly inView: readonly Vector3[];
  /** The camera's place: 0 is above the table, 1 the player's seat. */
  private seated = 0;
  protected distance = 1;

  constructor(host: HTMLElement, options: SmallStageOptions, view: TableView) {
    super(host, { ...options, category: 'dice' });
    this.aim = view.aim;
    this.inView = view.inView.map((point) => new Vector3().copy(point).sub(view.aim));
    this.size.set(0.9, 0.35, 0.8);
    const [x, z] = view.candle;
    this.flame.position.set(x, FLAME, z);
    this.light.position.set(x, FLAME + 0.045, z);
    const mug = tankard(...view.tankard);
    const wax = candle(x, z);
    this.scene.add(mug, wax, this.flame, this.light);
    this.castShade(mug, 0.3);
    this.castShade(wax, 0.22);
    this.anim('asztal');
  }

  /** Finds the nearest distance at which all of `inView` is in the picture. */
  protected frame(): void {
    const { camera } = this;
    const high = FILLED * Math.tan(MathUtils.degToRad(camera.fov / 2));
    const distances = this.inView.map((point) => {
      const beside = Math.abs(point.x) / (high * camera.aspect);
      const above = Math.abs(point.y * UP.z - point.z * UP.y) / high;
      return point.dot(UP) + Math.max(beside, above);
    });
    this.distance = Math.max(...distances);
    camera.near = 0.02;
    camera.far = 20;
  }

  protected place(zoom: number): void {
    const { aim, camera } = this;
    const off = 1 - this.seated;
    const distance = this.distance * (1 - zoom) * (1 + 0.45 * off);
    // Never from the side: the painted wall behind the table doesn't turn with the camera.
    camera.position.copy(aim).addScaledVector(UP, distance);
    camera.position.y += 0.25 * off;
    camera.lookAt(aim.x, aim.y, aim.z);
  }

  protected step(): void {
    const now = performance.now();
    for (const [thing, { from, ms, at }] of this.motions) {
      const t = MathUtils.clamp((now - from) / ms, 0, 1);
      if (t === 1) this.motions.delete(thing);
      at(t);
    }
    for (const follow of this.shades) follow();
    const flicker = 0.85 + 0.06 * Math.sin(now / 90) + 0.04 * Math.sin(now / 37);
    this.light.intensity = LIGHT.power * flicker;
    this.flame.scale.set(0.07 * flicker, 0.11 * (0.1 + flicker), 1);
  }

  /** Lays a soft blot under a thing, which fades as the thing rises. `width` in metres. */
  protected castShade(thing: Object3D, width: number): void {
    const look = { map: this.blot, color: 'black', transparent: true, depthWrite: false };
    const shade = new Mesh(new PlaneGeometry(width, width), new MeshBasicMaterial(look));
    shade.rotation.x = -Math.PI / 2;
    this.scene.add(shade);
    const low = thing.position.y;
    this.shades.push(() => {
      const { x, y, z } = thing.position;
      shade.position.set(x, 0.001, z);
      shade.material.opacity = Math.max(0, 1 - (y - low) / FADED);
    });
  }

  /** Starts a movement of a thing, in place of its present one. Returns the milliseconds until it ends. */
  protected move(thing: object, ms: number, at: (t: number) => void, delay = 0): number {
    this.motions.set(thing, { from: performance.now() + delay, ms: Math.max(1, ms), at });
    return delay + ms;
  }

  /** Whether anything is still on its way. */
  mozog(): boolean {
    return this.motions.size > 0;
  }

  /** The intro: from above down to the player's seat. */
  orbit(ms: number): void {
    this.move(this.camera, ms, (t) => (this.seated = ease(t)));
  }

  /** The player has won. */
  gyoz(): void {
    this.punch(0.04, 420);
    for (const ms of BURSTS_MS) setTimeout(() => this.renderer && this.sparkle(), ms);
  }

  private sparkle(): void {
    const { aim, distance } = this;
    for (const { sprite } of this.spark({ count: [3, 4], size: [0.06, 0.14], silent: true })) {
      // A nearer camera sees less of the table.
      sprite.position.set(randFloatSpread(0.32), randFloat(0.03, 0.16), randFloat(0.03, 0.16)).multiplyScalar(distance);
      sprite.position.z += aim.z;
    }
  }
}
