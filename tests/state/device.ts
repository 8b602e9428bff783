import { AsyncLocalStorage } from 'node:async_hooks';
import { vi } from 'vitest';
import type { CONFIG } from '../../src/foundation/config/config';
import { loadChronicle } from '../../src/game/chronicle/testing';
import { loadMissions } from '../../src/game/missions/testing';

/** What a test gives the code of one device in place of the browser. */
export interface Surroundings {
  localStorage: Storage;
  fetch: (url: string, init: RequestInit) => Promise<Response>;
  /** Milliseconds by which the device's clock runs ahead. */
  aheadMs: number;
  configure?: (config: typeof CONFIG) => void;
}

/** The game's page on a device, until it is closed or loaded anew. */
interface GamePage extends Surroundings {
  window: EventTarget;
  isOpen: boolean;
}

/** Tells which device's code is running, also after an `await`. */
const running = new AsyncLocalStorage<GamePage>();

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

const never = <T>() => new Promise<T>(() => {});

/** Gives every device a store, a page, a network and a clock of its own. `now` is the true time. */
export function separateDevices(now: () => number): void {
  vi.stubGlobal('localStorage', ofDevice('localStorage'));
  vi.stubGlobal('window', ofDevice('window'));
  vi.stubGlobal('document', { visibilityState: 'visible', addEventListener: () => undefined });
  vi.stubGlobal('navigator', { onLine: true });
  // No timer repeats anything: the tests decide what happens when.
  vi.stubGlobal('setInterval', () => ({ unref: () => undefined }));
  const network = fetch;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const page = running.getStore();
    if (!page) return network(url, init);
    if (!page.isOpen) return never();
    const [answer] = await Promise.allSettled([page.fetch(url, init)]);
    if (!page.isOpen) return never();
    if (answer.status === 'rejected') throw answer.reason;
    return answer.value;
  });
  vi.spyOn(Date, 'now').mockImplementation(() => now() + (running.getStore()?.aheadMs ?? 0));
}

async function loadGame(server: string, { configure }: Surroundings) {
  vi.resetModules();
  const { CONFIG } = await import('../../src/foundation/config/config');
  CONFIG.api.baseUrl = server;
  configure?.(CONFIG);
  const { player, setOwnedPlaces } = await import('../../src/game/player/player');
  const chronicle = await loadChronicle();
  const auth = await import('../../src/foundation/client/auth');
  const events = await import('../../src/foundation/events');
  const game = {
    player,
    chronicle,
    auth,
    events,
    api: await import('../../src/foundation/client/api'),
    placeops: await import('../../src/game/chronicle/placeops'),
    guards: await import('../../src/game/guards/guards'),
    missions: await loadMissions(),
    messages: await import('../../src/game/inbox/messages'),
    bag: await import('../../src/game/bag/inventory'),
    eagle: await import('../../src/game/eagle/eagle'),
    avatar: await import('../../src/game/avatar/avatar'),
    engine: await import('../../src/sync/engine'),
    garrisons: await import('../../src/game/holdings/garrisons'),
    ...(await import('../../src/game/holdings/move')),
    ...(await import('../../src/sync/memory')),
    ...(await import('../../src/sync/wipe')),
    /** Counts the level again after places may have changed. */
    recount: () => {
      setOwnedPlaces(chronicle.summary().owned, game.syncState().missing);
      player.refreshLevel();
    },
  };
  const { setNetQuiet } = await import('../../src/foundation/page/loading');
  setNetQuiet(() => true);
  const { followPlaces } = await import('../../src/game/holdings/holdings');
  void auth.restore();
  game.engine.begin();
  followPlaces();
  events.listen('kestrine:auth', () => player.setName(auth.currentUser()?.name ?? ''));
  for (const news of ['kestrine:claim', 'kestrine:lost', 'kestrine:sync', 'kestrine:reconciled'] as const) {
    events.listen(news, game.recount);
  }
  game.recount();
  return game;
}

export type Game = Awaited<ReturnType<typeof loadGame>>;

export interface Device {
  /** Runs code as this device does. */
  run<T>(work: (game: Game) => T): T;
  /** Closes the game's page, even in the middle of something, and loads it again with what the device has stored. */
  restart(): Promise<void>;
}

export async function startDevice(server: string, around: Surroundings): Promise<Device> {
  async function open() {
    const page: GamePage = { ...around, window: new EventTarget(), isOpen: true };
    return { page, game: await running.run(page, () => loadGame(server, around)) };
  }
  let now = await open();
  return {
    run: (work) => running.run(now.page, () => work(now.game)),
    async restart() {
      now.page.isOpen = false;
      now = await open();
    },
  };
}
