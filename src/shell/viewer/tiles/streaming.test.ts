import { PerspectiveCamera } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../../foundation/config/config';
import { lat2ty, lon2tx, Projection } from '../../../map/earth/geo';
import type { DisplayTile } from '../../../map/worker/messages';
import type { Viewer } from '../../../view/live';
import { CoverageFog } from './coverage';
import { Streaming } from './streaming';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const answer = { features: [], meta: {} } as unknown as DisplayTile;

const HEIGHT = 800;

/** Looks from the south at one spot, from as far as the map allows. */
function standing() {
  const proj = new Projection(47, 9);
  const camera = new PerspectiveCamera(55, 0.5, 1, 50_000);
  /** Looks from another side. */
  const turn = (angle: number) => {
    camera.position.set(1860 * Math.sin(angle), 1680, 1860 * Math.cos(angle));
    camera.lookAt(0, 0, 0);
    camera.updateMatrixWorld();
  };
  turn(0);
  const mpp = proj.mpp(15);
  const cam = {
    camera,
    focus: { x: 0, z: 0 },
    zoom: 15,
    mpp,
    dist: 2500,
    pitch: 0.73,
    viewBounds(screens: number) {
      const reach = screens * HEIGHT * mpp;
      return { west: proj.lon(-reach), east: proj.lon(reach), north: proj.lat(-reach), south: proj.lat(reach) };
    },
  };
  const shown = new Set<string>();
  const scene = {
    h: HEIGHT,
    container: { dataset: {} },
    materials: {},
    hasTexture: false,
    addTile: (key: string) => shown.add(key),
    removeTile: (key: string) => shown.delete(key),
  };
  const theme = { varNum: (_: string, value: number) => value };
  return { view: { proj, cam, scene, theme } as unknown as Viewer, shown, turn };
}

function stream(tile: () => Promise<DisplayTile>) {
  const { view, shown, turn } = standing();
  const fog = new CoverageFog({ inMs: 300, outMs: 900 });
  const onFault = vi.fn<() => void>();
  const asked = vi.fn<() => Promise<DisplayTile>>(tile);
  const tiles = new Streaming(view, { client: { tile: asked }, fog, onFault });
  let now = 0;
  /** Runs the frames of this many milliseconds. */
  const run = async (ms: number) => {
    for (const end = now + ms; now < end; now += 50) {
      tiles.drainBuilds(now, 'still');
      tiles.update(now);
      await vi.advanceTimersByTimeAsync(50);
    }
  };
  return { tiles, shown, turn, fog, onFault, asked, run };
}

test('the fog recedes for a standing player', async () => {
  const { fog, shown, run } = stream(() => Promise.resolve(answer));
  await run(50);
  const before = fog.target;
  await run(2000);
  expect(shown.size).toBeGreaterThan(0);
  expect(fog.target).toBeGreaterThan(before);
});

test('the land ahead has its tiles as far as the fog lets one see', async () => {
  const { shown, run } = stream(() => Promise.resolve(answer));
  await run(2000);
  const { proj, cam } = standing().view;
  const north = lat2ty(proj.lat(-1.6 * HEIGHT * cam.mpp), 15);
  expect(shown).toContain(`15/${lon2tx(proj.lon(0), 15)}/${north}`);
});

test('a map that was turned round keeps most tiles for the next turn, and needs no others while it sways', async () => {
  // A worker answers one request after the other.
  let last = Promise.resolve(answer);
  const next = () => new Promise<DisplayTile>((resolve) => setTimeout(resolve, 200, answer));
  const { tiles, shown, turn, asked, run } = stream(() => (last = last.then(next)));
  const lookTo = async (...angles: number[]) => {
    for (const angle of angles) {
      turn(angle);
      tiles.requestUpdate();
      await run(6000);
    }
  };
  const round = Array.from({ length: 25 }, (_, i) => i / 4);
  await lookTo(...round);
  expect(shown.size).toBe(CONFIG.tiles.maxRecords);
  asked.mockClear();
  await lookTo(...round);
  expect(asked.mock.calls.length).toBeLessThan(CONFIG.tiles.maxRecords);
  const sway = [0.5, 1, 0.5, 0, -0.5, -1, -0.5, 0];
  await lookTo(...sway, ...sway, ...sway);
  asked.mockClear();
  await lookTo(...sway);
  expect(asked).not.toHaveBeenCalled();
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
  tiles.requestUpdate();
  await run(1000);
  broken = false;
  await run(2000);
  expect(shown.size).toBeGreaterThan(0);
  expect(onFault).not.toHaveBeenCalled();
});

test('tiles of the old maps aren’t shown after a restart', async () => {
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
