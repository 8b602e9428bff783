import { verifyEmail } from '../../foundation/client/accounts';
import { enabled } from '../../foundation/client/api';
import { isLoggedIn, online, ready, restore } from '../../foundation/client/auth';
import { kiesesOka } from '../../foundation/client/signout';
import { rezeg } from '../../foundation/device/haptics';
import { listen } from '../../foundation/events';
import { t, type TextKey } from '../../foundation/text/strings';
import { demoRuns } from '../../game/demo/demo';
import { isImportantWindowOpen, isShown } from '../../windows/calm';
import { queueWindow } from '../../windows/line';
import { type NoticeOptions, showNotice } from '../../windows/notice/notice';
import { openLogin } from './login';
import { jegyHiba, openConfirm, openReset, showForgot } from './password';
import { openRegister } from './register';
import { udvozol } from './welcome';

export { showForgot } from './password';
export { adoptAccountName, doLogout } from './welcome';

let offered = false;
/**
 * A mailed link opened the page, mostly in another browser than the one where the player plays. A sign-in here would
 * end the session there, so no login window opens by itself.
 */
let cameByMailLink = false;
/** The session ended during play, and the login window hasn't been open since. */
let sessionEnded = false;

/** Opens the login window; `known` fills in the account. */
export const showLogin = (known?: string): void => openLogin({ register: showRegister, forgot: showForgot }, known);

export const showRegister = (): void => openRegister(showLogin);

export const showReset = (token: string): void => openReset(token, showLogin);

/** Opens the login window for something that only a signed-in player can do. */
export const requireLogin = (): void => showLogin();

function offer(): void {
  offered = true;
  // Without a connection nobody can sign in.
  if (!isLoggedIn() && !demoRuns() && online() && !isImportantWindowOpen()) showLogin();
}

/** Offers the login window to a guest, once. An open notice or account window cancels the offer. */
export function belepesKinal(): void {
  // A guest answers the offer of a map first, perhaps never: until then, other windows don't wait for the login window.
  if (enabled())
    queueWindow('login', { waits: () => !offered && (isLoggedIn() || !isShown('offer')), ready, open: offer });
}

/** Whether the login window must still open for a player whose session ended. Opening it by hand counts, too. */
function mustSignInAgain(): boolean {
  sessionEnded &&= !isLoggedIn() && !isShown('login-popup');
  return sessionEnded && online();
}

/** Tells the player why the server signed them out. A page that a mailed link opened leaves that to the next start. */
function kiesesMondd(): void {
  if (cameByMailLink) return;
  // When a demonstration ends, its page reloads: the new page tells the reason.
  const reason = demoRuns() ? null : kiesesOka();
  if (reason === 'replaced') {
    showNotice({
      icon: 'locked',
      kind: 'bad',
      title: t('auth.replacedTitle'),
      lines: [t('auth.replacedWhat'), t('auth.replacedHow')],
      okLabel: t('quest.back'),
      action: { label: t('menu.login'), run: showLogin },
    });
  }
  if (reason === 'banned') {
    showNotice({
      icon: 'locked',
      kind: 'bad',
      title: t('auth.bannedTitle'),
      lines: [t('auth.bannedWhat'), t('auth.bannedHow')],
    });
    rezeg('figyelem');
  }
}

/** Tells of every sign-out by the server, also of one before the map started. */
export function followSignOuts(): void {
  listen('kestrine:ended', () => (sessionEnded = true));
  queueWindow('session', { waits: mustSignInAgain, open: showLogin });
  listen('kestrine:replaced', kiesesMondd);
  listen('kestrine:banned', kiesesMondd);
  kiesesMondd();
}

function tellConfirmed(text: TextKey, next: NoticeOptions = {}): void {
  showNotice({ icon: 'win', title: t('auth.verifyDoneTitle'), lines: [t(text)], ...next });
}

async function confirmAddress(token: string): Promise<void> {
  await restore();
  const result = await verifyEmail(token);
  if (result.ok) {
    // Fetches the user record, which now contains the confirmation.
    if (await restore()) tellConfirmed('auth.verifyDone');
    else tellConfirmed('auth.verifyDoneLogin', { action: { label: t('auth.submit'), run: showLogin } });
  } else if (result.code === 'wrong_password') {
    // Somebody else may be signed in here.
    const before = isLoggedIn();
    openConfirm(token, () => {
      if (before || !isLoggedIn()) tellConfirmed('auth.verifyDonePlay');
      // The greeting may load the page anew, in the account's language.
      else tellConfirmed('auth.verifyDone', { onOk: udvozol, onlyOk: true });
    });
  } else {
    showNotice({ icon: 'warning', kind: 'bad', title: t('auth.verifyFailTitle'), lines: [jegyHiba(result.code)] });
  }
}

/** Follows the mailed link that opened the page. */
export async function handleMailLinks(): Promise<void> {
  const address = new URL(location.href);
  const verify = address.searchParams.get('verify');
  const newpass = address.searchParams.get('newpass');
  if (verify === null && newpass === null) return;
  // A ticket opens the account: it must not stay in the history, a shared link or a reload.
  address.searchParams.delete('verify');
  address.searchParams.delete('newpass');
  history.replaceState(history.state, '', address);
  offered = cameByMailLink = true;
  listen('kestrine:auth', () => (cameByMailLink &&= !isLoggedIn()));
  if (newpass) showReset(newpass);
  else if (verify) await confirmAddress(verify);
}
