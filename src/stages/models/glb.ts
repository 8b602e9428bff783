import { receive } from '../../foundation/receive';

const MIN_GLB = 20;
/** "glTF", read as a number. */
const MAGIC = 0x46546c67;

/** Whether these bytes are a whole model, not a network's login page or a download that broke off. */
export function isGlb(bytes: ArrayBuffer): boolean {
  if (bytes.byteLength < MIN_GLB) return false;
  const header = new DataView(bytes);
  return header.getUint32(0, true) === MAGIC && header.getUint32(8, true) === bytes.byteLength;
}

export interface Refusal {
  ok: false;
  /** The HTTP status of a server that refused; 0 if no whole model came. */
  status: number;
  error?: string;
}

export type Download = { ok: true; buf: ArrayBuffer } | Refusal;

export async function downloadGlb(address: string, init: RequestInit): Promise<Download> {
  try {
    const answer = await receive(address, init);
    if (!answer.ok) {
      void answer.body?.cancel();
      return { ok: false, status: answer.status };
    }
    const buf = await answer.arrayBuffer();
    return isGlb(buf) ? { ok: true, buf } : { ok: false, status: 0, error: 'no whole model' };
  } catch (error) {
    return { ok: false, status: 0, error: String(error) };
  }
}
