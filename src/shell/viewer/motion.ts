import type { WorldPoint } from '../../map/earth/geo';

/** What the camera looks at, and from where; angles in radians. */
export interface Gaze {
  focus: WorldPoint;
  zoom: number;
  yaw: number;
  pitch: number;
}

/** Limits per second, in screens, zoom levels and radians. The glide behind a walking player stays below them. */
const FAST = { focus: 0.3, zoom: 0.4, turn: 0.4 };
const SHORTEST_S = 0.001;

/** Whether the view changes too fast for its sharpness to be seen. `screen` is its height in metres, `dt` seconds. */
export function movesFast(before: Gaze, now: Gaze, screen: number, dt: number): boolean {
  const elapsed = Math.max(dt, SHORTEST_S);
  const way = Math.hypot(now.focus.x - before.focus.x, now.focus.z - before.focus.z) / Math.max(1, screen);
  const turn = Math.abs(now.yaw - before.yaw) + Math.abs(now.pitch - before.pitch);
  return (
    way / elapsed > FAST.focus || Math.abs(now.zoom - before.zoom) / elapsed > FAST.zoom || turn / elapsed > FAST.turn
  );
}

/** Copies a view into `into`, so that no frame has to create a new object. */
export function noteGaze(into: Gaze, { focus, zoom, yaw, pitch }: Gaze): void {
  into.focus.x = focus.x;
  into.focus.z = focus.z;
  into.zoom = zoom;
  into.yaw = yaw;
  into.pitch = pitch;
}

/**
 * Whether something that appears at zoom level `from` is shown; once shown, it stays until `slack` below that level.
 */
export const showsAt = (zoom: number, from: number, shown: boolean, slack: number): boolean =>
  zoom >= from - (shown ? slack : 0);
