import { CONFIG } from '../../foundation/config/config';
import { nativ } from '../../platform/platform';
import { FRESH, fileOf } from './address';
import { appStore } from './appstore';
import { cacheStore } from './cachestore';
import { sharedRequests } from './sharedrequests';
import { modelList } from './list';

export interface ModelBytes {
  buf?: ArrayBuffer;
  /** The server says that there is no such model. */
  gone: boolean;
}

const NOT_THERE = [404, 410];

const broken = new Set<string>();
const once = sharedRequests<ModelBytes>();

/** Marks the stored copy of a model as broken, so that the next try downloads a new one. */
export const markBroken = (id: string): void => void broken.add(id);

/** The newest copy of a model that is available: an outdated one is better than none. */
export const modelBytes = (id: string): Promise<ModelBytes> => once(id, () => find(id));

async function find(id: string): Promise<ModelBytes> {
  const file = fileOf(id);
  const store = nativ && id !== CONFIG.models.fallback ? appStore : cacheStore;
  const isTrusted = !broken.delete(id);
  const kept = FRESH ? undefined : await store.read(file);
  if (kept && isTrusted) {
    const { [file]: size = kept.byteLength } = await modelList();
    if (size === kept.byteLength) return { buf: kept, gone: false };
  }
  const got = await store.renew(file);
  if (got.ok) return { buf: got.buf, gone: false };
  return { buf: kept, gone: !kept && NOT_THERE.includes(got.status) };
}
