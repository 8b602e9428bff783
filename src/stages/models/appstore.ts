import { storeRoot } from '../../map/worker/filestore';
import { cdnUrl, modelUrl } from './address';
import { MODEL_FOLDER, type Outcome } from './messages';
import { readWhole, type ModelStore } from './store';
import { munkasKer } from './workerclient';

let lista: Promise<Record<string, number>> | undefined;

async function fetchList(): Promise<Record<string, number>> {
  const got = await munkasKer('list', {});
  return got.ok ? got.fajlok : {};
}

/** The models stored in the installed app: the size in bytes by file name. */
export const appLista = (): Promise<Record<string, number>> => (lista ??= fetchList());

/** Downloads a model into the installed app. */
export async function appLetolt(file: string): Promise<Outcome<'put'>> {
  const got = await munkasKer('put', {
    nev: file,
    url: cdnUrl(file) ?? new URL(modelUrl(file), document.baseURI).href,
  });
  if (got.ok) (await appLista())[file] = got.bytes;
  return got;
}

const read = (file: string) =>
  readWhole(async () => {
    const folder = await (await storeRoot()).getDirectoryHandle(MODEL_FOLDER);
    const handle = await folder.getFileHandle(file);
    return (await handle.getFile()).arrayBuffer();
  });

/** The models in the installed app's private folder. */
export const appStore: ModelStore = {
  read,
  async renew(file) {
    const got = await appLetolt(file);
    if (!got.ok) return got;
    const buf = await read(file);
    return buf ? { ok: true, buf } : { ok: false, status: 0 };
  },
};
