import { CONFIG } from '../../foundation/config/config';
import { isLocalHost, QS } from '../../foundation/config/switches';
import { nativ } from '../../platform/platform';

/** `fresh` ignores the stored models; `local` and `cdn` choose the host. */
const SWITCH = QS.get('models');

export const FRESH = SWITCH === 'fresh';
const HELYI = SWITCH !== 'cdn' && !nativ && (SWITCH === 'local' || isLocalHost(location.hostname));

export const fileOf = (id: string): string => `${id}.glb`;

/**
 * The file's address, relative to the page. Also the model's key in the browser's cache, whatever host it came from.
 */
export const modelUrl = (file: string): string => CONFIG.enemies.pool.modelDir + file;

/** The file's address at the model service; undefined if there is no service to ask. */
export function cdnUrl(file: string): string | undefined {
  const { cdn } = CONFIG.models;
  return cdn && !HELYI ? `${cdn.replace(/\/+$/, '')}/${file}` : undefined;
}
