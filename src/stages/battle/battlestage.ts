import { DoubleSide, Group, MathUtils, Mesh, MeshBasicMaterial, PlaneGeometry } from 'three';
import { clone } from 'three/addons/utils/SkeletonUtils.js';
import type { ClipNames } from '../../foundation/config/config.enemies';
import type { LoadedModel } from '../models/types';
import { ease } from '../small/ease';
import { Skin } from '../small/skin';
import { ARENA, SmallStage, type SmallStageOptions } from '../small/smallstage';
import { Afterlife } from './afterlife';
import { Clips } from './clips';
import { Footing } from './footing';
import { type Framing, viewOf } from './framing';
import { boxOf, feetOf, settle } from './measuring';
import './battlestage.css';

export interface StageOptions extends SmallStageOptions {
  clips?: Partial<ClipNames>;
  /** Metres; without it the model keeps its own size. */
  height?: number;
  /** The height that the camera frames, in metres, so that a small enemy looks small. */
  stageHeight?: number;
  /** The probability that a strike is mirrored. */
  mirrorChance?: number;
}

/** An enemy that idles, strikes, falls, crumbles and is remembered, always as the trial tells it. */
export class BattleStage extends SmallStage {
  protected readonly clips: Clips;
  protected view: Framing = { distance: 3, eye: 1, aim: 0.9 };
  /** The camera's angle around the enemy, in radians; 0 is in front of it. */
  protected angle = 0;
  protected dead = false;
  /** Holds the enemy on its spot, and mirrors it about the middle of its body. */
  protected readonly root = new Group();
  private readonly afterlife: Afterlife;
  private readonly footing: Footing;
  private readonly mirrorChance: number;
  private way: { from: number; to: number; start: number; ms: number } | undefined;

  constructor(host: HTMLElement, model: LoadedModel, options: StageOptions = {}) {
    super(host, options);
    const { clips, height, stageHeight = ARENA, mirrorChance = 0.5 } = options;
    this.arena = stageHeight;
    this.mirrorChance = mirrorChance;
    const figure = clone(model.scene);
    // For culling, the engine measures a skinned mesh only once: in another pose, parts in sight could vanish.
    figure.traverse((part) => (part.frustumCulled = false));
    this.root.add(figure);
    this.clips = new Clips(figure, model.animations, clips);
    this.size.copy(settle(figure, this.clips.pose, height));
    this.footing = new Footing(figure, this.size.y);
    const skin = (this.skin = new Skin(figure));
    const shade = this.castShade();
    this.scene.add(this.root);
    this.afterlife = new Afterlife({ figure, skin, height: this.size.y, shade, embers: this.embers });
    this.stand();
  }

  /** A model that lacks any clip only idles: it stands still until the fight, and no blow moves it. */
  private get idleOnly(): boolean {
    return this.clips.missing.length > 0;
  }

  private stand(): void {
    const { missing } = this.clips;
    this.clips.play('idle');
    this.clips.pause(this.idleOnly);
    this.anim(this.idleOnly ? 'allokep' : 'alapallas');
    if (this.idleOnly) console.info(`harc: csak alapállás (nincs: ${missing.join(', ')})`);
  }

  /** Adds a soft dark spot under the feet, since a real shadow would be too slow on a phone. */
  private castShade(): MeshBasicMaterial {
    const { x, y, z } = this.size;
    // Depth counts half: on a spot sized for a long tail, the feet would be lost.
    const side = 2.2 * Math.max(x, 0.5 * z, 0.5 * y);
    const look = { map: this.scenery.floor, transparent: true, depthWrite: false, side: DoubleSide };
    const shade = new Mesh(new PlaneGeometry(side, side), new MeshBasicMaterial(look));
    shade.rotation.x = -Math.PI / 2;
    // Under the feet, not under the body: a rearing beast has its body in front of them, and would seem to float.
    shade.position.set(0, 0.002, feetOf(this.root, y));
    shade.renderOrder = -1;
    this.scene.add(shade);
    return shade.material;
  }

  protected frame(): void {
    const { camera, size, arena } = this;
    this.view = viewOf(size, arena, MathUtils.degToRad(camera.fov), camera.aspect);
    camera.near = Math.max(0.01, 0.02 * this.view.distance);
    camera.far = 8 * this.view.distance;
  }

  protected place(zoom: number): void {
    const { camera, view, angle } = this;
    const distance = view.distance * (1 - zoom);
    camera.position.set(Math.sin(angle) * distance, view.eye, Math.cos(angle) * distance);
    camera.lookAt(0, view.aim, 0);
  }

  protected step(sceneDt: number): void {
    this.turn();
    this.clips.step(sceneDt);
    if (this.dead) this.sink();
    this.afterlife.step(sceneDt);
  }

  /** Keeps a falling enemy on the ground while its knees fold. */
  private sink(): void {
    const { position } = this.root;
    position.y = Math.min(0, position.y - this.footing.gap());
  }

  /**
   * Moves the camera around the enemy in real time, so that it arrives when the countdown ends, even on a slow phone.
   */
  protected turnTo(to: number, ms: number): void {
    this.way = { from: this.angle, to, start: performance.now(), ms: Math.max(1, ms) };
  }

  private turn(): void {
    if (!this.way) return;
    const { from, to, start, ms } = this.way;
    const part = Math.min(1, (performance.now() - start) / ms);
    this.angle = MathUtils.lerp(from, to, ease(part)) % (2 * Math.PI);
    if (part === 1) this.way = undefined;
  }

  /** The intro: moves the camera once around the enemy, until it is in front again. */
  orbit(ms: number): void {
    this.turnTo(2 * Math.PI, ms);
  }

  fightStart(): void {
    if (!this.idleOnly || this.dead) return;
    this.clips.pause(false);
    this.anim('alapallas');
  }

  /** The enemy is hit and strikes back, before the next beat. */
  attack(beatMs = 1400): void {
    if (this.dead) return;
    this.spark();
    if (this.idleOnly) return;
    // Mirrored, not rotated: a rotation would show its back.
    this.root.scale.x = Math.random() < this.mirrorChance ? -1 : 1;
    this.clips.strike(beatMs);
  }

  /**
   * Lets the enemy fall, and returns how many seconds that takes. An enemy that can't fall stops as it stands: then the
   * result is 0, and `then` isn't called.
   */
  die(then?: () => void): number {
    if (this.dead) return 0;
    this.dead = true;
    this.anim('halal');
    if (!this.idleOnly) return this.clips.die(then);
    this.clips.pause(true);
    return 0;
  }

  /** Lets the fallen enemy crumble into embers. Returns how many milliseconds that takes, or 0 if it can't crumble. */
  porlad(ms = 1500, then?: () => void): number {
    const crumbles = this.afterlife.crumble(ms, boxOf(this.root), () => {
      this.anim('elporladt');
      then?.();
    });
    if (!crumbles) return 0;
    this.anim('porlad');
    return ms;
  }

  /** Shows the enemy again, as a memory. */
  emlek(ms = 900): void {
    if (!this.afterlife.remember(ms)) return;
    this.clips.rise();
    this.anim('emlek');
    this.host.classList.add('emlek');
  }
}
