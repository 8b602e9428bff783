import { expect, test } from 'vitest';
import { initialView, viewText } from './address';

const limits = { minZoom: 15, maxZoom: 19, pitchDeg: 42 };

test.each([
  ['#17.5/47.1/9.5/30/55', '', { zoom: 17.5, lat: 47.1, lon: 9.5, yaw: 30, pitch: 55, explicit: true }],
  ['#14/47.1/9.5', '', { zoom: 15, lat: 47.1, lon: 9.5, yaw: 0, pitch: 42, explicit: true }],
  ['#17/47.1', '?lat=46&lon=8', { zoom: 16, lat: 46, lon: 8, explicit: true }],
  ['', '?lat=46&lon=8&z=0', { zoom: 16, explicit: true }],
  ['', '?lat=46&lon=8&z=25', { zoom: 19, explicit: true }],
  ['#17/1e17/-1e17', '', { lat: 90, lon: -180, explicit: true }],
  ['', '?lat=46&lon=1e17', { lat: 46, lon: 180, explicit: true }],
  ['', '?lat=46', { zoom: 16, lat: 0, lon: 0, explicit: false }],
  ['#menu', '', { zoom: 16, explicit: false }],
  ['#17/1e999/9', '', { explicit: false }],
])('the address %s%s starts the view', (hash, search, view) => {
  expect(initialView({ hash, search }, limits)).toMatchObject(view);
});

test('a view is written in whole degrees', () => {
  const cam = { center: () => ({ lat: 47.141234, lon: 9.5 }), zoom: 16.96, yawDeg: 359.6, pitchDeg: 41.6 };
  expect(viewText(cam)).toBe('17.0/47.14123/9.50000/0/42');
});
