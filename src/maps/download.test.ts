import { afterEach, expect, test, vi } from 'vitest';
import { downloadMap } from './download';

const network = vi.hoisted(() => ({ fail: () => {} }));

vi.mock('./openmaps', () => ({
  mapClient: { download: () => new Promise((_, reject) => (network.fail = reject)) },
}));
vi.mock('../map/download/mapauth', () => ({ signedMapUrl: (code: string) => Promise.resolve(code) }));

class Page extends EventTarget {
  visibilityState = 'visible';
  turn(state: string) {
    this.visibilityState = state;
    this.dispatchEvent(new Event('visibilitychange'));
  }
}

afterEach(() => void vi.unstubAllGlobals());

test('the screen stays on during the first download, even after the page was hidden', async () => {
  const page = new Page();
  const locks: { released: boolean }[] = [];
  const request = async () => {
    const lock = { released: false, release: async () => void (lock.released = true) };
    locks.push(lock);
    return lock;
  };
  vi.stubGlobal('document', page);
  vi.stubGlobal('navigator', { maxTouchPoints: 1, wakeLock: { request } });
  const isOn = () => locks.map(({ released }) => !released);

  const coming = downloadMap('hu', () => {});
  await expect.poll(isOn).toEqual([true]);
  // The browser releases the lock of a hidden page.
  Object.assign(locks[0] ?? {}, { released: true });
  page.turn('hidden');
  page.turn('visible');
  await expect.poll(isOn).toEqual([false, true]);

  network.fail();
  await expect(coming).rejects.toBeUndefined();
  expect(isOn()).toEqual([false, false]);
  page.turn('hidden');
  page.turn('visible');
  expect(isOn()).toHaveLength(2);
});
