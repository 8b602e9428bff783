import type { Steered } from './gestures';
import { slideOnScreen, tiltTo, zoomIn } from './view';

/** Which way the held keys push the view: -1, 0 or 1 each. */
export interface Push {
  forward: number;
  side: number;
  yaw: number;
  pitch: number;
  zoom: number;
}

const KEYS: Record<string, readonly [way: keyof Push, sign: 1 | -1]> = {
  w: ['forward', 1],
  arrowup: ['forward', 1],
  s: ['forward', -1],
  arrowdown: ['forward', -1],
  d: ['side', 1],
  arrowright: ['side', 1],
  a: ['side', -1],
  arrowleft: ['side', -1],
  q: ['yaw', 1],
  e: ['yaw', -1],
  r: ['pitch', 1],
  f: ['pitch', -1],
  '+': ['zoom', 1],
  '=': ['zoom', 1],
  '-': ['zoom', -1],
};

/** The speeds of held keys per second, in screen heights, radians, radians and zoom levels. */
const KEY_SPEED = { pan: 0.6, yaw: 1.2, pitch: 0.9, zoom: 1.5 };

/** The push of the held keys, given by their lower-case names; null if none of them steers the view. */
export function pushOf(keys: Iterable<string>): Push | null {
  const push: Push = { forward: 0, side: 0, yaw: 0, pitch: 0, zoom: 0 };
  let steers = false;
  for (const key of keys) {
    const known = KEYS[key];
    if (!known) continue;
    const [way, sign] = known;
    push[way] = Math.sign(push[way] + sign);
    steers = true;
  }
  return steers ? push : null;
}

export function pushView(camera: Steered, push: Push, dt: number): void {
  if (push.forward || push.side) {
    const way = camera.mpp * camera.h * KEY_SPEED.pan * dt;
    slideOnScreen(camera, push.side * way, push.forward * way);
    camera.stopFollow();
  }
  camera.yawT += push.yaw * KEY_SPEED.yaw * dt;
  if (push.pitch) tiltTo(camera, camera.pitchT + push.pitch * KEY_SPEED.pitch * dt);
  if (push.zoom) zoomIn(camera, push.zoom * KEY_SPEED.zoom * dt);
  camera._touch();
}
