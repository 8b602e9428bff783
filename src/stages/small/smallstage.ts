import {
  DirectionalLight,
  HemisphereLight,
  PerspectiveCamera,
  Scene,
  type Texture,
  Vector2,
  Vector3,
  WebGLRenderer,
} from 'three';
import { element } from '../../foundation/page/element';
import type { TrialStage } from '../live';
import { backdropFor } from '../scenery/backdrop';
import type { SceneryRecord } from '../scenery/types';
import { SceneClock } from './clock';
import { cover } from './cover';
import { type EmberSettings, Embers } from './embers';
import { CameraJolts } from './jolts';
import type { Skin } from './skin';
import { type SparkItem, type SparkSettings, Sparks } from './sparks';
import './smallstage.css';

export interface SmallStageOptions {
  /** Of the scenery; a random one of the category stands where no `variant` is named. */
  category?: string;
  variant?: number;
  sparks?: SparkSettings & { enabled?: boolean };
  embers?: EmberSettings & { enabled?: boolean };
}

/** The box on the page, with the stage in it for a look from outside. */
type StageHost = HTMLElement & { _stage?: SmallStage };

/** Degrees, from the bottom of the picture to its top. */
const FIELD_OF_VIEW = 38;
const SHARPEST = 2;
/** Pixels: a smaller box isn't laid out yet. */
const LEAST_BOX = 8;
/** Metres that the camera frames in a fight; blows shake a smaller scene less. */
export const ARENA = 2.2;

function light(colour: string | number, intensity: number, ...place: [number, number, number]): DirectionalLight {
  const lamp = new DirectionalLight(colour, intensity);
  lamp.position.set(...place);
  return lamp;
}

/** A page may hold only a few contexts on a phone: a new stage ends the one before. */
const alive = new Set<SmallStage>();

/**
 * What all 3D stages share: a canvas of their own over a scenery, particles, and a camera that feels the blows. Models,
 * sceneries and particle pictures are shared, and stay. The constructor calls nothing that a subclass overrides.
 */
export abstract class SmallStage implements TrialStage {
  readonly scene = new Scene();
  readonly camera = new PerspectiveCamera(FIELD_OF_VIEW, 16 / 9);
  /** None once the stage was disposed of. */
  renderer: WebGLRenderer | undefined;
  /** The device took the drawing context away: nothing is drawn any more. */
  lost = false;
  onLost: (() => void) | undefined;
  /** Counts the steps: who waits for the stage sees whether it still runs. */
  kockak = 0;
  /** Metres of room that the figure takes; sparks and embers follow it. */
  readonly size = new Vector3(1, 1.8, 1);

  protected readonly clock = new SceneClock();
  protected readonly jolts = new CameraJolts();
  protected readonly scenery: SceneryRecord;
  protected readonly sparks: Sparks | undefined;
  protected readonly embers: Embers | undefined;
  /** What `flash` lights up. */
  protected skin: Skin | undefined;
  protected arena = ARENA;

  private readonly canvas = element('canvas', { class: 'battle-canvas' });
  private readonly watcher = new ResizeObserver(() => (this.resized = true));
  private resized = false;
  protected isLaidOut = false;
  private readonly box = new Vector2();
  private background: Texture | undefined;

  /** Throws where the device grants no drawing context. */
  constructor(
    protected readonly host: StageHost,
    { category, variant, sparks = {}, embers = {} }: SmallStageOptions = {},
  ) {
    for (const stage of alive) stage.dispose();
    const { canvas, scene, camera } = this;
    // The map's renderer asks for the same: on two graphics cards, the second canvas could stay black.
    this.renderer = new WebGLRenderer({ canvas, powerPreference: 'high-performance' });
    this.renderer.setPixelRatio(Math.min(devicePixelRatio, SHARPEST));
    alive.add(this);

    const scenery = (this.scenery = backdropFor(category, variant));
    this.renderer.setClearColor(scenery.clear);
    scene.add(
      light(scenery.key, 2.2, 1.4, 2.4, 2.2),
      new HemisphereLight(...scenery.hemi, 1.1),
      // From behind: it parts the figure from a background of its own colour.
      light(scenery.rim, 1.9, -2, 1.6, -1.4),
    );
    if (sparks.enabled !== false) this.sparks = new Sparks(scene, scenery.rim, sparks);
    if (embers.enabled !== false) this.embers = new Embers(scene, camera, scenery.rim, embers);

    canvas.addEventListener('webglcontextlost', this.lose);
    this.watcher.observe(canvas);
    host._stage = this;
    host.append(canvas);
    host.classList.add('has-model');
  }

  /** Chooses the camera's distance for the present shape of the picture. */
  protected abstract frame(): void;

  /** Puts the camera in its place, closer by a share of its distance. */
  protected abstract place(zoom: number): void;

  /** Moves the subclass's own things. The scene's seconds stand still or slow down, the real ones don't. */
  protected abstract step(sceneDt: number, dt: number): void;

  hitStop(ms = 60): void {
    this.clock.hitStop(ms);
  }

  /** Slow motion for the last blow; gives the milliseconds by which the scene falls behind. */
  lassit(ms = 900, skala = 0.25, zoom = 0.14): number {
    return this.clock.lassit(ms, skala, zoom);
  }

  punch(share = 0.06, ms = 260): void {
    this.jolts.punch(share, ms);
  }

  /** 1 is a blow that hurts the player. */
  shake(strength = 1, ms = 320): void {
    this.jolts.shake(strength, ms);
  }

  flash(colour = 0xff3322, ms = 240): void {
    this.skin?.flash(colour, ms);
  }

  spark(settings?: SparkSettings): SparkItem[] {
    return this.sparks?.burst(this.size, settings) ?? [];
  }

  /** The field of embers, while the player gets ready. */
  glow(on: boolean): void {
    this.embers?.set(on);
  }

  update(dt: number): void {
    const { renderer, scene, camera, clock, jolts } = this;
    if (!renderer || this.lost) return;
    this.kockak++;
    if (this.resized) this.resize(renderer);
    jolts.step(dt);
    this.skin?.step(dt);
    const sceneDt = clock.step(dt);
    this.step(sceneDt, dt);
    this.place(clock.zoom + jolts.zoom);
    this.sparks?.step(sceneDt);
    this.embers?.step(sceneDt, this.size);
    jolts.tremble(camera, this.arena / ARENA);
    this.paintBackground();
    // A callback of this step may have ended the stage.
    if (this.isLaidOut) this.renderer?.render(scene, camera);
  }

  /** Turns a point of the scene into one of the box, in pixels from its upper left corner, as it was drawn last. */
  protected toBox(point: Vector3): Vector3 {
    point.project(this.camera);
    return point.set(((point.x + 1) / 2) * this.box.x, ((1 - point.y) / 2) * this.box.y, point.z);
  }

  private resize(renderer: WebGLRenderer): void {
    const { clientWidth: w, clientHeight: h } = this.canvas;
    this.resized = false;
    if (w < LEAST_BOX || h < LEAST_BOX) return;
    renderer.setSize(w, h, false);
    this.box.set(w, h);
    this.camera.aspect = w / h;
    this.background = undefined;
    this.isLaidOut = true;
    this.frame();
    this.camera.updateProjectionMatrix();
  }

  /** The painted picture may arrive at any time; it is fitted then, and after a change of size. */
  private paintBackground(): void {
    const { background } = this.scenery;
    if (background === this.background) return;
    this.background = background;
    this.scene.background = background;
    cover(background, this.camera.aspect);
  }

  /** What the stage shows, written on its box. */
  protected anim(state: string): void {
    this.host.dataset['anim'] = state;
  }

  private readonly lose = (): void => {
    this.lost = true;
    this.leave();
    console.warn('harc: elveszett a WebGL-kontextus');
    this.onLost?.();
  };

  private leave(): void {
    this.watcher.disconnect();
    this.canvas.remove();
    this.host.classList.remove('has-model', 'emlek');
  }

  dispose(): void {
    const { renderer, host } = this;
    if (!renderer) return;
    this.renderer = undefined;
    alive.delete(this);
    if (host._stage === this) delete host._stage;
    this.canvas.removeEventListener('webglcontextlost', this.lose);
    this.leave();
    // Lets go of what is shared; all else ends with the context.
    renderer.dispose();
    if (!this.lost) renderer.forceContextLoss();
  }
}
