import { deviceId } from '../device/device';
import { announce } from '../events';
import { isRecord, keyOf, storedRecord } from '../stored';
import {
  type ApiResult,
  deviceOnline,
  refusalOf,
  onNetworkResult,
  type PathOrKey,
  ping,
  request,
  setAuth,
} from './api';
import { forgetSignOut, type LogoutReason, notePlayer, noteSignOut, signOutReason } from './signout';
import type { SessionUser, TokenAnswer } from './wire';

/** The stored part of the session. The access token is kept in memory only. */
interface SessionRecord {
  refresh: string;
  /** Milliseconds since 1970; 0 when unknown. */
  refreshExp: number;
  user: SessionUser | null;
}

/**
 * How a renewal ends. "ended": the session has expired or was refused; "unreachable": the server gave no valid answer;
 * "dropped": the session was forgotten or replaced meanwhile.
 */
type Renewal = 'renewed' | 'ended' | 'unreachable' | 'dropped';

/** A token that expires sooner than this is renewed before use. */
const SKEW_MS = 60_000;
const DEFAULT_LIFE_S = 900;

const session = storedRecord<SessionRecord>({
  name: 'session',
  version: 1,
  read: (stored) =>
    isRecord(stored) && typeof stored.refresh === 'string'
      ? {
          refresh: stored.refresh,
          refreshExp: Number(stored.refreshExp) || 0,
          user: isRecord(stored.user) ? (stored.user as unknown as SessionUser) : null,
        }
      : undefined,
});

let user: SessionUser | null = null;
/** `refresh` is the refresh token that came with `token`. */
let access: { token: string; expires: number; refresh: string } | null = null;
let renewal: Promise<Renewal> | null = null;
let linkUp = true;
let restored = false;
/** Increases when the session is forgotten or another tab replaces it, so that a late answer can't bring it back. */
let nemzedek = 0;
let logoutAnnounced = false;
/** The account whose deletion got no clear answer. If its token can still be renewed, the account wasn't deleted. */
let maybeDeleted: string | undefined;

export const ready = (): boolean => restored;
export const isLoggedIn = (): boolean => user !== null;
export const currentUser = (): SessionUser | null => user && { ...user };

function hold(known: SessionUser | null): void {
  user = known;
  if (user) notePlayer();
}

/** Ends the session on this device, without an event. */
export function forget(): void {
  session.clear();
  user = null;
  access = null;
  nemzedek += 1;
}

/** Lets the next forced logout be announced. Called at every sign-in. */
export const allowForcedLogout = (): void => void (logoutAnnounced = false);

const positive = (value: unknown): number | undefined => {
  const number = Number(value);
  return Number.isFinite(number) && number > 0 ? number : undefined;
};

/** Takes the tokens and the user from any answer that begins or renews the session; false if it has no tokens. */
export function accept(answer: ApiResult): boolean {
  const { tokens, user: known } = (answer.data ?? {}) as Partial<TokenAnswer>;
  if (!tokens?.access_token || !tokens.refresh_token) return false;
  const life = positive(tokens.expires_in) ?? DEFAULT_LIFE_S;
  access = { token: tokens.access_token, expires: Date.now() + life * 1000, refresh: tokens.refresh_token };
  const before = user?.id;
  hold(known ?? user);
  forgetSignOut();
  // Announced before the session is stored. Storing it alerts the other tabs, and by then the game must have been
  // handed over.
  if (user?.id !== before) announce('kestrine:auth');
  session.set({ refresh: tokens.refresh_token, refreshExp: Date.parse(tokens.refresh_expires_at ?? '') || 0, user });
  allowForcedLogout();
  maybeDeleted = undefined;
  return true;
}

/** Replaces the user record, in memory and in the store, unless that player is no longer signed in. */
export function replaceUser(changed: SessionUser): void {
  if (user?.id !== changed.id) return;
  user = changed;
  const stored = session.get();
  if (stored) session.set({ ...stored, user });
}

export const post = (path: PathOrKey, body: object): Promise<ApiResult | null> =>
  request(path, { method: 'POST', body });

function forcedLogout(why: LogoutReason): void {
  if (logoutAnnounced || !user) return;
  logoutAnnounced = true;
  noteSignOut(why);
  forget();
  announce('kestrine:auth');
  announce(`kestrine:${why}`);
}

const hasExpired = ({ refreshExp }: SessionRecord): boolean => refreshExp > 0 && refreshExp <= Date.now();

async function doRefresh(begun: number): Promise<Renewal> {
  if (begun !== nemzedek) return 'dropped';
  // Read only now: another tab may have renewed the token while this one waited.
  const stored = session.get();
  if (!stored?.refresh || hasExpired(stored)) return 'ended';
  if (stored.user?.id !== user?.id) return 'dropped';

  const answer = await post('refresh', { refresh_token: stored.refresh });
  // The session was forgotten, or replaced by a new sign-in or another tab: the answer no longer matters.
  if (begun !== nemzedek || session.get()?.refresh !== stored.refresh) return 'dropped';
  if (answer?.status === 200 && accept(answer)) return 'renewed';
  const { code } = refusalOf(answer);
  if (code === 'account_disabled') forcedLogout('banned');
  else if (code === 'session_replaced') forcedLogout('replaced');
  // Other answers may come from something between the game and the server, such as the login page of a train's Wi-Fi.
  else if (answer?.status !== 401) return 'unreachable';
  return 'ended';
}

/**
 * Renews the session. Only one renewal runs at a time, in all tabs if the browser has locks, since each one replaces
 * the refresh token.
 */
function ensureRefresh(): Promise<Renewal> {
  if (!renewal) {
    const begun = nemzedek;
    const locks = typeof navigator === 'undefined' ? undefined : navigator.locks;
    const refresh = () => doRefresh(begun);
    // Browsers that block the page's storage refuse locks as well.
    const round = locks ? locks.request(keyOf('session'), refresh).catch(refresh) : refresh();
    renewal = round.finally(() => (renewal = null));
  }
  return renewal;
}

async function renewedToken(): Promise<string | null> {
  const outcome = await ensureRefresh();
  if (outcome === 'dropped') return null;
  if (outcome === 'ended') {
    // After a sign-out, forced or not, `user` is null and the player needs no further message.
    const known = user;
    forget();
    announce('kestrine:auth');
    if (known && known.id === maybeDeleted) announce('kestrine:deleted', known);
    else if (known) announce('kestrine:ended');
  }
  return access?.token ?? null;
}

export async function accessToken(): Promise<string | null> {
  if (!user) return null;
  return access && access.expires - Date.now() > SKEW_MS ? access.token : renewedToken();
}

/** Requests a new token, which comes with the current user record. */
export function retryToken(): Promise<string | null> {
  access = null;
  return renewedToken();
}

/** Finds out whether this account was deleted, by asking the server for a new token. */
export function askWhetherDeleted(account: string | undefined): void {
  maybeDeleted = account;
  void retryToken();
}

/** Handles a replaced session. If another tab has stored a newer one, this tab continues with that. */
function replaced(): void {
  if (access?.refresh === session.get()?.refresh) forcedLogout('replaced');
  else void retryToken();
}

/** Restores the stored session, even without a network. True if a player is signed in. */
export async function restore(): Promise<boolean> {
  const stored = session.get();
  if (stored?.refresh && !hasExpired(stored)) {
    hold(stored.user);
    if ((await ensureRefresh()) === 'ended') forget();
  } else if (stored) {
    forget();
  }
  restored = true;
  announce('kestrine:auth');
  return isLoggedIn();
}

/** Signs out at once, whatever the server says. The game's data stay on the device. */
export async function logout(): Promise<void> {
  const stored = session.get();
  forget();
  announce('kestrine:auth');
  if (stored?.refresh) await post('logout', { refresh_token: stored.refresh, device_id: deviceId() });
}

/** Follows another tab that signed out, or signed somebody else in. */
function followTabs(): void {
  const known = session.get()?.user ?? null;
  if (known?.id === user?.id) return;
  hold(known);
  access = null;
  nemzedek += 1;
  announce('kestrine:auth');
  const why = user ? undefined : signOutReason();
  if (why) announce(`kestrine:${why}`);
}

function setLink(up: boolean): void {
  const now = up && deviceOnline();
  if (now === linkUp) return;
  linkUp = now;
  announce('kestrine:auth');
}

/** Whether the game server can be reached. */
export const online = (): boolean => linkUp && deviceOnline();

export async function probe(ms = 5000): Promise<boolean> {
  if (deviceOnline()) await ping(ms);
  else setLink(false);
  return online();
}

setAuth({
  token: accessToken,
  isLoggedIn,
  account: () => user?.id,
  retry: retryToken,
  replaced,
  banned: () => forcedLogout('banned'),
});
onNetworkResult(setLink);
if (typeof window !== 'undefined') {
  window.addEventListener('online', () => {
    setLink(true);
    if (user) void ensureRefresh();
  });
  window.addEventListener('offline', () => setLink(false));
  window.addEventListener('storage', followTabs);
}
