import { CONFIG } from '../../foundation/config/config';
import { isLocalHost, QS } from '../../foundation/config/switches';
import { nativ } from '../../platform/platform';

/** `fresh` passes over what is stored; `local` and `cdn` choose the host. */
const SWITCH = QS.get('models');

export const FRESH = SWITCH === 'fresh';
const HELYI = SWITCH !== 'cdn' && !nativ && (SWITCH === 'local' || isLocalHost(location.hostname));

export const fileOf = (id: string): string => `${id}.glb`;

/** Relative to the page. Also the model's key in the browser's cache, whatever host it was downloaded from. */
export const modelUrl = (file: string): string => CONFIG.enemies.pool.modelDir + file;

/** Where the model service has the file; nothing when there is none to ask. */
export function cdnUrl(file: string): string | undefined {
  const { cdn } = CONFIG.models;
  return cdn && !HELYI ? `${cdn.replace(/\/+$/, '')}/${file}` : undefined;
}
