import { expect, test, vi } from 'vitest';
import { encodeCountry } from '../../../tools/maps/file/writer';
import { transfer } from './transfer';

const ONE_PIECE = 20_000;

const edition = (size: number): Uint8Array => {
  const bounds = { minLon: 17.6, maxLon: 17.64, minLat: 47.03, maxLat: 47.07 };
  const country = { code: 'hu', language: 'hu', bounds, points: [], ways: [], isSea: () => false };
  const map = new Uint8Array(size);
  map.set(encodeCountry({ ...country, start: [17.62, 47.05] }, { comment: '', createdBy: 'test', created: 0 }));
  return map;
};

/** Imitates an open file of the private store. */
function memory() {
  let bytes = new Uint8Array();
  return {
    read: (buffer: Uint8Array, { at }: { at: number }) => {
      buffer.set(bytes.subarray(at, at + buffer.length));
      return buffer.length;
    },
    write: (chunk: Uint8Array, { at }: { at: number }) => {
      const longer = new Uint8Array(Math.max(bytes.length, at + chunk.length));
      longer.set(bytes);
      longer.set(chunk, at);
      bytes = longer;
      return chunk.length;
    },
    getSize: () => bytes.length,
    truncate: (size: number) => void (bytes = bytes.slice(0, size)),
    flush: () => {},
    close: () => {},
  };
}

test('a download that breaks every 25 s completes, though a smaller edition replaces it midway', async () => {
  vi.useFakeTimers();
  let map = edition(100_000);
  vi.stubGlobal('fetch', async (_: string, { headers }: RequestInit) => {
    const from = Number(/\d+/.exec(new Headers(headers).get('Range') ?? '')?.[0] ?? 0);
    if (from === 4 * ONE_PIECE) map = edition(70_000);
    const rest = map.slice(from);
    const body = new ReadableStream<Uint8Array>({
      start(line) {
        line.enqueue(rest.slice(0, ONE_PIECE));
        setTimeout(() => (rest.length > ONE_PIECE ? line.error(new Error('cut')) : line.close()), 25_000);
      },
    });
    if (from >= map.length) return new Response(null, { status: 416 });
    return new Response(body, { status: from ? 206 : 200, headers: { 'Content-Length': String(rest.length) } });
  });
  const file = memory();
  const told: string[] = [];
  const report = (loaded: number, total: number) => void told.push(`${loaded / 1000}/${total / 1000}`);
  const done = transfer('/hu.map', file, report, async () => '/hu.map');
  await Promise.all([done, vi.runAllTimersAsync()]);
  expect(file.getSize()).toBe(70_000);
  expect(told.join(' ')).toBe('20/100 40/100 60/100 80/100 20/70 40/70 60/70 70/70 70/70');
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
