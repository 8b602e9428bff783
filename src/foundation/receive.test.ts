import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { receive } from './receive';

const SECOND = 1000;

/** The answer's body, to which the tests add data. Aborting the request breaks it off, as in a browser. */
let body: ReadableStreamDefaultController<Uint8Array>;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', (url: string, { signal }: RequestInit) => {
    const cut = (end: (reason: unknown) => void) => signal?.addEventListener('abort', () => end(signal.reason));
    if (url === 'silent') return new Promise((_, reject) => cut(reject));
    const stream = new ReadableStream<Uint8Array>({
      start(controller) {
        body = controller;
        cut((reason) => controller.error(reason));
      },
    });
    return Promise.resolve(new Response(stream, { status: 206 }));
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a download may take hours, but fails after a minute without data', async () => {
  const answer = await receive('map');
  expect(answer.status).toBe(206);
  const reader = answer.body?.getReader();
  for (let i = 0; i < 100; i++) {
    const next = reader?.read();
    await vi.advanceTimersByTimeAsync(40 * SECOND);
    body.enqueue(new Uint8Array([i]));
    expect((await next)?.value).toEqual(new Uint8Array([i]));
  }
  const last = expect(reader?.read()).rejects.toThrow('silent');
  await vi.advanceTimersByTimeAsync(60 * SECOND);
  await last;
});

test('an answer without a status, as an iPhone’s app has for its own sounds, is a good one', async () => {
  vi.stubGlobal('fetch', () => Promise.resolve({ status: 0, body: new Response('music').body }));
  const answer = await receive('sound');
  expect([answer.ok, await answer.text()]).toEqual([true, 'music']);
});

test('a server that never answers fails after a minute', async () => {
  const answer = expect(receive('silent')).rejects.toThrow('silent');
  await vi.advanceTimersByTimeAsync(60 * SECOND);
  await answer;
});
