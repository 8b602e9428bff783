import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the pauses between version checks grow even if the network often returns', async () => {
  vi.useFakeTimers();
  const register = vi.fn(async () => ({ update: async () => undefined }));
  vi.stubGlobal('navigator', {
    serviceWorker: Object.assign(new EventTarget(), { register, ready: new Promise(() => {}) }),
  });
  vi.stubGlobal('window', new EventTarget());
  const { registerServiceWorker } = await import('./register');
  void registerServiceWorker();
  for (let tunnels = 0; tunnels < 30; tunnels++) {
    await vi.advanceTimersByTimeAsync(10);
    window.dispatchEvent(new Event('online'));
  }
  await vi.advanceTimersByTimeAsync(10);
  const asked = register.mock.calls.length;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([asked, register.mock.calls.length]).toEqual([31, 31]);
});
