import { expect, test } from 'vitest';
import { viewOf } from './testing/views';
import { distForZoom, glide, slide, zoomForDist, zoomIn, zoomTo, type View } from './view';

test.each([
  [19, 286.79],
  [18, 573.57],
])('zoom %d is %d metres away, and back', (zoom, dist) => {
  const view = viewOf();
  expect(distForZoom(view, zoom)).toBeCloseTo(dist, 1);
  expect(zoomForDist(view, distForZoom(view, zoom))).toBe(zoom);
});

test.each([
  ['a zoom above the limit', (view: View) => zoomTo(view, 25), 19],
  ['a zoom below it', (view: View) => zoomTo(view, 3), 15],
  ['steps past the limit', (view: View) => zoomIn(view, 30), 19],
  ['steps out past it', (view: View) => zoomIn(view, -30), 15],
])('%s ends at the limit', (_, change, zoom) => {
  const view = viewOf();
  change(view);
  expect(zoomForDist(view, view.distT)).toBe(zoom);
});

test.each([
  ['a phone', 15, [412, 800], 15],
  ['a desktop, which has no tiles for more land', 15, [1920, 940], 15.59],
  ['a desktop on a walking tour', 16, [3840, 1900], 16],
])('%s zooms out as far as it may', (_, minZoom, [w, h], zoom) => {
  const view = viewOf({ minZoom, w, h });
  zoomTo(view, 3);
  expect(zoomForDist(view, view.distT)).toBeCloseTo(zoom, 2);
});

test('the view glides to its target and arrives exactly', () => {
  const view = viewOf({ focusT: { x: 300, z: -40 }, yawT: -2, pitchT: 0.4 });
  zoomTo(view, 17);
  const rest = view.distT - view.dist;
  glide(view, 1 / 60);
  expect((view.distT - view.dist) / rest).toBeCloseTo(0.8325, 4);
  let frames = 1;
  while (glide(view, 1 / 60)) frames += 1;
  expect(frames).toBeLessThan(90);
  expect(view).toMatchObject({ focus: view.focusT, yaw: -2, pitch: 0.4, dist: view.distT });
  expect(zoomForDist(view, view.dist)).toBe(17);
});

test('a free focus leaves the bounds by a twentieth of their span', () => {
  const view = viewOf({ bounds: { minLat: 46, maxLat: 48, minLon: 16, maxLon: 20 } });
  const reached = () => [view.proj.lon(view.focusT.x), view.proj.lat(view.focusT.z)];
  slide(view, 1e8, -1e8);
  expect(reached()).toEqual([expect.closeTo(20.2, 9), expect.closeTo(48.1, 9)]);
  slide(view, -1e8, 1e8);
  expect(reached()).toEqual([expect.closeTo(15.8, 9), expect.closeTo(45.9, 9)]);
});
