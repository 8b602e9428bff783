export type PlatformName = 'ios' | 'android' | 'web';

interface Listening {
  remove(): Promise<void>;
}

export interface GeoPosition {
  coords: Pick<GeolocationCoordinates, 'longitude' | 'latitude' | 'accuracy' | 'heading' | 'speed'>;
  timestamp: number;
}

type Degrees = number | null;

/**
 * A position from the plug-in. `course` is the direction in which the phone moves. `heading` is the one in which it
 * points or, on a phone without a compass, the one in which it moves.
 */
export interface PhonePosition extends GeoPosition {
  coords: GeoPosition['coords'] & { course?: Degrees; trueHeading?: Degrees; magneticHeading?: Degrees };
}

/** Times are in milliseconds. */
interface PluginPositionOptions {
  enableHighAccuracy: boolean;
  timeout: number;
}

export interface GeolocationPlugin {
  getCurrentPosition(options: PluginPositionOptions): Promise<PhonePosition>;
  watchPosition(
    options: PluginPositionOptions & { interval: number; minimumUpdateInterval: number },
    listener: (position: PhonePosition | null, failure?: unknown) => void,
  ): Promise<string> | string;
  clearWatch(options: { id: string }): Promise<void>;
}

export interface HapticsPlugin {
  impact(options: { style: 'LIGHT' | 'MEDIUM' | 'HEAVY' }): Promise<void>;
  notification(options: { type: 'SUCCESS' | 'WARNING' | 'ERROR' }): Promise<void>;
  vibrate(options: { duration: number }): Promise<void>;
}

export type ReceiveState = 'granted' | 'denied' | 'prompt' | 'prompt-with-rationale';

export interface MessagingPlugin {
  checkPermissions(): Promise<{ receive?: ReceiveState }>;
  requestPermissions(): Promise<{ receive?: ReceiveState }>;
  getToken(): Promise<{ token?: string }>;
  addListener(event: 'tokenReceived', listener: () => void): Promise<Listening>;
  addListener(
    event: 'notificationActionPerformed',
    listener: (tap: { notification?: { data?: unknown } }) => void,
  ): Promise<Listening>;
}

export interface CompassPlugin {
  start(): Promise<void>;
  stop(): Promise<void>;
  /** `heading` is in degrees clockwise from north. */
  addListener(event: 'heading', listener: (reading: { heading: number }) => void): Promise<Listening>;
}

/** Fails with the code "canceled" or "no_account", or with the phone's own message. */
export interface GooglePlugin {
  signIn(options: { clientId: string }): Promise<{ idToken?: string }>;
}

/** Fails with the code "canceled" when the player closed the sheet. */
export interface ApplePlugin {
  signIn(options: { nonce: string }): Promise<{
    identityToken?: string;
    authorizationCode?: string;
    givenName?: string;
    familyName?: string;
  }>;
}

interface Plugins {
  App: {
    getInfo(): Promise<{ version?: string; build?: string }>;
    addListener(event: 'pause' | 'resume', listener: () => void): Promise<Listening>;
  };
  KeepAwake: { keepAwake(): Promise<void>; allowSleep(): Promise<void> };
  Geolocation: GeolocationPlugin;
  Haptics: HapticsPlugin;
  FirebaseMessaging: MessagingPlugin;
  Iranytu: CompassPlugin;
  GoogleBelepes: GooglePlugin;
  AppleBelepes: ApplePlugin;
}

interface Bridge {
  isNativePlatform?(): boolean;
  getPlatform?(): PlatformName;
  isPluginAvailable?(name: string): boolean;
  registerPlugin?<K extends keyof Plugins>(name: K): Plugins[K];
  Plugins?: Partial<Plugins>;
}

// The installed app puts this object into the page before any script runs; a browser has none.
const bridge = (globalThis as { Capacitor?: Bridge }).Capacitor;

/** Whether the game runs in the installed app. */
export const nativ = bridge?.isNativePlatform?.() === true;

export const nev: PlatformName = (nativ && bridge?.getPlatform?.()) || 'web';

const found: Partial<Plugins> = {};

function isMissing(name: string): boolean {
  try {
    return bridge?.isPluginAvailable?.(name) === false;
  } catch {
    return false;
  }
}

/**
 * A plug-in of the installed app, or null. Never return it from an async function: some plug-ins answer to every name,
 * even to `then`, and would be awaited for ever.
 */
export function plugin<K extends keyof Plugins>(name: K): Plugins[K] | null {
  // Registering gives an object even for a plug-in that the app lacks.
  if (!nativ || isMissing(name)) return null;
  found[name] ??= bridge?.registerPlugin ? bridge.registerPlugin(name) : bridge?.Plugins?.[name];
  return found[name] ?? null;
}

/** Runs a call and ignores its failure, whether it throws or rejects. */
export function quietly(call: () => unknown): void {
  void (async () => {
    try {
      await call();
    } catch {
      // Decoration and clean-up must not stop the game.
    }
  })();
}
