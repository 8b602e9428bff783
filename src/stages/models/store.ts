import { legfeljebb } from '../../foundation/wait';
import { isGlb, type Download } from './glb';

/** Where a device keeps its models, by file name. Never rejects. */
export interface ModelStore {
  read(file: string): Promise<ArrayBuffer | undefined>;
  /** Downloads the model. Only a whole one replaces what is kept. */
  renew(file: string): Promise<Download>;
}

const STORE_MS = 6000;

/**
 * Returns the model that `look` finds, if it is whole. Doesn't wait for long: a full or forbidden store may never
 * answer, and a battle waits for the model.
 */
export async function readWhole(look: () => Promise<ArrayBuffer | undefined>): Promise<ArrayBuffer | undefined> {
  const buf = await legfeljebb(look(), STORE_MS);
  return buf && isGlb(buf) ? buf : undefined;
}
