import { afterEach, expect, test, vi } from 'vitest';
import { MapClient } from './mapclient';

afterEach(() => void vi.unstubAllGlobals());

test('after an error, a worker that has answered before stays in use; late replies are dropped', async () => {
  const posted: { id: number }[] = [];
  const worker = Object.assign(new EventTarget(), { postMessage: (message: { id: number }) => posted.push(message) });
  vi.stubGlobal('Worker', function Worker() {
    return worker;
  });
  const reply = (data: object) => worker.dispatchEvent(new MessageEvent('message', { data }));
  const client = new MapClient();

  const removed = client.remove('hu');
  reply({ id: 1, ok: true, result: true });
  expect(await removed).toBe(true);
  const lost = [client.status(), client.open()];
  worker.dispatchEvent(Object.assign(new Event('error'), { message: 'broken' }));
  for (const request of lost) await expect(request).rejects.toThrow('broken');

  const next = client.place(1, 2);
  reply({ id: 3, ok: false, error: 'late' });
  reply({ id: 4, ok: true, result: null });
  expect(await next).toBeNull();
  expect(posted.map(({ id }) => id)).toEqual([1, 2, 3, 4]);
});

test.each([
  ['whose code got lost on the way is started again', '', 5, 'worker hiba'],
  ['with a syntax error is given up', 'SyntaxError', 1, 'SyntaxError'],
])('a worker %s', async (_, message, starts, reason) => {
  vi.useFakeTimers();
  let started = 0;
  vi.stubGlobal('Worker', function Worker() {
    started += 1;
    const worker = new EventTarget();
    const fail = () => worker.dispatchEvent(Object.assign(new Event('error'), { message }));
    return Object.assign(worker, { postMessage: () => setTimeout(fail) });
  });
  const told = expect(new MapClient().check()).rejects.toThrow(reason);
  await vi.runAllTimersAsync();
  await told;
  expect(started).toBe(starts);
  vi.useRealTimers();
});
