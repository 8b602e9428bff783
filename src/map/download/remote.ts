import { receive } from '../../foundation/receive';

/** The text with which every map file begins. */
export const MAGIC = 'mapsforge binary OSM';

export const isMap = (bytes: Uint8Array): boolean =>
  new TextDecoder().decode(bytes.subarray(0, MAGIC.length)) === MAGIC;

/** The chunks of a response's body as they arrive. Leaving the loop early ends the transfer. */
export async function* chunksOf(answer: Response): AsyncGenerator<Uint8Array, void, undefined> {
  if (!answer.body) {
    yield new Uint8Array(await answer.arrayBuffer());
    return;
  }
  const reader = answer.body.getReader();
  try {
    for (let next = await reader.read(); !next.done; next = await reader.read()) yield next.value;
  } finally {
    void reader.cancel().catch(() => undefined);
  }
}

/** Reads only the first bytes of a body, since a server that ignores the Range header sends the whole file. */
export async function firstBytes(answer: Response, count: number): Promise<Uint8Array> {
  const bytes = new Uint8Array(count);
  let length = 0;
  for await (const chunk of chunksOf(answer)) {
    const wanted = chunk.subarray(0, count - length);
    bytes.set(wanted, length);
    length += wanted.length;
    if (length === count) break;
  }
  return bytes.subarray(0, length);
}

/** Requests a range of a file, both ends included, and bypasses all caches. Rejects when no answer comes. */
export function fetchRange(url: string, from: number, to: number): Promise<Response> {
  return receive(url, { headers: { Range: `bytes=${from}-${to}` }, cache: 'no-store' });
}

/** The whole file's size, as stated in the answer to a request for a range; 0 when unknown. */
export function totalSize({ headers }: Response): number {
  return Number(/\/(\d+)\s*$/.exec(headers.get('Content-Range') ?? '')?.[1] ?? 0);
}

export function contentLength({ headers }: Response): number {
  const length = Number(headers.get('Content-Length'));
  return Number.isFinite(length) && length > 0 ? length : 0;
}
