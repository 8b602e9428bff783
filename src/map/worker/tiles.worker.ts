import { handleTile } from './displaytile';
import { namesIn, storeRoot } from './filestore';
import { MapStore } from './mapstore';
import type { RequestOf, ResultOf, TileWorkerReply, TileWorkerRequest, TileWorkerType } from './messages';
import { handlePlace } from './settlement';
import { handleCheck, messageOf } from './storagecheck';
import { WalkTours } from './walktours';

type Handlers = { [K in TileWorkerType]: (msg: RequestOf<K>) => ResultOf<K> | Promise<ResultOf<K>> };

const store = new MapStore((progress) => postMessage(progress));
const tours = new WalkTours(store.openMaps);

const handlers: Handlers = {
  check: handleCheck,
  status: () => store.handleStatus(),
  open: () => store.handleOpen(),
  download: ({ id, url, code, signer }) => store.handleDownload(id, url, () => signedAddress(signer), code),
  close: ({ code }) => store.closeMap(code),
  remove: ({ code }) => store.handleRemove(code),
  tile: (msg) => store.read((maps) => handleTile(maps, msg)),
  place: (msg) => store.read((maps) => handlePlace(maps, msg)),
  walk: (msg) => store.read(() => tours.handleWalk(msg)),
};

function signedAddress(signer: MessagePort): Promise<string> {
  return new Promise((resolve) => {
    signer.addEventListener('message', ({ data }: MessageEvent<string>) => resolve(data), { once: true });
    signer.start();
    signer.postMessage(null, []);
  });
}

async function answer(request: TileWorkerRequest): Promise<TileWorkerReply> {
  const { id, type } = request;
  try {
    if (!Object.hasOwn(handlers, type)) throw new Error(`ismeretlen üzenet: ${type}`);
    const handle = handlers[type] as (msg: TileWorkerRequest) => unknown;
    return { id, ok: true, result: await handle(request) };
  } catch (error) {
    return { id, ok: false, error: messageOf(error), name: error instanceof Error ? error.name : 'Error' };
  }
}

addEventListener('message', ({ data }: MessageEvent<TileWorkerRequest>) => {
  void answer(data).then((reply) => postMessage(reply));
});

const CHECK_MS = 4 * 60_000;

/** Chromium's private windows delete all files, even open ones, if none was listed or read for ten minutes. */
async function listFiles(): Promise<void> {
  try {
    await namesIn(await storeRoot());
  } catch {
    // Where there is no store there are no files.
  }
}
setInterval(() => void listFiles(), CHECK_MS);
