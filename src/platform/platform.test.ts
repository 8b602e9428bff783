import { afterEach, beforeEach, expect, test, vi } from 'vitest';

/** The module as it loads on a device with this bridge. */
async function on(bridge?: object) {
  vi.stubGlobal('Capacitor', bridge);
  return import('./platform');
}

const app = (platform: string | undefined, Plugins: object, lacks: string[] = []) => ({
  isNativePlatform: () => true,
  ...(platform && { getPlatform: () => platform }),
  isPluginAvailable: (name: string) => !lacks.includes(name),
  Plugins,
});

class Page extends EventTarget {
  visibilityState = 'visible';
  turn(state: 'visible' | 'hidden') {
    this.visibilityState = state;
    this.dispatchEvent(new Event('visibilitychange'));
  }
}

beforeEach(() => void vi.resetModules());
afterEach(() => void vi.unstubAllGlobals());

test('a browser is the web, without plug-ins', async () => {
  const platform = await on({ isNativePlatform: () => false, getPlatform: () => 'android', Plugins: { Iranytu: {} } });
  expect([platform.nativ, platform.nev, platform.serviceWorker]).toEqual([false, 'web', true]);
  expect(platform.iranytu()).toBeNull();
  expect(await platform.appVersion()).toBeNull();
});

test.each([
  ['android', [], [true, true, false]],
  ['ios', [], [false, false, true]],
  ['android', ['Iranytu'], [false, true, false]],
  [undefined, [], [false, false, false]],
])('on %s, lacking %j, the own plug-ins there are %j', async (name, lacks, there) => {
  const platform = await on(app(name, { Iranytu: {}, GoogleBelepes: {}, AppleBelepes: {} }, lacks));
  const { iranytu, googleBelepes, appleBelepes } = platform;
  expect([iranytu(), googleBelepes(), appleBelepes()].map((plugin) => plugin !== null)).toEqual(there);
  expect(platform.nev).toBe(name ?? 'web');
});

test.each([
  [{ version: '1.2.0', build: '34' }, '1.2.0 (34)'],
  [{ version: '1.2.0' }, '1.2.0'],
  [{}, null],
])('the package %j is version %s', async (info, version) => {
  const { appVersion } = await on(app('ios', { App: { getInfo: async () => info } }));
  expect(await appVersion()).toBe(version);
});

test('the screen lock is asked for anew only after its release', async () => {
  const lock = { released: false };
  const request = vi.fn(async () => lock);
  vi.stubGlobal('document', new Page());
  vi.stubGlobal('navigator', { maxTouchPoints: 1, wakeLock: { request } });
  const { ebrenTart } = await on();
  expect([await ebrenTart(), await ebrenTart()]).toEqual([true, true]);
  expect(request).toHaveBeenCalledOnce();
  lock.released = true;
  request.mockRejectedValueOnce(new Error('battery low'));
  expect(await ebrenTart()).toBe(false);
});

test('each return to the game is reported once', async () => {
  const page = new Page();
  const heard: Record<string, () => void> = {};
  const addListener = async (event: string, listener: () => void) => void (heard[event] = listener);
  vi.stubGlobal('document', page);
  const { onForeground } = await on(app('android', { App: { addListener } }));
  const back = vi.fn<() => void>();
  const leaving = new AbortController();
  onForeground(back, leaving.signal);

  const steps = {
    pause: () => heard.pause?.(),
    resume: () => heard.resume?.(),
    hide: () => page.turn('hidden'),
    show: () => page.turn('visible'),
  };
  const returnsOf = (...walk: (keyof typeof steps)[]) => {
    back.mockClear();
    for (const step of walk) steps[step]();
    return back.mock.calls.length;
  };
  expect(returnsOf('hide', 'show', 'hide', 'show')).toBe(2);
  expect(returnsOf('pause', 'resume')).toBe(1);
  expect(returnsOf('pause', 'hide', 'resume', 'show')).toBe(1);
  expect(returnsOf('hide', 'pause', 'show', 'resume')).toBe(1);
  leaving.abort();
  expect(returnsOf('hide', 'show')).toBe(0);
});
