import { Box3, Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { Projection, R_LON } from '../../map/earth/geo';
import { Marker, placeMarker } from './marker';

const [w, h] = [400, 800];

test.each([
  ['in the middle', 200, 400, 0.9, false],
  ['80 px left of the view', -80, 400, 0.9, false],
  ['81 px left of it', -81, 400, 0.9, true],
  ['120 px below it', 200, 920, 0.9, false],
  ['121 px below it', 200, 921, 0.9, true],
  ['behind the camera', 200, 400, 1.01, true],
])('the marker %s hides: %s, %s, %s -> %s', (_, x, y, z, off) => {
  const spot = { x: 0, y: 0, off: false };
  placeMarker(spot, { x: (2 * x) / w - 1, y: 1 - (2 * y) / h, z }, w, h);
  expect(spot).toEqual({ x, y, off });
});

test.each([47, 60])('at latitude %d the accuracy circle has the right size', (lat) => {
  vi.stubGlobal('document', { querySelector: () => null });
  const scene = new Scene();
  const proj = new Projection(47, 19);
  const marker = new Marker(scene, proj, true);
  marker.setVisible(true);
  marker.setAccuracy(100);
  marker.set(19, lat);
  const north = proj.lat(new Box3().setFromObject(scene).min.z);
  expect((north - lat) * R_LON).toBeCloseTo(100, 0);
});
