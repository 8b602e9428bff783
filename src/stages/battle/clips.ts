import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  LoopOnce,
  LoopRepeat,
  MathUtils,
  type Object3D,
} from 'three';
import type { ClipNames } from '../../foundation/config/config.enemies';

type Role = keyof ClipNames;

const STANDARD: ClipNames = { idle: 'Idle', walk: 'Walk', run: 'Run', attack: 'Attack', death: 'Death' };
const POSITION = '.position';
/** Seconds in which one clip passes into the next. */
const FADE = 0.18;
/** A strike is sped up to fit into this share of the time until the next one, but `FASTEST` times at most. */
const BEAT = 0.9;
const FASTEST = 3;

/** Plays a figure's animations on the spot: a lunge would end inside the camera. */
export class Clips {
  /** Names of the clips that the model lacks. */
  readonly missing: string[];
  private readonly mixer: AnimationMixer;
  private readonly actions = new Map<Role, AnimationAction>();
  private readonly held: { node: Object3D; x: number; z: number }[];
  private current: AnimationAction | undefined;
  private onDeath: (() => void) | undefined;
  private dead = false;

  constructor(figure: Object3D, clips: AnimationClip[], names: Partial<ClipNames> = {}) {
    this.mixer = new AnimationMixer(figure);
    const wanted = Object.entries({ ...STANDARD, ...names }) as [Role, string][];
    for (const [role, name] of wanted) {
      const clip = clips.find((clip) => clip.name === name);
      if (clip) this.actions.set(role, this.mixer.clipAction(clip));
    }
    this.missing = wanted.filter(([role]) => !this.actions.has(role)).map(([, name]) => name);

    const moved = clips
      .flatMap(({ tracks }) => tracks.map(({ name }) => name))
      .filter((name) => name.endsWith(POSITION));
    this.held = [...new Set(moved)].flatMap((name) => {
      const node = figure.getObjectByName(name.slice(0, -POSITION.length));
      return node ? [{ node, x: node.position.x, z: node.position.z }] : [];
    });
    this.mixer.addEventListener('finished', ({ action }) => this.finished(action));
  }

  /** Shows the figure at a point of its idle cycle, from 0 to 1, to be measured there. */
  readonly pose = (part: number): void => {
    const idle = this.actions.get('idle');
    idle?.play();
    this.mixer.setTime(part * (idle?.getClip().duration ?? 0));
    this.hold();
  };

  /** Plays a clip from its beginning, even if it is already playing. Without `loop`, it plays once. */
  play(role: Role, { loop = true, speed = 1 } = {}): void {
    const action = this.actions.get(role);
    if (!action) return;
    const before = this.current;
    action.reset().setLoop(loop ? LoopRepeat : LoopOnce, Infinity);
    action.clampWhenFinished = true;
    action.timeScale = speed;
    if (before && before !== action) action.crossFadeFrom(before, FADE);
    this.current = action.play();
  }

  /** Halts the figure as it stands, or lets it go on. */
  pause(on: boolean): void {
    if (this.current) this.current.paused = on;
  }

  /** Strikes once within the milliseconds until the next strike, and returns to idling. */
  strike(beatMs: number): void {
    const beat = Math.max(0.2, (beatMs * BEAT) / 1000);
    this.play('attack', { loop: false, speed: MathUtils.clamp(this.lengthOf('attack') / beat, 1, FASTEST) });
  }

  /** Falls and stays down. Returns how many seconds the fall takes. */
  die(then?: () => void): number {
    this.dead = true;
    this.onDeath = then;
    this.play('death', { loop: false });
    return this.lengthOf('death');
  }

  /** Stands up and idles again. A callback of `die` that still waits is dropped. */
  rise(): void {
    this.onDeath = undefined;
    this.play('idle');
  }

  private lengthOf(role: Role): number {
    return this.actions.get(role)?.getClip().duration ?? 0;
  }

  private finished(action: AnimationAction): void {
    if (action !== this.current) return;
    if (!this.dead) {
      this.play('idle');
      return;
    }
    const then = this.onDeath;
    this.onDeath = undefined;
    then?.();
  }

  step(dt: number): void {
    this.mixer.update(dt);
    this.hold();
  }

  private hold(): void {
    for (const { node, x, z } of this.held) {
      node.position.x = x;
      node.position.z = z;
    }
  }
}
