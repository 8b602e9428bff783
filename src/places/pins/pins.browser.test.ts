/*
 * Runs `updatePoiPins` with a real camera in a real page and reads the outcome from the visible
 * pins, counts and card. The mocks take the places and the sign-in state from the shared `game`
 * object. `show` puts places there, marks the list dirty and calls `look`, which sets the view,
 * runs one update and ends the fades. Pins outlast a test, so each test ends with an empty list
 * and a closed card.
 */
import { Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import '../../foundation/page/layers.css';
import { Projection } from '../../map/earth/geo';
import { TpsCamera } from '../../view/camera/camera3d';
import { setViewer, type Viewer } from '../../view/live';
import { markerElement } from '../../view/scene/markerelement';
import { doors } from '../../windows/doors';
import { closePoiPopup } from '../card/card';
import { wirePins } from './claim';
import { type CardContext, registerFront } from '../card/screen';
import type { MapPlace } from '../types';
import { settleMarks } from './marks';
import { updatePoiPins } from './pins';
import { spotPoi } from './spot';

const game = vi.hoisted(() => ({
  signedIn: true,
  online: true,
  /** The places from which every rebuild of the list makes new objects. */
  places: [] as object[],
  items: [] as object[],
  dirty: true,
}));
vi.mock('../../foundation/client/auth', async (original) => ({
  ...(await original<object>()),
  isLoggedIn: () => game.signedIn,
  online: () => game.online,
}));
vi.mock('../list/list', () => ({
  placesChanged: vi.fn(),
  poiCustomN: () => 0,
  poiDirty: () => game.dirty,
  poiItems: () => game.items,
  rebuildPoiList() {
    game.items = game.places.map((place) => ({ ...place }));
    game.dirty = false;
  },
  sajatHely: (place: object) => !('id' in place),
}));

const host = element('div', { attributes: { style: 'position: fixed; inset: 0' } });
document.body.append(host);
const cam = new TpsCamera(host, { proj: new Projection(47, 17), minZoom: 14, pitch: 60 });
const player = { x: 0, y: 0, z: 0 };
const scene = {
  container: host,
  w: cam.w,
  h: cam.h,
  marker: { position: player },
  markerShown: player,
  markerSpot: { x: cam.w / 2, y: cam.h / 2 },
  fogAt: () => 0,
};
// With `moving` false a dirty list is rebuilt in the very next update instead of waiting up to 400
// ms, and the pins are stacked by distance.
setViewer({ proj: cam.proj, cam, scene, moving: false } as unknown as Viewer);

/**
 * The coordinates make the id, so the same x and z in two lists mean the same place unless `more`
 * overrides it.
 */
const church = (x: number, z: number, more: object = {}) => {
  return { type: 'church', id: `church${x},${z}`, name: `Church ${x}`, x, z, lon: 17, lat: 47, owned: null, ...more };
};
const mushrooms = { type: 'forage', key: 'mushrooms', name: '', x: 60, z: 60, lon: 17, lat: 47, owned: null };

/**
 * Marking the list dirty also forces a new ranking; `look` alone ranks again only after the view
 * has moved more than 12 metres.
 */
function show(places: object[], zoom = 17): void {
  game.places = places;
  game.dirty = true;
  look(zoom);
}
function look(zoom: number): void {
  cam.setView(17, 47, zoom);
  updatePoiPins(cam.camera);
  settleMarks();
  endFades();
}

function endFades(): void {
  // A pin that fades out still counts as visible, so tests that count pins need the end state.
  // Pulses aren't transitions and go on running.
  for (const running of host.getAnimations({ subtree: true })) if (running instanceof CSSTransition) running.finish();
}

const seen = (kind: string) => [...host.querySelectorAll<HTMLElement>(kind)].filter((mark) => mark.checkVisibility());
const pinOf = (name: string) => seen('.poi-pin').find(({ title }) => title === name) as HTMLElement;
let shown: CardContext;
registerFront<MapPlace>('map', ({ name }) => ({
  title: 'Church',
  render(page, opened) {
    shown = opened;
    page.append(name);
  },
}));
const card = () => document.querySelector<HTMLElement>('#poi-popup:not([hidden]) #poi-screen')?.textContent;

/** Presses beside the middle of a pin, after the pointer slid so many pixels. */
function press(pin: HTMLElement, beside = 0, slid = 0): void {
  const { left, top, width, height } = pin.getBoundingClientRect();
  const clientX = Math.round(left + width / 2) + beside;
  const clientY = Math.round(top + height / 2);
  // Both events go to the pin itself, even when the point lies beside it, so only the coordinates
  // can make another place open.
  pin.dispatchEvent(new PointerEvent('pointerdown', { clientX: clientX - slid, clientY }));
  pin.dispatchEvent(new MouseEvent('click', { clientX, clientY, detail: 1 }));
}

beforeEach(() => Object.assign(game, { signedIn: true, online: true }));
afterEach(() => {
  show([]);
  closePoiPopup();
});

test('a place keeps its pin when the list is made anew', () => {
  show([church(100, 0), church(-100, 0), mushrooms]);
  const pin = pinOf('Church 100');
  show([mushrooms, church(100, 0, { owned: 'mine' }), church(200, 0)]);
  expect(pinOf('Church 100')).toBe(pin);
  expect(pin.classList).toContain('mine');
  expect(pinOf('Church -100')).toBeUndefined();
});

/** One frame, after which fades still run. */
function frame(places: object[], zoom: number): void {
  Object.assign(game, { places, dirty: true });
  cam.setView(17, 47, zoom);
  updatePoiPins(cam.camera);
  settleMarks();
}

test('a pin that goes fades at its place while the map moves, and none hops to another place', () => {
  show([church(100, 0)]);
  const pin = pinOf('Church 100');
  frame([church(-100, 0)], 17);
  const more = Array.from({ length: 9 }, (_, i) => church(10 * i, -50));
  frame([church(-100, 0), ...more], 17.5);
  // Ten places have pins, and the eleventh is the pin of Church 100, still fading. Its title shows
  // that no new place has taken it over.
  expect([seen('.poi-pin').length, pin.title]).toEqual([11, 'Church 100']);
  const { left, width } = pin.getBoundingClientRect();
  // The camera is now at zoom 17.5, so the fading pin must have followed the map after it lost its
  // place. Precision 0 allows less than half a pixel.
  expect(left + width / 2).toBeCloseTo((new Vector3(100, 0, 0).project(cam.camera).x / 2 + 0.5) * cam.w, 0);
});

test('a count fades at its place when the squares grow', () => {
  const places = [church(100, 100), church(500, 100)];
  show(places, 15.1);
  expect(seen('.poi-count').map(({ textContent }) => textContent)).toEqual(['+1', '+1']);
  // The places lie 400 metres apart: in two squares at zoom 15.1, in one at 14.9. The two old
  // counts are still fading when the new one appears.
  frame(places, 14.9);
  expect(seen('.poi-count').map(({ textContent }) => textContent)).toEqual(['+1', '+1', '+2']);
});

test('a place keeps its pin when the view ends before it, as in closing fog', () => {
  const { camera } = cam;
  const { far } = camera;
  show([church(100, 0)]);
  // Puts the church beyond the far plane. `Sight` only asks whether a place is ahead of the
  // camera, so the pin must stay.
  camera.far = 2 * camera.near;
  camera.updateProjectionMatrix();
  updatePoiPins(camera);
  expect(pinOf('Church 100')).toBeDefined();
  camera.far = far;
  camera.updateProjectionMatrix();
});

test('pins and counts add up at every zoom', () => {
  show([church(20, 0), church(60, 0), church(90, 50), church(-80, 60), mushrooms]);
  for (const [zoom, pins] of [
    [17, 5],
    [16, 5],
    [15.5, 1],
    [14, 1],
    [16, 5],
  ] as const) {
    look(zoom);
    const counted = seen('.poi-count').reduce((sum, { textContent }) => sum + Number(textContent), 0);
    // At zoom 15.5 only the church 20 metres from the player keeps its pin, and the other four are
    // counted. Number accepts the plus sign: '+4' gives 4.
    expect([seen('.poi-pin').length, counted]).toEqual([pins, 5 - pins]);
    expect(document.querySelector('#place-hint')?.checkVisibility() ?? false).toBe(pins < 5);
  }
});

test('tapping a count zooms in', () => {
  show([church(100, 0)], 14.3);
  seen('.poi-count')[0]?.click();
  expect(cam.targetZoom).toBeCloseTo(16);
});

// Ten pixels of slide still count as a tap, eleven as a drag. In the last row the click goes to
// the pin of Church 100, yet Church 75, on that side, must open.
test.each([
  ['a tap', 0, 0, 'Church 100'],
  ['a tap that slid a little', 0, 10, 'Church 100'],
  ['a drag of the map', 0, 11, undefined],
  ['an off-centre tap', 21, 0, 'Church 100'],
  ['a tap near its neighbour', -21, 0, 'Church 75'],
])('%s on a pin', (_, beside, slid, opens) => {
  show([church(75, 0), church(100, 0)]);
  press(pinOf('Church 100'), beside, slid);
  expect(card()).toBe(opens);
});

test('in a village square no pin covers the middle of another', () => {
  const sorts = ['church', 'cemetery', 'museum', 'castle'];
  const square = sorts.map((type, i) => church(100 + 3 * i, (i % 2) * 5, { type, name: type }));
  show([...square, { ...mushrooms, x: 108, z: 4 }]);
  const opened = seen('.poi-pin').map((pin) => {
    const { left, top, width, height } = pin.getBoundingClientRect();
    const met = document.elementFromPoint(left + width / 2, top + height / 2);
    return met?.closest<HTMLElement>('.poi-pin')?.title === pin.title;
  });
  expect(opened).toEqual(Array.from({ length: 5 }, () => true));
});

/** What a tap meets on the ground, so many metres ahead of the player or behind. */
function tapped(ahead: number): string | undefined {
  const at = new Vector3(0, 0, -ahead).project(cam.camera);
  const met = document.elementFromPoint((at.x / 2 + 0.5) * cam.w, (0.5 - at.y / 2) * cam.h);
  return met?.closest<HTMLElement>('.poi-pin')?.title;
}

test('the marker covers no pin, however close', () => {
  const marker = markerElement('');
  marker.hidden = false;
  // The foot of the marker is at the middle of the screen, where the player stands, so its body
  // rises over the places ahead.
  marker.style.transform = `translate(${cam.w / 2}px, ${cam.h / 2}px) translate(-50%, -100%)`;
  host.append(marker);
  for (const ahead of [150, 100, 50, 20, 5, 0, -20]) {
    show([church(0, -ahead, { name: 'Goal' })]);
    expect([ahead, tapped(ahead)]).toEqual([ahead, 'Goal']);
  }
  marker.remove();
});

// The point tested lies midway, 13 metres from the player. Behind the player the further place is
// lower on the screen, so stacking by screen height would fail there.
test.each([
  ['ahead', 10, 16],
  ['behind', -10, -16],
])('of two places %s the nearer one lies on top', (_, near, far) => {
  show([church(0, -near, { name: 'Near' }), church(0, -far, { name: 'Far' })]);
  expect(tapped((near + far) / 2)).toBe('Near');
});

test('pins in reach pulse for a while, and again after a touch, but not when they reappear', async () => {
  const pulses = () =>
    host.getAnimations({ subtree: true }).filter(({ effect }) => (effect as KeyframeEffect).pseudoElement);
  show([church(10, 0), { ...mushrooms, type: 'treasure', key: 'chest' }]);
  expect(pulses()).toHaveLength(2);
  for (const pulse of pulses()) pulse.finish();
  await expect.poll(() => seen('.still')).toHaveLength(2);
  // One degree of longitude takes both pins off the screen, but the player stays put. `setNear`
  // therefore sees no change and leaves `still` in place, so no pulse starts when they return.
  cam.setView(18, 47);
  updatePoiPins(cam.camera);
  endFades();
  expect(seen('.poi-pin')).toEqual([]);
  look(17);
  expect([seen('.poi-pin').length, pulses()]).toEqual([2, []]);
  host.dispatchEvent(new PointerEvent('pointerdown'));
  expect(pulses()).toHaveLength(2);
});

test('a card stays open without its tile', () => {
  show([church(100, 0)]);
  press(pinOf('Church 100'));
  show([mushrooms]);
  expect(card()).toBe('Church 100');
});

test('without the game server only the game’s own places stay, and without a player none', () => {
  show([church(100, 0), mushrooms]);
  press(pinOf('Church 100'));
  // The list isn't dirty here: `currentPlaces` itself notices that only places made by the game
  // are allowed now, and filters again.
  game.online = false;
  look(17);
  expect([seen('.poi-pin').length, pinOf('Church 100'), card()]).toEqual([1, undefined, undefined]);
  game.signedIn = false;
  look(17);
  expect(seen('.poi-pin')).toEqual([]);
  Object.assign(game, { signedIn: true, online: true });
  look(17);
  expect(seen('.poi-pin')).toHaveLength(2);
});

test('offline, a running trial and its result stay open; the place’s card closes afterwards', () => {
  show([church(100, 0)]);
  press(pinOf('Church 100'));
  shown.push({ title: 'Trial', render: (page, opened) => page.append(((shown = opened), 'won')) });
  shown.run.lock();
  game.online = false;
  look(17);
  // Unlocking alone must not close the result. Only once it is popped does the next frame close
  // the place's card.
  shown.run.unlock();
  look(17);
  expect(card()).toBe('won');
  shown.pop();
  look(17);
  expect(card()).toBeUndefined();
});

const spotted = () => host.querySelector<HTMLElement>('.spotted')?.title;
/** The latitude so many metres north of 47°. */
const latitudeAt = (m: number) => 47 + m / 110_540;

// The pin must be within 25 metres and show within 15 seconds: 10 metres beats 20, 30 is too far,
// 12 seconds are in time and 16 are not.
test.each([
  ['the nearest of two places', 0, [10, 20], 'Church 10'],
  ['none if the place is elsewhere', 0, [30], undefined],
  ['a place that comes into view late', 12_000, [0], 'Church 0'],
  ['none that comes too late', 16_000, [0], undefined],
])('the marked pin: %s', (_, late, at, pulses) => {
  // Only `Date`, which `spotTarget` reads, is faked; performance.now and the animations keep real
  // time.
  vi.useFakeTimers({ toFake: ['Date'] });
  spotPoi(17, 47);
  look(17);
  vi.advanceTimersByTime(late);
  show(at.map((m) => church(m, 0, { lat: latitudeAt(m) })));
  expect(spotted()).toBe(pulses);
  // The pulse is timed from the first frame in which the pin shows, not from the call of
  // `spotPoi`: it still runs after 900 ms and has ended after 1000.
  vi.advanceTimersByTime(900);
  look(17);
  expect(spotted()).toBe(pulses);
  vi.advanceTimersByTime(100);
  look(17);
  expect(spotted()).toBeUndefined();
  vi.useRealTimers();
});

test('a place just won celebrates in the player’s colours, also when the list is made anew meanwhile', async () => {
  wirePins();
  show([church(100, 0, { owned: 'other' })]);
  const pin = pinOf('Church 100');
  const done = doors.celebrateClaim?.({ lon: 17, lat: 47 });
  await expect.poll(() => pin.className).toBe('poi-pin cam-pass mine unnep');
  // The rebuild binds the pin again in mid-celebration. `bind` toggles single classes instead of
  // writing className, so `unnep` survives.
  show([church(100, 0, { owned: 'mine' })]);
  expect(pin.className).toBe('poi-pin cam-pass mine unnep');
  await done;
  expect(pin.className).toBe('poi-pin cam-pass mine');
});
