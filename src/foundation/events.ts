import type { SessionUser } from './client/wire';

/** Every application event with its detail. A higher floor adds its own by extending this interface. */
export interface AppEvents {
  /** The sign-in state or the link to the game server changed. */
  'kestrine:auth': undefined;
  /** A forced logout: the account signed in on another device. */
  'kestrine:replaced': undefined;
  /** A forced logout: the account was disabled. */
  'kestrine:banned': undefined;
  /** The server refused to go on with the session, as after a new password. No forced logout. */
  'kestrine:ended': undefined;
  /** Comes instead of `kestrine:ended` when the player had deleted the account, and the answer got lost. */
  'kestrine:deleted': SessionUser;
  /** The server's game settings changed what the game shows. */
  'kestrine:game': undefined;
  /** A sync pass changed the player's state on this device. */
  'kestrine:sync': undefined;
  /** The first sync pass of the run is over. Comes once. */
  'kestrine:synced': undefined;
  /** The player's position, each time the device reports one, moved or not. */
  'kestrine:position': { lon: number; lat: number };
  'kestrine:effects': { on: boolean };
  /** A notification about a place was tapped. */
  'kestrine:push-open': { lat: number; lon: number; event: string };
}

export type AppEventName = keyof AppEvents;

type DetailOf<K extends AppEventName> = AppEvents[K] extends undefined ? [] : [detail: AppEvents[K]];

/** Tells every listener on the page; without a page, nobody. */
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
