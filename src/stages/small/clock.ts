import { MathUtils } from 'three';

const { clamp, lerp, smoothstep } = MathUtils;
const SLOWEST = 0.05;
/** The share of the slow motion that runs at its slowest; then it speeds up again. */
const HELD = 0.6;

/** The clock of a scene: a blow halts it, and the last blow slows it down, while the camera keeps real time. */
export class SceneClock {
  private stopLeft = 0;
  private slow = { ms: 1, left: 0, speed: 1, zoom: 0 };

  /** Halts the scene; of two stops the longer one counts. */
  hitStop(ms: number): void {
    this.stopLeft = Math.max(this.stopLeft, ms);
  }

  /** Slows the scene down for `duration` milliseconds. Returns how many milliseconds it falls behind. */
  lassit(duration: number, slowest: number, zoom: number): number {
    const ms = Math.max(1, duration);
    const speed = clamp(slowest, SLOWEST, 1);
    this.slow = { ms, left: ms, speed, zoom };
    const meanSpeed = HELD * speed + (1 - HELD) * lerp(speed, 1, 0.5);
    return Math.round(ms * (1 - meanSpeed));
  }

  /** How much closer the camera stands, as a share of its distance. */
  get zoom(): number {
    const { ms, left, zoom } = this.slow;
    const t = 1 - left / ms;
    return zoom * smoothstep(t, 0, 0.2) * Math.min(1, (1 - t) / 0.3);
  }

  /** Lets `dt` real seconds pass, and returns how many seconds pass in the scene. */
  step(dt: number): number {
    if (this.stopLeft > 0) {
      this.stopLeft = Math.max(0, this.stopLeft - dt * 1000);
      return 0;
    }
    const { slow } = this;
    if (slow.left === 0) return dt;
    slow.left = Math.max(0, slow.left - dt * 1000);
    const t = 1 - slow.left / slow.ms;
    return dt * lerp(slow.speed, 1, Math.max(0, (t - HELD) / (1 - HELD)));
  }
}
