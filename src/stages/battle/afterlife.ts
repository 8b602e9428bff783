import { type Box3, Color, MathUtils, type Object3D } from 'three';
import type { Embers } from '../small/embers';
import type { Skin } from '../small/skin';

const EMBER = new Color('#ff5a22');
/** Embers per second that a body gives off when it starts to crumble. */
const EMBERS = 150;
const { clamp, smoothstep } = MathUtils;

export interface Remains {
  figure: Object3D;
  skin: Skin;
  /** The figure's height in metres, before it fell. */
  height: number;
  /** The figure's shadow on the ground. */
  shade: { opacity: number };
  embers: Embers | undefined;
}

/** An animation that is running, in milliseconds of the scene's time. `draw` gets the share that has passed. */
interface Change {
  ms: number;
  left: number;
  draw: (part: number, dt: number) => void;
  end?: () => void;
}

/** Lets a fallen enemy crumble into embers, and brings it back as a memory. */
export class Afterlife {
  private change: Change | undefined;
  private crumbled = false;
  private remembered = false;

  constructor(private readonly remains: Remains) {}

  /** Lets the body crumble into embers where it lies. Returns false if there is nothing left to crumble. */
  crumble(ms: number, body: Box3, end: () => void): boolean {
    if (this.crumbled || this.remembered) return false;
    this.crumbled = true;
    const { figure, skin, height, shade, embers } = this.remains;
    let due = 0;
    const draw = (part: number, dt: number) => {
      const heat = Math.min(1, 2.4 * part);
      const gone = clamp((part - 0.22) / 0.78, 0, 1);
      const solid = 1 - smoothstep(gone, 0, 1);
      skin.glow(EMBER, heat, 2.4 * heat * (1 - 0.5 * gone));
      skin.fade(solid, gone <= 0.35);
      shade.opacity = solid;
      if (part < 0.9) due += dt * EMBERS * (1 - part);
      embers?.testbol(Math.floor(due), body, height);
      due %= 1;
    };
    const vanish = () => {
      figure.visible = false;
      end();
    };
    this.change = { ms, left: ms, draw, end: vanish };
    return true;
  }

  /** Shows the figure whole again, slowly if it had crumbled. A callback of `crumble` that still waits is dropped. */
  remember(ms: number): boolean {
    if (this.remembered) return false;
    this.remembered = true;
    const { figure, skin, shade } = this.remains;
    const draw = (part: number) => {
      shade.opacity = smoothstep(part, 0, 1);
      skin.fade(shade.opacity);
    };
    figure.visible = true;
    skin.glow(EMBER, 0, 0);
    draw(this.crumbled ? 0 : 1);
    this.change = this.crumbled ? { ms, left: ms, draw } : undefined;
    return true;
  }

  step(dt: number): void {
    const { change } = this;
    if (!change) return;
    change.left = Math.max(0, change.left - dt * 1000);
    change.draw(1 - change.left / change.ms, dt);
    if (change.left > 0) return;
    this.change = undefined;
    change.end?.();
  }
}
