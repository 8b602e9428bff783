import { Object3D, PerspectiveCamera, Sprite, Vector3 } from 'three';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { Projection } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import type { FeatureGroup, TileFeature } from '../../map/tiles/types';
import { Theme } from '../theme/theme3d';
import { buildTileObject } from '../tiles/build3d';
import { markerElement } from './markerelement';
import { MapScene } from './scene3d';

const proj = new Projection(47.5, 19);
const camera = new PerspectiveCamera(55, 0.5, 1, 20_000);
camera.position.set(0, 300, 0);
camera.lookAt(0, 0, 0);
camera.updateMatrixWorld();

let scene: MapScene;
let theme: Theme;

beforeEach(() => {
  const host = element('div');
  host.style.cssText = 'position:relative;width:400px;height:800px';
  const sheet = element('style', {}, '.mf { fill: red; stroke: blue }');
  host.append(markerElement('data:,'), sheet);
  document.body.replaceChildren(host);
  theme = new Theme();
  scene = new MapScene(host, { proj, theme, labels: { groups: ['roads'] }, accuracyCircle: false });
  return () => scene.renderer.dispose();
});

const at = (x: number, z: number): LonLat => [proj.lon(x), proj.lat(z)];

/** A square around the middle of the map. */
function square(g: FeatureGroup, name: string = g): TileFeature {
  const ring = [at(-50, -50), at(50, -50), at(50, 50), at(-50, 50), at(-50, -50)];
  return {
    type: 'Feature',
    geometry: { type: 'Polygon', coordinates: [ring] },
    properties: { g, s: 'any', area: true, name },
  };
}

const street = (x: number, z = 2 * x): TileFeature => ({
  type: 'Feature',
  geometry: { type: 'Point', coordinates: at(x, z) },
  properties: { g: 'roads', s: 'any', area: false, name: `${x} Street` },
});

function show(key: string, ...features: TileFeature[]) {
  const options = { proj, theme, dz: 17, materials: scene.materials, center: { x: 0, z: 0 }, uv: scene.hasTexture };
  const tile = { ...buildTileObject({ features }, options), dz: 17 };
  scene.addTile(key, tile);
  return tile;
}

function holdTime(): void {
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
}

test('a tap finds what lies on top and is shown', () => {
  show('a', square('landuse'), square('water'));
  const { left, top } = scene.renderer.domElement.getBoundingClientRect();
  const tapped = () => scene.pick(camera, left + 200, top + 400, 1)?.feature.properties.name;
  scene.render(camera);
  expect(tapped()).toBe('water');
  scene.setGroupVisible('water', false);
  expect(tapped()).toBe('landuse');
  scene.removeTile('a');
  expect(tapped()).toBeUndefined();
});

test('names come with the switch and hide with the old tile', () => {
  const tile = show('a', square('roads', 'Market Square'));
  const shown = () => {
    scene.updateLabels({ x: 0, z: 0 }, 300, camera);
    return tile.labels?.map(({ text, visible }) => visible && text);
  };
  expect(shown()).toBeUndefined();
  scene.setLabels(true);
  expect(shown()).toEqual(['Market Square']);
  scene.setTileStale('a', true);
  expect(shown()).toEqual([false]);
  scene.setTileStale('a', false);
  expect(shown()).toEqual(['Market Square']);
});

test('a name gives way to a pin, and comes back when that is gone', () => {
  const tile = show('a', square('roads', 'Market Square'));
  scene.setLabels(true);
  const { x = 0, z = 0 } = tile.labels?.[0]?.world ?? {};
  const middle = new Vector3(x, 0, z).project(camera);
  const below = (pixels: number, shown = true) => {
    const pin = { x: ((middle.x + 1) / 2) * scene.w, y: ((1 - middle.y) / 2) * scene.h + pixels, shown };
    scene.updateLabels({ x: 0, z: 0 }, 300, camera, [pin]);
    return tile.labels?.[0]?.visible;
  };
  expect([below(0, false), below(0), below(60), below(0), below(0, false)]).toEqual([true, false, true, false, true]);
});

test('a name gives way to the player’s face, wherever that moves', () => {
  const tile = show('a', square('roads', 'Market Square'));
  scene.setLabels(true);
  scene.setMarkerVisible(true);
  const beside = (metres: number) => {
    scene.setMarker(...at(metres, 0));
    scene.updateMarker(camera);
    scene.updateLabels({ x: 0, z: 0 }, 300, camera);
    return tile.labels?.[0]?.visible;
  };
  expect([beside(0), beside(70), beside(0)]).toEqual([false, true, false]);
});

test.each([
  [150, true, true],
  [130, false, true],
  [100, false, false],
])('at %i m of sight a name shows: %s, the player: %s', (metres, ...expected) => {
  const tile = show('a', street(0));
  scene.setLabels(true);
  scene.setMarker(19, 47.5);
  scene.setMarkerVisible(true);
  scene.updateEnvironment({ x: 0, z: 0 }, metres);
  scene.updateLabels({ x: 0, z: 0 }, 300, camera);
  scene.updateMarker(camera);
  expect([tile.labels?.[0]?.visible, !scene.markerSpot.off]).toEqual(expected);
});

test('names are drawn a few per frame, the nearest first, and stay through a new theme and choice', () => {
  const streets = [50, 40, 30, 20, 10].map((x) => street(x));
  show('a', ...streets);
  scene.setLabels(true);
  const shown = () =>
    [...scene.tiles.values()]
      .flatMap(({ labels }) => labels ?? [])
      .flatMap(({ visible, text }) => (visible ? text : []));
  const frame = () => {
    scene.updateLabels({ x: 0, z: 0 }, 300, camera);
    return shown();
  };
  expect(frame()).toEqual(['30 Street', '20 Street', '10 Street']);
  expect(frame()).toHaveLength(5);
  scene.setLabelDetail(true);
  expect(shown()).toHaveLength(5);
  scene.refreshTheme();
  scene.removeTile('a');
  show('a', ...streets);
  expect(frame()).toHaveLength(5);
});

test('a name is drawn to its last letter, though its middle is out of the view', () => {
  holdTime();
  scene.setLabels(true);
  const parts = (x: number) => {
    show('a', street(x, 0));
    vi.advanceTimersByTime(1000);
    scene.updateLabels({ x: 0, z: 0 }, 300, camera);
    scene.render(camera);
    scene.removeTile('a');
    return scene.renderer.info.render.calls;
  };
  const far = parts(100);
  expect(parts(80)).toBe(far + 1);
});

test('names come and go softly, and hidden ones are not in the scene', () => {
  holdTime();
  show('a', street(0), street(200));
  scene.setLabels(true);
  const frame = (covered: boolean) => {
    vi.advanceTimersByTime(150);
    const changed = scene.updateLabels({ x: 0, z: 0 }, 300, camera, [{ x: 200, y: 400, shown: covered }]);
    const seen: number[] = [];
    scene.scene.traverse((part) => part instanceof Sprite && seen.push(part.material.opacity));
    return [changed, ...seen];
  };
  frame(true);
  expect([false, false, false, true, true, true].map(frame)).toEqual([
    [true, 0.75],
    [true, 1],
    [false, 1],
    [true, 0.25],
    [true],
    [false],
  ]);
});

test('the names of a long walk do not pile up', () => {
  scene.setLabels(true);
  const corner = street(0);
  for (let i = 0; i < 400; i++) {
    show('a', { ...corner, properties: { ...corner.properties, name: `Street ${i}` } });
    scene.updateLabels({ x: 0, z: 0 }, 300, camera);
    scene.render(camera);
    scene.removeTile('a');
  }
  expect(scene.renderer.info.memory.textures).toBeGreaterThan(20);
  expect(scene.renderer.info.memory.textures).toBeLessThan(200);
});

test('the ground sinks below old tiles and rises with the last of them', () => {
  const lowest = () => Math.min(...scene.scene.children.map((part: Object3D) => part.position.y));
  const before = lowest();
  show('a');
  show('b');
  scene.setTileStale('a', true);
  scene.setTileStale('b', true);
  scene.removeTile('a');
  expect(lowest()).toBe(-8);
  scene.removeTile('b');
  expect(lowest()).toBe(before);
});

test('shadows are drawn only while a building stands', () => {
  scene.setShadows(true);
  show('a', square('landuse'));
  expect(scene.renderer.shadowMap.enabled).toBe(false);
  show('b', square('buildings'));
  expect(scene.renderer.shadowMap.enabled).toBe(true);
  scene.removeTile('b');
  expect(scene.renderer.shadowMap.enabled).toBe(false);
});

test('the map is as sharp as the screen that it is on now, and coarser while it moves', () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const frames = [
    { screen: 1, moving: false, width: 400, emptied: false },
    { screen: 3, moving: false, width: 800, emptied: true },
    { screen: 3, moving: false, width: 800, emptied: false },
    { screen: 2, moving: true, width: 480, emptied: true },
    { screen: 1.25, moving: true, width: 500, emptied: true },
  ];
  for (const { screen, moving, ...drawn } of frames) {
    vi.stubGlobal('devicePixelRatio', screen);
    const emptied = scene.beginFrame(moving);
    expect({ width: scene.renderer.domElement.width, emptied }).toEqual(drawn);
  }
});

test('the marker can be drawn beside the real place', () => {
  scene.setMarker(19, 47.5);
  scene.setMarkerVisible(true);
  scene.setMarkerShow(proj.lon(20), 47.5);
  expect(scene.markerShown.x).toBeCloseTo(20);
  expect(scene.marker.position.x).toBe(0);
  expect(scene.container.dataset.markerIgazitva).toBe('1');
  scene.setMarkerShow();
  expect(scene.markerShown).toBe(scene.marker.position);
});

test('land, haze and sky of a wide view meet without a border', () => {
  const colors = [
    '--ground-color: #fff',
    '--sky-horizon: #888',
    '--sky-top: #000',
    '--hemi-sky: #fff',
    '--hemi-intensity: 3',
  ];
  document.body.append(element('style', {}, `:root { ${colors.join(';')} }`));
  scene.refreshTheme();
  const [dist, pitch] = [300, 0.5];
  const wide = new PerspectiveCamera(55, 2, 1, 20_000);
  wide.position.set(0, Math.sin(pitch) * dist, Math.cos(pitch) * dist);
  wide.lookAt(0, 0, 0);
  wide.updateMatrixWorld();
  const fit = { cover: 400, ahead: 180, dist, pitch, tanHalf: 0.52, aspect: 2 };
  scene.updateEnvironment({ x: 0, z: 0 }, 400, fit);
  scene.render(wide);

  const gl = scene.renderer.getContext();
  const pixels = new Uint8Array(4 * gl.drawingBufferHeight);
  gl.readPixels(200, 0, 1, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  const column = Array.from(pixels).filter((_, i) => i % 4 === 0);
  const steps = column.slice(1).map((shade, i) => Math.abs(shade - (column[i] ?? 0)));
  expect(column[0]).toBeGreaterThan(200);
  expect(column.at(-1)).toBeLessThan(100);
  expect(Math.max(...steps)).toBeLessThan(4);
});
