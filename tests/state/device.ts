import { AsyncLocalStorage } from 'node:async_hooks';
import { vi } from 'vitest';
import { loadChronicle } from '../../src/game/chronicle/testing';
import { loadMissions } from '../../src/game/missions/testing';

/** What a device's code finds around it. */
export interface Surroundings {
  localStorage: Storage;
  window: EventTarget;
  fetch: (url: string, init: RequestInit) => Promise<Response>;
  /** Milliseconds by which its clock runs ahead. */
  fast: number;
}

/** Tells whose code is running, also after it waited. */
const running = new AsyncLocalStorage<Surroundings>();

const ofDevice = (name: 'localStorage' | 'window') =>
  new Proxy(
    {},
    {
      get(_, member) {
        const own = running.getStore()?.[name];
        const value: unknown = own && Reflect.get(own, member);
        return typeof value === 'function' ? value.bind(own) : value;
      },
    },
  );

/** Gives every device a store, a page, a network and a clock of its own. `now` is the true time. */
export function separateDevices(now: () => number): void {
  vi.stubGlobal('localStorage', ofDevice('localStorage'));
  vi.stubGlobal('window', ofDevice('window'));
  const network = fetch;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => (running.getStore()?.fetch ?? network)(url, init));
  vi.spyOn(Date, 'now').mockImplementation(() => now() + (running.getStore()?.fast ?? 0));
}

async function loadGame(server: string) {
  vi.resetModules();
  const { CONFIG } = await import('../../src/foundation/config/config');
  CONFIG.api.baseUrl = server;
  const { player, setOwnedPlaces } = await import('../../src/game/player/player');
  const chronicle = await loadChronicle();
  const game = {
    player,
    chronicle,
    api: await import('../../src/foundation/client/api'),
    auth: await import('../../src/foundation/client/auth'),
    placeops: await import('../../src/game/chronicle/placeops'),
    guards: await import('../../src/game/guards/guards'),
    missions: await loadMissions(),
    messages: await import('../../src/game/inbox/messages'),
    bag: await import('../../src/game/bag/inventory'),
    eagle: await import('../../src/game/eagle/eagle'),
    stored: await import('../../src/foundation/stored'),
    /** Counts the level again after places may have changed. */
    recount: () => {
      setOwnedPlaces(chronicle.summary().owned);
      player.refreshLevel();
    },
  };
  const { listen } = await import('../../src/foundation/events');
  const { followPlaces } = await import('../../src/game/holdings/holdings');
  // The exchange with the server compares the places itself.
  followPlaces(() => {});
  listen('kestrine:claim', game.recount);
  listen('kestrine:lost', game.recount);
  return game;
}

export type Game = Awaited<ReturnType<typeof loadGame>>;

export interface Device {
  /** Runs code as this device does. */
  run<T>(work: (game: Game) => T): T;
  /** Loads the game's page anew over what the device has stored. */
  restart(): Promise<void>;
}

export async function startDevice(server: string, around: Omit<Surroundings, 'window'>): Promise<Device> {
  const surroundings = { ...around, window: new EventTarget() };
  let game: Game;
  const device: Device = {
    run: (work) => running.run(surroundings, () => work(game)),
    async restart() {
      surroundings.window = new EventTarget();
      game = await running.run(surroundings, () => loadGame(server));
      device.run(({ recount }) => recount());
    },
  };
  await device.restart();
  return device;
}
