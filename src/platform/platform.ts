import {
  type ApplePlugin,
  type CompassPlugin,
  type GooglePlugin,
  type MessagingPlugin,
  nativ,
  nev,
  plugin,
  quietly,
} from './bridge';
import { onForeground } from './foreground';
import { type GeolocationService, natGeolocation } from './geolocation';
import { natHaptika, type Patterns, type VibrationDriver, webVibration } from './vibration';

export type { GeoPosition, PlatformName, ReceiveState } from './bridge';
export type { GeoError, GeolocationService, GeoOptions } from './geolocation';
export type { ImpactStrength, FeedbackKind, VibrationDriver } from './vibration';
export { nativ, natGeolocation, natHaptika, nev, onForeground, quietly };

/** Whether a service worker stores the game's files for offline use. The installed app contains them. */
export const serviceWorker = !nativ;

/** Whether sound may start before the player's first gesture. */
export const hangGesztusNelkul = nativ;

export const firebaseMessaging = (): MessagingPlugin | null => plugin('FirebaseMessaging');
export const iranytu = (): CompassPlugin | null => (nev === 'android' ? plugin('Iranytu') : null);
export const googleBelepes = (): GooglePlugin | null => (nev === 'android' ? plugin('GoogleBelepes') : null);
export const appleBelepes = (): ApplePlugin | null => (nev === 'ios' ? plugin('AppleBelepes') : null);

/** The version and build of the installed app; null in the browser. */
export async function appInfo(): Promise<{ version: string; build: string } | null> {
  try {
    const info = await plugin('App')?.getInfo();
    return info?.version ? { version: info.version, build: info.build ?? '' } : null;
  } catch {
    return null;
  }
}

/** The version of the installed app, such as "1.2.0 (34)"; null in the browser. */
export async function appVersion(): Promise<string | null> {
  const info = await appInfo();
  return info && (info.build ? `${info.version} (${info.build})` : info.version);
}

/** Whether the page may ask for the position and the private file store. */
export const biztonsagos = (): boolean => nativ || globalThis.isSecureContext;

let positions: GeolocationService | undefined;

export function geolocation(): GeolocationService | undefined {
  if (!nativ) return globalThis.navigator?.geolocation;
  const G = positions ? null : plugin('Geolocation');
  if (G) positions = natGeolocation(G);
  return positions;
}

let haptics: VibrationDriver | null | undefined;

/** The vibration driver for this device, or null if it can't vibrate. The phone's own haptics need no patterns. */
export function rezgo(minta: Patterns): VibrationDriver | null {
  if (!nativ) return webVibration(minta);
  if (haptics === undefined) {
    const H = plugin('Haptics');
    haptics = H && natHaptika(H);
  }
  return haptics;
}

let screenLock: WakeLockSentinel | undefined;

/** Keeps the screen awake, and returns whether that worked. In a browser the effect ends when the page is hidden. */
export async function ebrenTart(): Promise<boolean> {
  try {
    if (nativ) {
      const keeper = plugin('KeepAwake');
      await keeper?.keepAwake();
      return keeper !== null;
    }
    if (!navigator.wakeLock || !navigator.maxTouchPoints || document.visibilityState === 'hidden') return false;
    if (!screenLock || screenLock.released) screenLock = await navigator.wakeLock.request('screen');
    return true;
  } catch {
    return false;
  }
}

/** Keeps the screen awake, and repeats the request at every return to the foreground until `signal` aborts. */
export function stayAwake(signal?: AbortSignal): void {
  onForeground(() => void ebrenTart(), signal);
  void ebrenTart();
}

/** Lets the screen go dark again by itself. */
export const letSleep = (): void => quietly(() => (nativ ? plugin('KeepAwake')?.allowSleep() : screenLock?.release()));
