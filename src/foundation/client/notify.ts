import { appVersion, firebaseMessaging, nev, quietly, type ReceiveState } from '../../platform/platform';
import { CONFIG } from '../config/config';
import { deviceId } from '../device/device';
import { announce } from '../events';
import { isRecord } from '../stored';
import { type ApiResult, call, enabled as hasServer, isNotReady } from './api';
import { isLoggedIn } from './auth';
import type { DeviceRegistration, NotifyPrefs } from './wire';

/** The last registration that the server accepted, as its JSON text. */
let accepted = '';
let listening = false;
/** Increases with every `forget`, so that a late answer isn't remembered for the next account. */
let generation = 0;

export const enabled = (): boolean => CONFIG.notify.enabled && hasServer();

// While push is off, its plug-in is never called: it would crash an Android app in which the service isn't set up.
const messaging = () => (CONFIG.notify.push.enabled ? firebaseMessaging() : null);

/** Whether this device can receive push messages; only the installed app can. */
export const pushReady = (): boolean => messaging() !== null;

const bodyOf = (answer: ApiResult | null): Record<string, unknown> | null =>
  answer?.status === 200 && isRecord(answer.data) ? answer.data : null;

function switchesOf(answer: ApiResult | null): NotifyPrefs | null {
  const body = bodyOf(answer);
  return body && { email: body.email === true, push: body.push === true, push_available: body.push_available === true };
}

/** The account's notification switches. `notReady`: the server has no notifications yet. */
export async function prefs(): Promise<NotifyPrefs | { offline: true } | { notReady: true }> {
  const answer = await call('notify');
  if (isNotReady(answer)) return { notReady: true };
  return switchesOf(answer) ?? { offline: true };
}

/** Sets one switch; null if the server didn't accept it. */
export async function setPrefs(p: { email: boolean } | { push: boolean }): Promise<NotifyPrefs | null> {
  return switchesOf(await call('notify', { method: 'PUT', body: p }));
}

async function pushToken(ask: boolean): Promise<string> {
  const push = messaging();
  if (!push) return '';
  try {
    let { receive } = await push.checkPermissions();
    if (ask && receive !== 'granted' && receive !== 'denied') ({ receive } = await push.requestPermissions());
    if (receive !== 'granted') return '';
    return (await push.getToken()).token ?? '';
  } catch {
    return '';
  }
}

interface RegisterOptions {
  /** Whether the player may be asked for permission. */
  ask?: boolean;
  /** Whether to send the registration even if the server has it already. */
  force?: boolean;
}

/** Registers this device with the server. Returns the device as stored there; null if nothing was sent or accepted. */
export async function registerDevice({ ask = false, force = false }: RegisterOptions = {}): Promise<unknown> {
  if (!enabled() || !isLoggedIn()) return null;
  const begun = generation;
  const registration: DeviceRegistration = {
    device_id: deviceId(),
    platform: nev,
    app_version: (await appVersion()) ?? '',
    push_token: await pushToken(ask),
  };
  const content = JSON.stringify(registration);
  if (content === accepted && !force) return null;
  const body = bodyOf(await call('devices', { method: 'PUT', body: registration }));
  if (!body) return null;
  if (begun === generation) accepted = content;
  return body.device ?? null;
}

/** Lets the next account register this device anew. */
export function forget(): void {
  accepted = '';
  generation += 1;
}

/** The state of the permission for push messages. Never asks the player. */
export async function pushPermission(): Promise<ReceiveState | 'unavailable'> {
  const push = messaging();
  if (!push) return 'unavailable';
  try {
    return (await push.checkPermissions()).receive ?? 'prompt';
  } catch {
    return 'unavailable';
  }
}

/** A coordinate from a push message, whose numbers are sent as text. An empty text gives NaN, not 0. */
function degrees(value: unknown): number {
  const isWritten = typeof value === 'string' && value.trim() !== '';
  return typeof value === 'number' || isWritten ? Number(value) : Number.NaN;
}

function openPlace(data: unknown): void {
  if (!isRecord(data)) return;
  const [lat, lon] = [degrees(data.lat), degrees(data.lon)];
  if (!Number.isFinite(lat) || !Number.isFinite(lon)) return;
  announce('kestrine:push-open', { lat, lon, event: typeof data.event === 'string' ? data.event : '' });
}

/** Starts to handle renewed push tokens and tapped notifications. Further calls do nothing. */
export function watchPush(): void {
  const push = listening ? null : messaging();
  if (!push) return;
  listening = true;
  quietly(() => push.addListener('tokenReceived', () => void registerDevice({ force: true })));
  quietly(() => push.addListener('notificationActionPerformed', (tap) => openPlace(tap.notification?.data)));
}
