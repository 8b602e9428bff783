/*
 * Checks the registration of a device, the notification switches and the opening of tapped
 * notifications. A mocked call stands in for the server, and a stubbed Capacitor global for the
 * native app; without that stub the module acts as on a web page. The modules are reset before
 * each test, so none inherits a registered device, and the stubs must be in place before notify is
 * imported.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { MessagingPlugin, ReceiveState } from '../../platform/bridge';
import type { ApiResult, CallOptions } from './api';

const call = vi.fn<(path: string, options?: CallOptions) => Promise<ApiResult | null>>();
// The rest of the api module stays real. The factory reads `call` when a test first imports
// notify, by which time it exists; a static import of notify above would run the factory too
// early.
vi.mock(import('./api'), async (original) => ({ ...(await original()), call, enabled: () => true }));
vi.mock('./auth', () => ({ isLoggedIn: () => true }));

const DEVICE = { device_id: 'x' };

/** Loads the module in an app, with `receive` as the player's answer to the permission question. */
async function inApp(receive: ReceiveState, getToken: MessagingPlugin['getToken'] = async () => ({ token: 'tok' })) {
  // The listeners by event name, so that a test can play a native event by calling one.
  const heard: Record<string, (detail?: unknown) => void> = {};
  // A request always ends in a grant. `receive` is the state found by the check before it, so a
  // denied device that was asked nonetheless would show up here as a call.
  const requestPermissions = vi.fn(async () => ({ receive: 'granted' }));
  const addListener = vi.fn(async (event: string, listener: () => void) => void (heard[event] = listener));
  vi.stubGlobal('Capacitor', {
    isNativePlatform: () => true,
    getPlatform: () => 'android',
    Plugins: {
      FirebaseMessaging: { checkPermissions: async () => ({ receive }), requestPermissions, getToken, addListener },
    },
  });
  return { heard, requestPermissions, addListener, notify: await import('./notify') };
}

/**
 * Object() turns a missing body into an empty object, so the result is undefined instead of an
 * exception.
 */
const sentToken = () => Object(call.mock.lastCall?.[1]?.body).push_token as unknown;

beforeEach(() => {
  vi.resetModules();
  call.mockReset().mockResolvedValue({ status: 200, data: { device: DEVICE } });
});
afterEach(() => void vi.unstubAllGlobals());

test('a device is registered once, until something asks for it anew', async () => {
  const { forget, pushPermission, registerDevice } = await import('./notify');
  // A failed attempt doesn't count as a registration, so the second call asks again. The third
  // finds the device registered and returns null without a request, which leaves two calls.
  call.mockResolvedValueOnce({ status: 500, data: null });
  expect(await registerDevice()).toBeNull();
  expect(await registerDevice()).toEqual(DEVICE);
  expect(await registerDevice()).toBeNull();
  expect(call).toHaveBeenCalledTimes(2);
  expect(call.mock.lastCall?.[1]?.body).toMatchObject({ platform: 'web', app_version: '', push_token: '' });
  expect(await registerDevice({ force: true })).toEqual(DEVICE);
  forget();
  expect(await registerDevice()).toEqual(DEVICE);
  expect(await pushPermission()).toBe('unavailable');
});

test('an answer that comes after the sign-out does not count for the next account', async () => {
  const { forget, registerDevice } = await import('./notify');
  call.mockImplementationOnce(async () => {
    // The sign-out happens while the request is under way, before its answer is returned.
    forget();
    return { status: 200, data: { device: DEVICE } };
  });
  await registerDevice();
  // Had the late answer marked the device as registered, this would be null.
  expect(await registerDevice()).toEqual(DEVICE);
});

// The question is put just when the state is still open and the caller allows it. After a denial
// it isn't repeated even with `ask`, and the device is sent with an empty token.
test.each<[ReceiveState, boolean, number, string]>([
  ['granted', false, 0, 'tok'],
  ['denied', true, 0, ''],
  ['prompt', false, 0, ''],
  ['prompt', true, 1, 'tok'],
])('permission %s, may ask %s: asked %i times, token "%s"', async (receive, ask, times, token) => {
  const { notify, requestPermissions } = await inApp(receive);
  await notify.registerDevice({ ask });
  expect(requestPermissions).toHaveBeenCalledTimes(times);
  expect(sentToken()).toBe(token);
});

test('a device without a token is registered all the same', async () => {
  const { notify } = await inApp('granted', () => Promise.reject(new Error('no service')));
  expect(await notify.registerDevice()).toEqual(DEVICE);
  expect(sentToken()).toBe('');
});

const SWITCHES = { email: true, push: false, push_available: true };
// A 503 means "not ready" when it carries data, and "offline" without. A 200 without data counts
// as offline too.
test.each([
  [{ status: 200, data: SWITCHES }, SWITCHES],
  [{ status: 200, data: null }, { offline: true }],
  [{ status: 500, data: {} }, { offline: true }],
  [{ status: 503, data: {} }, { notReady: true }],
  [{ status: 503, data: null }, { offline: true }],
  [null, { offline: true }],
])('the answer %j gives the switches %j', async (answer, switches) => {
  const { prefs } = await import('./notify');
  call.mockResolvedValue(answer);
  expect(await prefs()).toEqual(switches);
});

test('a tapped notification opens its place, when it has one', async () => {
  const page = new EventTarget();
  const opened: unknown[] = [];
  page.addEventListener('kestrine:push-open', (event) => opened.push((event as CustomEvent).detail));
  vi.stubGlobal('window', page);
  const { notify, heard, addListener } = await inApp('granted');
  notify.watchPush();
  notify.watchPush();
  // Two listeners after two calls: the second call adds none, so a tap isn't handled twice.
  expect(addListener).toHaveBeenCalledTimes(2);

  // Number() turns an empty text, a blank and null into 0, so conversion alone would open a place
  // at latitude or longitude 0.
  const nowhere = [
    undefined,
    {},
    { lat: '47' },
    { lat: '', lon: '19' },
    { lat: 47, lon: null },
    { lat: ' ', lon: 'x' },
  ];
  // The optional call would also pass if no listener were there; the taps below prove that one is.
  for (const data of nowhere) heard.notificationActionPerformed?.({ notification: { data } });
  expect(opened).toEqual([]);

  // Zero is a valid coordinate, as text and as a number, so a test for truthiness would wrongly
  // drop both of these.
  heard.notificationActionPerformed?.({ notification: { data: { lat: '47.5', lon: '0', event: 'siege' } } });
  heard.notificationActionPerformed?.({ notification: { data: { lat: 0, lon: 19 } } });
  expect(opened).toEqual([
    { lat: 47.5, lon: 0, event: 'siege' },
    { lat: 0, lon: 19, event: '' },
  ]);
});
