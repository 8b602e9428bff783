import { DirectionalLight, MathUtils, Vector3 } from 'three';
import { CONFIG } from '../../foundation/config/config';
import { randomBetween } from '../../foundation/rng';
import { BattleStage, type StageOptions } from '../../stages/battle/battlestage';
import type { LoadedModel } from '../../stages/models/types';
import type { ScreenEllipse } from '../archery/orbit';
import { Street } from './street';

const { lerp } = MathUtils;
/** How steeply the camera behind the runner looks down. */
const SLOPE = Math.tan(MathUtils.degToRad(9));
/** Milliseconds in which the camera comes round to a fallen runner's face. */
const FACING_MS = 1300;
/** How much faster the legs go than the model's own run: its steps are short for the street's speed. */
const LEGS = 1.5;
/** The speed of an escaping runner, as a multiple of the usual one. */
const ESCAPE = 1.8;
/** Metres by which one hit brings the camera closer, and the most for several. */
const CLOSER = { hit: 0.35, most: 0.9 };

/**
 * The runner's trunk and head: its arms and legs are too quick to aim at. `side` is a share of the runner's width, the
 * others are shares of its height.
 */
const BODY = { middle: 0.56, half: 0.44, side: 0.42, widest: 0.34 };

/** A runner seen from behind, who stays in place while the street moves. */
export class ChaseStage extends BattleStage {
  private readonly street: Street;
  private readonly settings = CONFIG.enemies.chase;
  /** The speed in metres per second, and the one that it approaches. */
  private speed = 0;
  private pace = 0;
  private metres = 0;
  /** Seconds of running. */
  private time = 0;
  /** Metres: the camera's distance from the runner, how much nearer hits have brought it, and its offset sideways. */
  private distance: number;
  private closer = 0;
  private aside = 0;
  private flight: { ms: number; left: number; gone: () => void } | undefined;

  private readonly ellipse: ScreenEllipse = { x: 0, y: 0, rx: 0, ry: 0 };
  private readonly points = [new Vector3(), new Vector3(), new Vector3()] as const;

  constructor(host: HTMLElement, model: LoadedModel, options: StageOptions) {
    super(host, model, { ...options, category: 'chase' });
    const { near, far } = this.settings.distance;
    this.distance = (near + far) / 2;
    this.street = new Street(this.scene, this.scenery);
    const back = new DirectionalLight(this.scenery.key, 1.5);
    back.position.set(-0.8, 2.6, -2.6);
    this.scene.add(back);
  }

  /** The intro leads the camera from the runner's face to its back. */
  override orbit(ms: number): void {
    this.turnTo(Math.PI, ms);
  }

  override fightStart(): void {
    super.fightStart();
    if (this.dead) return;
    this.pace = this.settings.runSpeed;
    this.clips.play('run', { speed: LEGS });
    this.anim('fut');
    // A model that has loaded late missed the intro, which turns the camera.
    if (this.angle === 0) this.turnTo(Math.PI, 900);
  }

  /** A hit: the hunter catches up a little. */
  lok(): void {
    this.closer = Math.min(CLOSER.most, this.closer + CLOSER.hit);
  }

  /** Sparks fly where an arrow strikes the body, on the hunter's side of it. */
  sparkAt(nx: number, ny: number): void {
    const { x, y, z } = this.size;
    for (const { sprite } of this.spark({ silent: true })) {
      const [aside, up] = [randomBetween(-0.08, 0.08), randomBetween(-0.08, 0.08)];
      sprite.position.set(aside - nx * this.halfWidth, (BODY.middle + BODY.half * ny) * y + up, -0.5 * Math.min(x, z));
    }
  }

  private get halfWidth(): number {
    return BODY.side * Math.min(this.size.x, BODY.widest * this.size.y);
  }

  /** The runner gets away into the haze. */
  escape(ms: number, gone: () => void): void {
    this.flight = { ms, left: ms, gone };
    this.pace = ESCAPE * this.settings.runSpeed;
    this.anim('menekul');
  }

  override die(then?: () => void): number {
    this.pace = 0;
    this.turnTo(2 * Math.PI, FACING_MS);
    return super.die(then);
  }

  override emlek(ms?: number): void {
    this.speed = this.pace = 0;
    this.turnTo(2 * Math.PI, 0);
    super.emlek(ms);
  }

  /** Where the runner's body is on the box, or undefined when it can't be hit. */
  body(): ScreenEllipse | undefined {
    const { size, ellipse, isLaidOut } = this;
    if (!isLaidOut || this.dead || this.flight) return undefined;
    const [middle, top, side] = this.points;
    const height = BODY.middle * size.y;
    this.toBox(middle.set(0, height, 0));
    this.toBox(top.set(0, height + BODY.half * size.y, 0));
    this.toBox(side.set(this.halfWidth, height, 0));
    ellipse.x = middle.x;
    ellipse.y = middle.y;
    ellipse.rx = Math.max(4, Math.abs(side.x - middle.x));
    ellipse.ry = Math.max(8, middle.y - top.y);
    return ellipse;
  }

  protected override frame(): void {
    super.frame();
    this.camera.near = 0.1;
    this.camera.far = 170;
  }

  /** Places the camera between a view of the runner's face and one of its back, by how far it has come round. */
  protected override place(zoom: number): void {
    const { camera, view, angle, street, settings } = this;
    const behind = (1 - Math.cos(angle)) / 2;
    const distance = lerp(view.distance, this.distance - this.closer, behind) * (1 - zoom);
    const bob = 0.028 * Math.sin(Math.PI * this.metres) * Math.min(1, this.speed / settings.runSpeed);
    const eye = lerp(view.eye, settings.cameraHeight + bob, behind);
    const aside = this.aside * behind;
    const x = MathUtils.clamp(Math.sin(angle) * distance + aside, -street.room, street.room);
    camera.position.set(x, eye, Math.cos(angle) * distance);
    camera.lookAt(aside, lerp(view.aim, eye - distance * SLOPE, behind), 0);
  }

  protected override step(dt: number): void {
    super.step(dt);
    this.speed += (this.pace - this.speed) * Math.min(1, 2.2 * dt);
    this.closer *= Math.max(0, 1 - 1.6 * dt);
    if (this.flight) this.flee(this.flight, dt);
    else if (this.pace > 0) this.follow(dt);
    this.metres += this.speed * dt;
    this.street.showAt(this.metres);
  }

  /** The camera falls back and catches up, and never runs quite straight. */
  private follow(dt: number): void {
    const { distance, weave } = this.settings;
    const { fov, aspect } = this.camera;
    this.time += dt;
    const wave = Math.sin((2 * Math.PI * this.time) / distance.period);
    this.distance = lerp(distance.near, distance.far, 0.5 + 0.5 * wave);
    const seen = this.distance * Math.tan(MathUtils.degToRad(fov / 2)) * aspect;
    this.aside = Math.min(weave.amp * seen, this.street.room) * Math.sin((2 * Math.PI * this.time) / weave.period);
  }

  private flee(flight: NonNullable<typeof this.flight>, dt: number): void {
    if (flight.left === 0) return;
    flight.left = Math.max(0, flight.left - 1000 * dt);
    const part = 1 - flight.left / flight.ms;
    this.distance += this.settings.runSpeed * (0.6 + 2.6 * part) * dt;
    this.street.thickenHaze(part);
    if (flight.left > 0) return;
    this.pace = 0;
    this.root.visible = false;
    this.anim('elszokott');
    flight.gone();
  }
}
