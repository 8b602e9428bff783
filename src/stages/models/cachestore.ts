import { nativ } from '../../platform/platform';
import { cdnUrl, FRESH, modelUrl } from './address';
import { downloadGlb } from './glb';
import { readWhole, type ModelStore } from './store';

/** The offline worker answers from this cache, too. */
const CACHE = 'kestrine-models';

async function keep(file: string, buf: ArrayBuffer): Promise<void> {
  const cache = await caches.open(CACHE);
  await cache.put(modelUrl(file), new Response(buf, { headers: { 'Content-Type': 'model/gltf-binary' } }));
}

/** The models in the browser's cache. The installed app stores none there: it asks only for one that is built in. */
export const cacheStore: ModelStore = {
  read: (file) =>
    readWhole(async () => {
      if (nativ) return undefined;
      const cache = await caches.open(CACHE);
      const kept = await cache.match(modelUrl(file), { ignoreSearch: true });
      return kept?.arrayBuffer();
    }),

  async renew(file) {
    const cache = FRESH ? 'reload' : 'no-cache';
    const cdn = cdnUrl(file);
    const served = cdn && (await downloadGlb(cdn, { cache }));
    const got = served && served.ok ? served : await downloadGlb(modelUrl(file), { cache });
    // The caller doesn't wait until the model is stored.
    if (got.ok && !nativ) void keep(file, got.buf).catch(() => undefined);
    return got;
  },
};
