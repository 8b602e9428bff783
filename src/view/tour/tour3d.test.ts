import { Group, type Mesh, type MeshBasicMaterial } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { Projection, R_LON } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import { TriBuf } from '../tiles/tribuf';
import { bandWidths, szalag, vag } from './band';
import { TourRoute, type TourLook } from './tour3d';

const proj = new Projection(47.5, 19);
const at = (x: number, z: number): LonLat => [proj.lon(x), proj.lat(z)];
const ROUTE = [at(0, 0), at(100, 0)];
const page = { dataset: { daytime: 'day' } };

beforeEach(() => {
  page.dataset.daytime = 'day';
  vi.stubGlobal('document', { documentElement: page });
});

function tour(path: LonLat[], look: TourLook = {}) {
  const scene = new Group();
  const container = { dataset: {} as DOMStringMap };
  const route = new TourRoute({ scene, container: container as HTMLElement }, proj);
  route.set(path, look);
  const meshes = () => scene.children[0]?.children as Mesh<never, MeshBasicMaterial>[];
  return { route, meshes, triangles: () => Number(container.dataset.turaSzalag) };
}

test.each<[string, TourLook, number, number[]]>([
  ['a preview', { preview: true }, 12, [0.5, 0.65]],
  ['a route at its start', { walked: 0 }, 12, [0.9, 1]],
  ['half of it walked', { walked: 50 }, 18, [0.9, 0.4, 1]],
  ['walked beyond its end', { walked: 500 }, 12, [0.9, 0.4]],
  ['an unknown distance walked', { walked: NaN }, 12, [0.9, 1]],
])('%s', (_, look, triangles, opacities) => {
  const band = tour(ROUTE, look);
  band.route.update(1);
  expect(band.triangles()).toBe(triangles);
  expect(band.meshes().map(({ material }) => material.opacity)).toEqual(opacities);
});

test('a route far from the middle of the map is walked to its end, too', () => {
  const kilometre: LonLat[] = [
    [19, 60],
    [19, 60 + 1000 / R_LON],
  ];
  const { route, triangles } = tour(kilometre, { walked: 1001 });
  route.update(1);
  expect(triangles()).toBe(12);
});

test('is built anew when the zoom has changed by a fifth', () => {
  const { route, meshes } = tour(ROUTE);
  const rebuilds = (mpp: number) => {
    const [before] = meshes();
    route.update(mpp);
    return meshes()[0] !== before;
  };
  expect([1, 1.15, 1.25, 1.1, 0.9].map(rebuilds)).toEqual([true, false, true, false, true]);
});

test('the border turns light at dusk on refresh', () => {
  const { route, meshes } = tour(ROUTE);
  const border = () => `${meshes()[0]?.material.color.getHexString()} ${meshes()[0]?.material.opacity}`;
  route.update(1);
  expect(border()).toBe('5c0a04 0.9');
  page.dataset.daytime = 'dusk';
  route.frissit();
  route.update(1);
  expect(border()).toBe('fff1e2 0.75');
});

test('a single point is no route', () => {
  const { route, triangles } = tour(ROUTE);
  route.update(1);
  route.set([at(0, 0)]);
  route.update(1);
  expect([route.visible, triangles()]).toEqual([false, 0]);
});

test.each([
  [1, 4, 5.3],
  [0.2, 2.2, 3],
])('band widths at %f m/px', (mpp, core, border) => {
  expect(bandWidths(mpp, 8)).toEqual({ core, border });
});

test.each([
  ['within a segment', 4, [0, 0, 4, 0], [4, 0, 10, 0, 10, 10]],
  ['at a corner, without a second point there', 10, [0, 0, 10, 0], [10, 0, 10, 10]],
  ['a hair after a corner', 10 + 1e-9, [0, 0, 10, 0], [10, 0, 10, 10]],
  ['at the end', 20, [0, 0, 10, 0, 10, 10], []],
])('the route is parted %s', (_, metres, walked, rest) => {
  expect(vag([0, 0, 10, 0, 10, 10], metres)).toEqual([walked, rest]);
});

test('the band reaches beyond its ends by half its width', () => {
  const band = new TriBuf();
  szalag(band, [0, 0, 10, 0], 2, 1);
  const positions = [...band.positions()];
  const along = positions.filter((_, i) => i % 3 === 0);
  const across = positions.filter((_, i) => i % 3 === 2);
  expect([along, across].map((values) => [Math.min(...values), Math.max(...values)])).toEqual([
    [-2, 12],
    [-2, 2],
  ]);
});
