import { clamp, type WorldPoint } from '../../map/earth/geo';
import { slide, slideOnScreen, tiltTo, type View } from './view';

/** Radians of twist before two fingers turn the view. */
const ROT_GATE = 0.14;
/** Pixels that two fingers must move up or down before they tilt the view. */
const TILT_GATE = 20;
/** Fingers closer than this many pixels don't zoom. */
const PINCH_FLOOR = 10;
/** Radians per pixel. */
const TILT_RATE = 0.006;
const TURN_RATE = 0.005;
/** Zoom levels per pixel that the wheel scrolls. */
const WHEEL_RATE = 0.0022;
/** Pixels in one unit of a wheel event, by its `deltaMode`: pixel, line or page. */
const WHEEL_UNITS = [1, 16, 400];

/** In page pixels. */
export interface Point {
  x: number;
  y: number;
}

export interface Pointer extends Point {
  id: number;
}

/** The part of the camera that gestures and keys use. */
export interface Steered extends View {
  /** Metres per pixel at the focus. */
  readonly mpp: number;
  /** The ground under a point of the page in the target view; null at the horizon and above. */
  grip(x: number, y: number): WorldPoint | null;
  zoomBy(levels: number, x?: number, y?: number): void;
  stopFollow(): void;
  /** To be called after each change of the target. */
  _touch(): void;
}

interface Pan {
  kind: 'pan';
  /** The ground that stays under the finger. */
  anchor: WorldPoint | null;
}

interface Pinch extends Point {
  kind: 'pinch';
  distance: number;
  angle: number;
  /** The sums of all movements since the second finger came down. */
  twist: number;
  rise: number;
  turning: boolean;
  tilting: boolean;
  /** Whether a finger moved since the last frame. */
  moved: boolean;
}

/** The pointers on the map, in the order in which they came down, and what they do. */
export interface Hand {
  pointers: Pointer[];
  hold: Pan | { kind: 'orbit' } | Pinch | null;
}

const UNMOVED = { twist: 0, rise: 0, turning: false, tilting: false, moved: false };

export type Press = Pick<PointerEvent, 'pointerType' | 'button' | 'shiftKey' | 'altKey'>;

const turns = ({ pointerType, button, shiftKey, altKey }: Press, follow: boolean): boolean =>
  button === 1 || button === 2 || shiftKey || altKey || (follow && pointerType !== 'touch');

export function press(hand: Hand, camera: Steered, pointer: Pointer, how: Press): void {
  hand.pointers = [...hand.pointers.filter(({ id }) => id !== pointer.id), pointer];
  const [first, second, third] = hand.pointers;
  if (!first || third) return;
  if (second) hand.hold = { kind: 'pinch', ...span(first, second), ...UNMOVED };
  else hand.hold = turns(how, camera.follow) ? { kind: 'orbit' } : pan(camera, first);
}

export function drag(hand: Hand, camera: Steered, id: number, x: number, y: number): void {
  const { pointers, hold } = hand;
  const pointer = pointers.find((one) => one.id === id);
  if (!pointer || !hold) return;
  const [dx, dy] = [x - pointer.x, y - pointer.y];
  pointer.x = x;
  pointer.y = y;

  if (hold.kind === 'pinch') {
    hold.moved = true;
    return;
  }
  if (hold.kind === 'pan') panTo(hold, camera, pointer, dx, dy);
  else {
    camera.yawT -= dx * TURN_RATE;
    tiltTo(camera, camera.pitchT + dy * TURN_RATE);
  }
  camera._touch();
}

function panTo(hold: Pan, camera: Steered, { x, y }: Point, dx: number, dy: number): void {
  const under = hold.anchor && camera.grip(x, y);
  if (hold.anchor && under) slide(camera, hold.anchor.x - under.x, hold.anchor.z - under.z);
  else {
    // The rest of the drag is measured in pixels. Otherwise, the map would jump back to the old anchor.
    hold.anchor = null;
    slideOnScreen(camera, -dx * camera.mpp, dy * camera.mpp);
  }
  camera.stopFollow();
}

/**
 * Applies the movement of two fingers once a frame, not at each event: the fingers' events come one after the other,
 * and between the two a fast tilt looks like a twist.
 */
export function followFingers({ hold, pointers }: Hand, camera: Steered): void {
  if (hold?.kind !== 'pinch' || !hold.moved) return;
  const [first, second] = pointers;
  if (!first || !second) return;
  const now = span(first, second);
  const turn = now.angle - hold.angle;
  const twist = Math.atan2(Math.sin(turn), Math.cos(turn));
  const rise = now.y - hold.y;
  if (Math.min(now.distance, hold.distance) > PINCH_FLOOR) {
    camera.zoomBy(Math.log2(now.distance / hold.distance), now.x, now.y);
  }
  Object.assign(hold, now, { moved: false });

  hold.twist += twist;
  hold.turning ||= Math.abs(hold.twist) > ROT_GATE;
  if (hold.turning) camera.yawT += twist;

  hold.rise += rise;
  hold.tilting ||= Math.abs(hold.rise) > TILT_GATE;
  if (hold.tilting) tiltTo(camera, camera.pitchT + rise * TILT_RATE);
  camera._touch();
}

export function lift(hand: Hand, camera: Steered, id: number): void {
  const left = hand.pointers.filter((one) => one.id !== id);
  if (left.length === hand.pointers.length) return;
  followFingers(hand, camera);
  hand.pointers = left;
  const [first, second] = left;
  if (!first) hand.hold = null;
  else if (!second) hand.hold = pan(camera, first);
  // One of three fingers was lifted: the pinch continues from where the other two are now.
  else if (hand.hold?.kind === 'pinch') Object.assign(hand.hold, span(first, second));
}

export const wheelLevels = (deltaY: number, deltaMode: number): number =>
  -deltaY * (WHEEL_UNITS[deltaMode] ?? 1) * WHEEL_RATE;

/**
 * For a trackpad's pinch, `deltaY` is about 100 times the logarithm of how far the fingers spread. The limits are for a
 * mouse wheel with Ctrl, whose steps are much larger.
 */
export const pinchLevels = (deltaY: number): number => clamp(-deltaY / (100 * Math.LN2), -0.5, 0.5);

const pan = (camera: Steered, { x, y }: Point): Pan => ({ kind: 'pan', anchor: camera.grip(x, y) });

const span = (a: Point, b: Point) => ({
  x: (a.x + b.x) / 2,
  y: (a.y + b.y) / 2,
  distance: Math.hypot(b.x - a.x, b.y - a.y),
  angle: Math.atan2(b.y - a.y, b.x - a.x),
});
