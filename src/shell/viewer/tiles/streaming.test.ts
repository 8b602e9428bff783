import { PerspectiveCamera } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Projection } from '../../../map/earth/geo';
import type { DisplayTile } from '../../../map/worker/messages';
import type { Viewer } from '../../../view/live';
import { CoverageFog } from './coverage';
import { Streaming } from './streaming';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const answer = { features: [], meta: {} } as unknown as DisplayTile;

/** Looks straight down on one spot, at zoom 17 on a screen of 800 pixels. */
function standing() {
  const proj = new Projection(47, 9);
  const camera = new PerspectiveCamera(55, 0.5, 1, 50_000);
  camera.position.set(0, 900, 0.1);
  camera.lookAt(0, 0, 0);
  camera.updateMatrixWorld();
  const edge = { west: proj.lon(-400), east: proj.lon(400), north: proj.lat(-400), south: proj.lat(400) };
  const cam = {
    camera,
    focus: { x: 0, z: 0 },
    zoom: 17,
    mpp: proj.mpp(17),
    dist: 900,
    pitch: 1.5,
    viewBounds: () => edge,
  };
  const shown = new Set<string>();
  const scene = {
    h: 800,
    container: { dataset: {} },
    materials: {},
    hasTexture: false,
    addTile: (key: string) => shown.add(key),
    removeTile: (key: string) => shown.delete(key),
  };
  const theme = { varNum: (_: string, value: number) => value };
  return { view: { proj, cam, scene, theme } as unknown as Viewer, shown };
}

function stream(tile: () => Promise<DisplayTile>) {
  const { view, shown } = standing();
  const fog = new CoverageFog({ inMs: 300, outMs: 900 });
  const onFault = vi.fn<() => void>();
  const asked = vi.fn<() => Promise<DisplayTile>>(tile);
  const tiles = new Streaming(view, { client: { tile: asked }, fog, onFault });
  let now = 0;
  /** Frames over so many milliseconds. */
  const run = async (ms: number) => {
    for (const end = now + ms; now < end; now += 50) {
      tiles.drainBuilds(now, 'still');
      tiles.look(now);
      await vi.advanceTimersByTimeAsync(50);
    }
  };
  return { tiles, shown, fog, onFault, asked, run };
}

test('the fog leaves a player who stands still', async () => {
  const { fog, shown, run } = stream(() => Promise.resolve(answer));
  await run(50);
  const before = fog.target;
  await run(2000);
  expect(shown.size).toBeGreaterThan(0);
  expect(fog.target).toBeGreaterThan(before);
});

test('a tile that fails is asked for again, and its fault is told once', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  let broken = true;
  const { shown, onFault, run } = stream(() =>
    broken ? Promise.reject(new Error('no map')) : Promise.resolve(answer),
  );
  await run(7000);
  expect(onFault).toHaveBeenCalledTimes(1);
  broken = false;
  await run(4000);
  expect(shown.size).toBeGreaterThan(0);
});

test('a fault that has passed after a moment alarms nobody, however the view moves meanwhile', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  let broken = true;
  const { tiles, shown, onFault, run } = stream(() =>
    broken ? Promise.reject(new Error('no map')) : Promise.resolve(answer),
  );
  await run(1000);
  tiles.want();
  await run(1000);
  broken = false;
  await run(2000);
  expect(shown.size).toBeGreaterThan(0);
  expect(onFault).not.toHaveBeenCalled();
});

test('what was read from the old maps never reaches the new ones', async () => {
  const late: ((tile: DisplayTile) => void)[] = [];
  const { tiles, shown, asked, run } = stream(() => new Promise((resolve) => late.push(resolve)));
  await run(200);
  const before = asked.mock.calls.length;
  tiles.restart();
  for (const give of late.splice(0)) give(answer);
  await run(500);
  expect(shown.size).toBe(0);
  expect(asked.mock.calls.length).toBeGreaterThan(before);
  for (const give of late) give(answer);
  await run(500);
  expect(shown.size).toBeGreaterThan(0);
});
