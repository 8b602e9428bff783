import { verifyEmail } from '../../foundation/client/accounts';
import { enabled } from '../../foundation/client/api';
import { isLoggedIn, online, ready, restore } from '../../foundation/client/auth';
import { kiesesOka } from '../../foundation/client/signout';
import { rezeg } from '../../foundation/device/haptics';
import { listen } from '../../foundation/events';
import { t, type TextKey } from '../../foundation/text/strings';
import { demoRuns } from '../../game/demo/demo';
import { isAddressed, shows } from '../../windows/calm';
import { joinLine } from '../../windows/line';
import { type NoticeOptions, showNotice } from '../../windows/notice/notice';
import { openLogin } from './login';
import { jegyHiba, openConfirm, openReset, showForgot } from './password';
import { openRegister } from './register';
import { udvozol } from './welcome';

export { showForgot } from './password';
export { adoptAccountName, doLogout } from './welcome';

let offered = false;
/** Who follows a mailed link mostly plays in another browser. A sign-in here would end that: none opens by itself. */
let isVisiting = false;
/** The session ended during play, and the player hasn't seen the way back in yet. */
let lost = false;

/** Opens the login window; `known` is the account to begin with. */
export const showLogin = (known?: string): void => openLogin({ register: showRegister, forgot: showForgot }, known);

export const showRegister = (): void => openRegister(showLogin);

export const showReset = (token: string): void => openReset(token, showLogin);

/** Where something needs a signed-in player. */
export const requireLogin = (): void => showLogin();

function offer(): void {
  offered = true;
  // Without a connection nobody can sign in.
  if (!isLoggedIn() && !demoRuns() && online() && !isAddressed()) showLogin();
}

/** Offers the login window once, when it is known that nobody is signed in. What speaks then takes its place. */
export function belepesKinal(): void {
  // Whoever isn't signed in answers an offer of a map first. It may stand for ever: nobody else in the line waits for it.
  if (enabled()) joinLine('login', { waits: () => !offered && (isLoggedIn() || !shows('offer')), ready, open: offer });
}

/** Whether the player must still be led back in. Whoever went there by hand needs no second window. */
function isLost(): boolean {
  lost &&= !isLoggedIn() && !shows('login-popup');
  return lost && online();
}

/** Tells a player whom the server signed out why. A visitor learns it at the next start. */
function kiesesMondd(): void {
  if (isVisiting) return;
  // The page of a demonstration that ends loads anew: the next one tells it.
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
  listen('kestrine:ended', () => (lost = true));
  joinLine('session', { waits: isLost, open: showLogin });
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
    // Fetches the user record that knows of the confirmation.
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
  offered = isVisiting = true;
  listen('kestrine:auth', () => (isVisiting &&= !isLoggedIn()));
  if (newpass) showReset(newpass);
  else if (verify) await confirmAddress(verify);
}
