import { type Camera, MathUtils } from 'three';

const { randFloatSpread: spread } = MathUtils;

/** A movement of the camera that dies away by itself; `left` and `ms` in milliseconds. */
interface Jolt {
  ms: number;
  left: number;
  strength: number;
}

const jolt = (strength: number, duration: number): Jolt => {
  const ms = Math.max(1, duration);
  return { ms, left: ms, strength };
};

/** How a blow moves the camera: it jumps closer and trembles, in real time. */
export class CameraJolts {
  private jump = jolt(0, 1);
  private quake = jolt(0, 1);

  /** Jumps closer by a share of the camera's distance, and comes back. */
  punch(share: number, ms: number): void {
    this.jump = jolt(share, ms);
  }

  /** Shakes the camera, unless a stronger shake is still going on. */
  shake(strength: number, ms: number): void {
    const { quake } = this;
    if ((quake.strength * quake.left) / quake.ms <= strength) this.quake = jolt(strength, ms);
  }

  step(dt: number): void {
    for (const each of [this.jump, this.quake]) each.left = Math.max(0, each.left - dt * 1000);
  }

  get zoom(): number {
    const { ms, left, strength } = this.jump;
    const t = 1 - left / ms;
    return strength * Math.min(t / 0.25, (1 - t) / 0.75);
  }

  /** Shakes a camera that is in its place already; `scale` is the size of the scene compared with that of a fight. */
  tremble(camera: Camera, scale: number): void {
    const { ms, left, strength } = this.quake;
    if (left === 0) return;
    const power = strength * (left / ms) ** 2;
    camera.position.x += spread(0.16) * power * scale;
    camera.position.y += spread(0.1) * power * scale;
    camera.rotation.z += spread(0.05) * power;
  }
}
