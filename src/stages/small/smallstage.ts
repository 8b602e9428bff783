import { DirectionalLight, HemisphereLight, type Texture, Vector3 } from 'three';
import { backdropFor } from '../scenery/backdrop';
import type { SceneryRecord } from '../scenery/types';
import { SceneClock } from './clock';
import { cover } from './cover';
import { DrawnStage } from './drawnstage';
import { type EmberSettings, Embers } from './embers';
import { CameraJolts } from './jolts';
import type { Skin } from './skin';
import { type SparkItem, type SparkSettings, Sparks } from './sparks';

export interface SmallStageOptions {
  /** The scenery's category and variant; without `variant`, any scenery of the category. */
  category?: string;
  variant?: number;
  sparks?: SparkSettings & { enabled?: boolean };
  embers?: EmberSettings & { enabled?: boolean };
}

/** Degrees, from the bottom of the picture to its top. */
const FIELD_OF_VIEW = 38;
const SHARPEST = 2;
/** Metres that the camera frames in a fight; blows shake a smaller scene less. */
export const ARENA = 2.2;

function light(colour: string | number, intensity: number, ...place: [number, number, number]): DirectionalLight {
  const lamp = new DirectionalLight(colour, intensity);
  lamp.position.set(...place);
  return lamp;
}

/**
 * The base of the trials' 3D stages: a scenery, particles and a camera that reacts to blows. Models, sceneries and
 * particle pictures are shared between stages and outlive them.
 */
export abstract class SmallStage extends DrawnStage {
  /** The room that the figure takes, in metres; sparks and embers are sized and placed by it. */
  readonly size = new Vector3(1, 1.8, 1);

  protected readonly clock = new SceneClock();
  protected readonly jolts = new CameraJolts();
  protected readonly scenery: SceneryRecord;
  protected readonly sparks: Sparks | undefined;
  protected readonly embers: Embers | undefined;
  /** The figure's materials, which `flash` lights up. */
  protected skin: Skin | undefined;
  protected arena = ARENA;

  private background: Texture | undefined;
  private aspect = 0;

  /** Throws where the device grants no drawing context. */
  constructor(host: HTMLElement, { category, variant, sparks = {}, embers = {} }: SmallStageOptions = {}) {
    super(host, { fieldOfView: FIELD_OF_VIEW, sharpest: SHARPEST });
    const { scene, camera } = this;
    const scenery = (this.scenery = backdropFor(category, variant));
    this.renderer?.setClearColor(scenery.clear);
    scene.add(
      light(scenery.key, 2.2, 1.4, 2.4, 2.2),
      new HemisphereLight(...scenery.hemi, 1.1),
      // From behind, to set the figure off from a background of the same colour.
      light(scenery.rim, 1.9, -2, 1.6, -1.4),
    );
    if (sparks.enabled !== false) this.sparks = new Sparks(scene, scenery.rim, sparks);
    if (embers.enabled !== false) this.embers = new Embers(scene, camera, scenery.rim, embers);
  }

  /** Puts the camera in its place, closer by `zoom`, a share of its distance. */
  protected abstract place(zoom: number): void;

  /** Moves what the subclass adds. `sceneDt` halts or slows down with the scene, `dt` is real time; both in seconds. */
  protected abstract step(sceneDt: number, dt: number): void;

  hitStop(ms = 60): void {
    this.clock.hitStop(ms);
  }

  /** Slow motion for the last blow. Returns how many milliseconds the scene falls behind. */
  lassit(ms = 900, skala = 0.25, zoom = 0.14): number {
    return this.clock.lassit(ms, skala, zoom);
  }

  punch(share = 0.06, ms = 260): void {
    this.jolts.punch(share, ms);
  }

  /** A `strength` of 1 is about that of a blow that hurts the player. */
  shake(strength = 1, ms = 320): void {
    this.jolts.shake(strength, ms);
  }

  flash(colour = 0xff3322, ms = 240): void {
    this.skin?.flash(colour, ms);
  }

  spark(settings?: SparkSettings): SparkItem[] {
    return this.sparks?.burst(this.size, settings) ?? [];
  }

  /** Starts or ends the field of embers that rises while the player gets ready. */
  glow(on: boolean): void {
    this.embers?.set(on);
  }

  protected advance(dt: number): void {
    const { camera, clock, jolts } = this;
    jolts.step(dt);
    this.skin?.step(dt);
    const sceneDt = clock.step(dt);
    this.step(sceneDt, dt);
    this.place(clock.zoom + jolts.zoom);
    this.sparks?.step(sceneDt);
    this.embers?.step(sceneDt, this.size);
    jolts.tremble(camera, this.arena / ARENA);
    this.paintBackground();
  }

  /** Fits the background to the stage whenever the stage's shape changes or the painted picture has arrived. */
  private paintBackground(): void {
    const { background } = this.scenery;
    const { aspect } = this.camera;
    if (background === this.background && aspect === this.aspect) return;
    Object.assign(this, { background, aspect });
    this.scene.background = background;
    cover(background, aspect);
  }

  /** Writes the stage's present state to its box, as `data-anim`. */
  protected anim(state: string): void {
    this.host.dataset['anim'] = state;
  }
}
