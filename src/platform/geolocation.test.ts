import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { GeolocationPlugin, GeoPosition, PhonePosition } from './bridge';
import { natGeolocation } from './geolocation';

const HERE: GeoPosition = {
  coords: { longitude: 19, latitude: 47, accuracy: 5, heading: null, speed: null },
  timestamp: 0,
};
const LATE = { code: 3, message: 'Timeout expired' };
/** The plug-in's timeout is so long that the game always gives up first. */
const WISH = { enableHighAccuracy: true, timeout: 3_600_000 };

function fakePlugin(ask: GeolocationPlugin['getCurrentPosition'] = async () => HERE) {
  const plugin = {
    getCurrentPosition: vi.fn<GeolocationPlugin['getCurrentPosition']>(ask),
    watchPosition: vi.fn<GeolocationPlugin['watchPosition']>(async () => 'w7'),
    clearWatch: vi.fn<GeolocationPlugin['clearWatch']>(() => Promise.reject(new Error('gone'))),
  };
  const tell: Parameters<GeolocationPlugin['watchPosition']>[1] = (...heard) =>
    plugin.watchPosition.mock.lastCall?.[1](...heard);
  return { plugin, tell, service: natGeolocation(plugin) };
}

const ok = vi.fn<(position: GeoPosition) => void>();
const err = vi.fn<(error: unknown) => void>();

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

test.each([
  [{ code: 'OS-PLUG-GLOC-0007', message: '' }, 1],
  [{ message: 'Location permission was DENIED' }, 1],
  [{ message: 'Denied after a timeout' }, 1],
  [{ code: 'OS-PLUG-GLOC-0010' }, 3],
  ['Could not obtain location in time', 3],
  [new Error('no satellites'), 2],
  [undefined, 2],
])('the failure %j has the code %i', async (failure, code) => {
  const { service } = fakePlugin(() => Promise.reject(failure));
  service.getCurrentPosition(ok, err);
  await vi.runAllTimersAsync();
  expect(err).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ code }));
});

test('a position in time ends the waiting', async () => {
  fakePlugin().service.getCurrentPosition(ok, err, { timeout: 1000 });
  await vi.runAllTimersAsync();
  expect(ok).toHaveBeenCalledExactlyOnceWith(HERE);
  expect(err).not.toHaveBeenCalled();
});

test('of a position and its time-out only the first counts', async () => {
  const { plugin, service } = fakePlugin(() => new Promise((answer) => setTimeout(answer, 1001, HERE)));
  service.getCurrentPosition(ok, err, { enableHighAccuracy: true, timeout: 1000 });
  expect(plugin.getCurrentPosition).toHaveBeenCalledWith(WISH);
  await vi.runAllTimersAsync();
  expect(err).toHaveBeenCalledExactlyOnceWith(LATE);
  expect(ok).not.toHaveBeenCalled();
});

test.each([undefined, 0, -5, Number.NaN, Infinity])('time-out %s: no timer', (timeout) => {
  fakePlugin().service.watchPosition(ok, err, { timeout });
  expect(vi.getTimerCount()).toBe(0);
});

test('a silent watch reports once and lives on; a refused one waits for nothing', () => {
  const { plugin, service, tell } = fakePlugin();
  expect(service.watchPosition(ok, err, { enableHighAccuracy: true, timeout: 1000 })).toBe(1);
  const often = { interval: 1000, minimumUpdateInterval: 1000 };
  expect(plugin.watchPosition).toHaveBeenCalledExactlyOnceWith({ ...WISH, ...often }, expect.any(Function));
  vi.advanceTimersByTime(5000);
  expect(err).toHaveBeenCalledExactlyOnceWith(LATE);

  tell(HERE);
  expect(ok).toHaveBeenCalledExactlyOnceWith(HERE);
  vi.advanceTimersByTime(1000);
  expect(err).toHaveBeenCalledTimes(2);

  tell(HERE);
  tell(null, { message: 'denied' });
  expect(err).toHaveBeenLastCalledWith({ code: 1, message: 'denied' });
  expect(vi.getTimerCount()).toBe(0);
});

test('a watch cleared before it has started is stopped as soon as it has', async () => {
  const { plugin, service, tell } = fakePlugin();
  service.clearWatch(service.watchPosition(ok, err, { timeout: 1000 }));
  expect(plugin.clearWatch).not.toHaveBeenCalled();
  tell(HERE);
  tell(null, 'denied');
  await vi.runAllTimersAsync();
  expect(plugin.clearWatch).toHaveBeenCalledExactlyOnceWith({ id: 'w7' });
  expect(ok).not.toHaveBeenCalled();
  expect(err).not.toHaveBeenCalled();
});

test('a failing watch reports one error, and restarts until a position comes', async () => {
  const { plugin, service, tell } = fakePlugin();
  plugin.watchPosition.mockRejectedValueOnce('no provider');
  const id = service.watchPosition(ok, err, { timeout: 30_000 });
  await vi.advanceTimersByTimeAsync(10_000);
  tell(null, 'no satellites');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(plugin.watchPosition).toHaveBeenCalledTimes(3);
  expect(plugin.clearWatch).toHaveBeenCalledExactlyOnceWith({ id: 'w7' });
  const [cleared, started] = [plugin.clearWatch, plugin.watchPosition].map(({ mock }) =>
    mock.invocationCallOrder.at(-1),
  );
  expect(cleared).toBeLessThan(Number(started));
  expect(err).toHaveBeenCalledExactlyOnceWith({ code: 2, message: 'no provider' });

  tell(HERE);
  tell(null, 'no satellites');
  tell(HERE);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(err).toHaveBeenCalledTimes(2);
  tell(null, 'no satellites');
  service.clearWatch(id);
  await vi.runAllTimersAsync();
  expect(plugin.watchPosition).toHaveBeenCalledTimes(3);
});

test.each([
  [{ heading: 10, trueHeading: 10, magneticHeading: 5, course: 90 }, 90],
  [{ heading: 10, trueHeading: 10, magneticHeading: null, course: null }, null],
  [{ heading: 5, magneticHeading: 5 }, null],
  [{ heading: 270, trueHeading: null, course: null }, 270],
  [{ heading: 270 }, 270],
])('heading from %j: %s', async (directions, heading) => {
  const position: PhonePosition = { ...HERE, coords: { ...HERE.coords, ...directions } };
  const { service, tell } = fakePlugin(async () => position);
  service.watchPosition(ok);
  tell(position);
  service.getCurrentPosition(ok);
  await vi.runAllTimersAsync();
  expect(ok.mock.calls.map(([{ coords }]) => coords.heading)).toEqual([heading, heading]);
});
