import { expect, test } from 'vitest';
import { drag, followFingers, lift, press, wheelLevels, type Hand, type Point, type Steered } from './gestures';
import { pushOf, pushView } from './keys';
import { viewOf } from './testing/views';
import { zoomForDist, zoomIn, zoomTo, type View } from './view';

const DEGREE = Math.PI / 180;
const SKY = 100;
const TOUCH = { pointerType: 'touch', button: 0, shiftKey: false, altKey: false };
const MOUSE = { ...TOUCH, pointerType: 'mouse' };

/** A camera that looks straight down at one metre per pixel, with sky in the upper hundred pixels. */
function camera(changes: Partial<View> = {}): Steered {
  const view = viewOf(changes);
  zoomTo(view, 17);
  return Object.assign(view, {
    mpp: 1,
    grip: (x: number, y: number) => (y < SKY ? null : { x: view.focusT.x + x, z: view.focusT.z + y }),
    zoomBy: (levels: number) => zoomIn(view, levels),
    stopFollow: () => {
      view.follow = false;
    },
    _touch: () => {},
  });
}

/** Puts two fingers down and moves them from point to point. */
function twoFingers(cam: Steered, [start, ...steps]: [Point, Point][]): Hand {
  const hand: Hand = { pointers: [], hold: null };
  start?.forEach((at, id) => press(hand, cam, { id, ...at }, TOUCH));
  for (const places of steps) {
    places.forEach(({ x, y }, id) => drag(hand, cam, id, x, y));
    followFingers(hand, cam);
  }
  return hand;
}

const twisted = (degrees: number): [Point, Point] => {
  const [x, y] = [100 * Math.cos(degrees * DEGREE), 100 * Math.sin(degrees * DEGREE)];
  return [
    { x: 250 - x, y: 500 - y },
    { x: 250 + x, y: 500 + y },
  ];
};
const apart = (distance: number, y = 500): [Point, Point] => [
  { x: 100, y },
  { x: 100 + distance, y },
];

test.each([
  ['five degrees never turn', 5, 0],
  ['eight degrees are still inside the dead band', 8, 0],
  ['the turn lags by the first eight degrees', 12, 4],
  ['the opposite turn lags, too', -12, -4],
])('%s', (_, degrees, turned) => {
  const cam = camera();
  const steps = Array.from({ length: Math.abs(degrees) + 1 }, (_, i) => twisted(Math.sign(degrees) * i));
  twoFingers(cam, steps);
  expect(cam.yawT / DEGREE).toBeCloseTo(turned, 9);
});

test.each([
  ['15 pixels never tilt', 15, 0],
  ['past 20 pixels each one tilts', 30, 10],
])('%s', (_, pixels, counted) => {
  const cam = camera();
  const before = cam.pitchT;
  twoFingers(
    cam,
    Array.from({ length: pixels + 1 }, (_, i) => apart(100, 500 + i)),
  );
  expect(cam.pitchT - before).toBeCloseTo(counted * 0.006, 9);
});

test('a fast tilt is no twist', () => {
  const cam = camera();
  twoFingers(cam, [apart(100, 500), apart(100, 540), apart(100, 580), apart(110, 583)]);
  expect(cam.yawT).toBe(0);
});

test.each([
  ['twice the span is one level', [100, 200], 18],
  ['fingers that touch do not zoom', [10, 200], 17],
])('%s', (_, [from = 0, to = 0], zoom) => {
  const cam = camera();
  twoFingers(cam, [apart(from), apart(to)]);
  expect(zoomForDist(cam, cam.distT)).toBeCloseTo(zoom, 9);
});

test('lifting one of three fingers changes nothing by itself', () => {
  const cam = camera();
  const hand = twoFingers(cam, [apart(100)]);
  press(hand, cam, { id: 2, x: 400, y: 900 }, TOUCH);
  lift(hand, cam, 0);
  drag(hand, cam, 2, 400, 900);
  followFingers(hand, cam);
  expect([zoomForDist(cam, cam.distT), cam.yawT]).toEqual([17, 0]);
});

test.each([
  ['a finger pans, also away from the marker', TOUCH, true, 'pan'],
  ['the left button pans a free camera', MOUSE, false, 'pan'],
  ['the left button turns while following', MOUSE, true, 'orbit'],
  ['the right button turns', { ...MOUSE, button: 2 }, false, 'orbit'],
  ['Shift turns, too', { ...MOUSE, shiftKey: true }, false, 'orbit'],
])('%s', (_, how, follow, kind) => {
  const cam = camera({ follow });
  const hand: Hand = { pointers: [], hold: null };
  press(hand, cam, { id: 1, x: 100, y: 500 }, how);
  drag(hand, cam, 1, 110, 520);
  expect(hand.hold?.kind).toBe(kind);
  expect(cam.follow).toBe(follow && kind === 'orbit');
  if (kind === 'pan') expect(cam.focusT).toEqual({ x: -10, z: -20 });
  else expect([cam.yawT, cam.pitchT]).toEqual([-0.05, expect.closeTo(1.1, 9)]);
});

test('a drag into the sky and back stays with the screen', () => {
  const cam = camera();
  const hand: Hand = { pointers: [], hold: null };
  press(hand, cam, { id: 1, x: 0, y: 120 }, TOUCH);
  for (const y of [90, 40, 120, 140]) drag(hand, cam, 1, 0, y);
  expect(cam.focusT.z).toBe(-20);
});

test.each([
  ['pixels', 100, 0, -0.22],
  ['lines', 3, 1, -0.1056],
  ['pages', -1, 2, 0.88],
])('a wheel step in %s', (_, delta, mode, levels) => expect(wheelLevels(delta, mode)).toBeCloseTo(levels, 9));

test.each([
  ['W goes north', ['w'], { focusT: { x: expect.closeTo(0), z: -600 }, follow: false }],
  ['up on a turned screen', ['arrowup'], { focusT: { x: -600, z: expect.closeTo(0) }, follow: false }, Math.PI / 2],
  ['opposite keys cancel', ['a', 'd'], { focusT: { x: 0, z: 0 }, follow: true }],
  ['Q and F turn and tilt', ['q', 'f'], { yawT: 1.2, pitchT: 0.2, follow: true }],
])('a second of keys: %s', (_, keys, expected, yaw = 0) => {
  const cam = camera({ follow: true, yaw });
  const push = pushOf(keys);
  if (push) pushView(cam, push, 1);
  expect(cam).toMatchObject(expected);
});

test('other keys do nothing', () => expect(pushOf(['shift', 'x'])).toBeNull());
