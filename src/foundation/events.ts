import type { SessionUser } from './client/wire';

/** Every application event with its detail. A higher floor adds its own by extending this interface. */
export interface AppEvents {
  /** The sign-in state, the link to the game server, or the account's name or address changed. */
  'kestrine:auth': undefined;
  /** A forced logout: the account signed in on another device. */
  'kestrine:replaced': undefined;
  /** A forced logout: the account was disabled. */
  'kestrine:banned': undefined;
  /** The session expired, or the server ended it, as after a change of password. This is no forced logout. */
  'kestrine:ended': undefined;
  /** Replaces `kestrine:ended` if the player had deleted the account and the answer was lost. */
  'kestrine:deleted': SessionUser;
  /** The server's game settings changed what the game shows. */
  'kestrine:game': undefined;
  /** The player's state on this device changed: by a sync, by starting over, or because another account signed in. */
  'kestrine:sync': undefined;
  /** The first sync pass of the run is over, or there will be none. Comes once. */
  'kestrine:synced': undefined;
  /** The player's position on the map, even if unchanged. Sent after each position fix that isn't ignored as noise. */
  'kestrine:position': { lon: number; lat: number };
  'kestrine:effects': { on: boolean };
  /** A notification about a place was tapped. */
  'kestrine:push-open': { lat: number; lon: number; event: string };
}

export type AppEventName = keyof AppEvents;

type DetailOf<K extends AppEventName> = AppEvents[K] extends undefined ? [] : [detail: AppEvents[K]];

/** Calls every listener on the page. Does nothing without a page, as in a worker. */
export function announce<K extends AppEventName>(name: K, ...[detail]: DetailOf<K>): void {
  if (typeof window === 'undefined') return;
  window.dispatchEvent(new CustomEvent(name, { detail }));
}

/** Listens until `signal` aborts. */
export function listen<K extends AppEventName>(
  name: K,
  listener: (detail: AppEvents[K]) => void,
  signal?: AbortSignal,
): void {
  const handler = (event: Event) => listener((event as CustomEvent<AppEvents[K]>).detail);
  window.addEventListener(name, handler, signal ? { signal } : undefined);
}
