import { PerspectiveCamera, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { announce } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import { tourAccept, tourDrop } from '../../game/missions/tours';
import type { WalkRoute, WalkStart } from '../../map/walks/types';
import { settleMarks } from '../../places/pins/marks';
import { Pin } from '../../places/pins/pin';
import type { PlaceItem } from '../../places/types';
import { setViewer, type Viewer } from '../../view/live';
import { allit } from './iranytu';
import { hirdetmenyCel, paintFreeCompass, wireFreeCompass } from './pill';

const world = vi.hoisted(() => ({
  online: true,
  loaded: [] as object[],
  remembered: [] as object[],
}));
vi.mock('../../places/pins/pins', () => ({ poiAllowed: () => world.online }));
vi.mock('../../places/list/list', () => ({ poiItems: () => world.loaded, poiVersion: () => 1 }));
vi.mock('../../places/made/boards', () => ({ seenBoards: () => world.remembered, tablaFajta: () => 'pub' }));
vi.mock('../../places/pins/spot', () => ({ showOnMap: vi.fn() }));

/** A map whose degrees are metres; the player stands in its middle. */
const middle = new Vector3();
const proj = { x: (lon: number) => lon, z: (lat: number) => lat, unitsPerMeter: () => 1 };
const foot = { x: 200, y: 400 };
const scene = {
  container: document.body,
  marker: { position: middle },
  markerShown: middle,
  markerSpot: foot,
  w: 400,
  h: 800,
  fogAt: () => 0,
};

const on = (key: string, x: number, z = 0) => ({ type: 'board', key, cat: '', x, z, lon: x, lat: z });

/** Looks at the player from behind, so many degrees to the right of north. */
function facing(heading: number): PerspectiveCamera {
  const camera = new PerspectiveCamera(45, 0.5, 1, 5000);
  const turn = (heading * Math.PI) / 180;
  camera.position.set(-200 * Math.sin(turn), 200, 200 * Math.cos(turn));
  camera.lookAt(middle);
  camera.updateMatrixWorld();
  return camera;
}

const pill = () => document.getElementById('free-compass');

function look(heading = 0): void {
  announce('kestrine:iranytu');
  paintFreeCompass(facing(heading));
}

beforeAll(() => {
  setViewer({ proj, scene, cam: { camera: facing(0) } } as unknown as Viewer);
  document.body.append(element('div', { id: 'marker' }));
  wireFreeCompass();
});
afterAll(() => void allit(true));

test.each([
  ['the nearest on the map', [on('a', 300), on('b', 200)], [], 200],
  ['one met before, off the loaded map', [], [on('a', 900)], 900],
  ['where a loaded board stands now, not where it was met', [on('a', 700)], [on('a', 400)], 700],
  ['as far as can be', [on('a', 1500)], [], 1500],
  ['none further off', [on('a', 1501)], [], undefined],
  ['none while the player stands at one', [on('a', 50), on('b', 200)], [], undefined],
])('the compass points to %s', (_, loaded, remembered, away) => {
  Object.assign(world, { loaded, remembered });
  expect(hirdetmenyCel()?.x).toBe(away);
});

test('the arrow follows the camera', () => {
  Object.assign(world, { loaded: [on('east', 500)], remembered: [] });
  const arrow = [0, 90, 180].map((heading) => {
    look(heading);
    return document.getElementById('fc-nyil')?.style.rotate;
  });
  expect(arrow).toEqual(['90deg', '0deg', '-90deg']);
});

test('the compass hides when switched off or offline', () => {
  world.loaded = [on('a', 500)];
  const seen = [true, false].flatMap((wanted) => {
    allit(wanted);
    return [true, false].map((online) => {
      world.online = online;
      look();
      return !pill()?.hidden;
    });
  });
  expect(seen).toEqual([true, false, false, false]);
});

test('the compass hides during a tour', () => {
  Object.assign(world, { loaded: [on('a', 500)], online: true });
  allit(true);
  const start: WalkStart = { lon: 0, lat: 0, kind: 'mid', names: [], dist: 0 };
  const path: WalkRoute['path'] = [
    [0, 0],
    [0, 1],
  ];
  const route: WalkRoute = { length: 200, dist: 200, path, checkpoints: [{ ...start, at: 200 }] };
  const seen = [() => undefined, () => tourAccept(start, route), () => tourDrop()].map((change) => {
    change();
    paintFreeCompass(facing(0));
    return !pill()?.hidden;
  });
  expect(seen).toEqual([true, false, true]);
});

test('the compass moves aside from a pin, and stays there', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  Object.assign(world, { loaded: [on('a', 500)], online: true });
  allit(true);
  const pin = new Pin({ ...on('church', 0), type: 'church' } as unknown as PlaceItem, vi.fn());
  const places = [undefined, { x: 200, y: 420, opacity: 1 }, undefined].map((at) => {
    pin.showAt(at);
    settleMarks();
    vi.advanceTimersByTime(60_000);
    look();
    return pill()?.style.translate;
  });
  vi.useRealTimers();
  expect(pill()?.hidden).toBe(false);
  expect(places[1]).not.toBe(places[0]);
  expect(places[2]).toBe(places[1]);
});
