import { type AuthFailure, login, resendVerifyFor } from '../../foundation/client/accounts';
import { enabled } from '../../foundation/client/api';
import { isLoggedIn } from '../../foundation/client/auth';
import { listen } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { syncState } from '../../sync/memory';
import { accountField, createForm, passwordField, textButton } from '../../windows/form/form';
import { artIcon } from '../../windows/pictures';
import { createWindow } from '../../windows/window';
import { kulsoSor } from './providers/kulsosor';
import { udvozol } from './welcome';

const MESSAGES = new Map<string, TextKey>([
  ['invalid_credentials', 'auth.errCreds'],
  ['validation_failed', 'auth.errCreds'],
  ['network', 'auth.errNetwork'],
  ['no_server', 'auth.errNetwork'],
  ['account_disabled', 'auth.errDisabled'],
  ['email_unverified', 'auth.errUnverified'],
  ['too_many_attempts', 'auth.errMany'],
  ['too_many_mails', 'auth.errMails'],
]);

export function loginError({ code, retryAfter = 0 }: Pick<AuthFailure, 'code' | 'retryAfter'>): string {
  if (code === 'too_many_attempts' && retryAfter > 0) {
    return t('auth.errManyWait', { min: Math.max(1, Math.ceil(retryAfter / 60)) });
  }
  return t(MESSAGES.get(code) ?? 'auth.errOther');
}

export interface LoginWays {
  register: () => void;
  forgot: (login: string) => void;
}

/** The button to a new account: a large one where nobody has ever signed in, since most players need it there. */
function registerButton(go: () => void): HTMLElement {
  const text = t('setup.register');
  return syncState().user ? textButton(text, go) : element('div', { class: 'buttons' }, button(text, go));
}

const loginWindow = createWindow('login-popup');
/** The account as last typed, kept for the next opening. */
let typed = '';

/** Opens the login window, with `known` or what was typed last as the account. */
export function openLogin({ register, forgot }: LoginWays, known = typed): void {
  typed = known;
  const account = accountField(known);
  const password = passwordField('password', t('auth.password'), 'current-password');
  account.control.addEventListener('input', () => (typed = account.control.value));

  /** The attempt that failed because the address isn't confirmed. */
  let unconfirmed: { text: string; pass: string } | undefined;
  const remember = (attempt?: { text: string; pass: string }) => {
    unconfirmed = attempt;
    resend.hidden = !attempt;
  };
  const resend = textButton(t('auth.resend'), () => void form.runBusy(sendAgain));
  resend.hidden = true;

  async function sendAgain(): Promise<void> {
    if (!unconfirmed) return;
    form.say();
    const result = await resendVerifyFor(unconfirmed.text, unconfirmed.pass);
    form.say(result.ok ? t(result.verified ? 'auth.resendAlready' : 'auth.resendDone') : loginError(result));
    if (result.ok) remember();
  }

  async function send(): Promise<void> {
    const attempt = { text: account.control.value, pass: password.control.value };
    if (!attempt.text.trim() || !attempt.pass) {
      form.say(t('auth.errEmpty'));
      return;
    }
    remember();
    const result = await login(attempt.text, attempt.pass);
    if (result.ok) {
      opening.close();
      udvozol();
      return;
    }
    form.say(loginError(result));
    if (result.code === 'email_unverified' && !opening.signal.aborted) remember(attempt);
    password.control.value = '';
    password.control.focus();
  }

  /** Closes this window and opens another, but not during a request, whose answer would disturb the other window. */
  const leaveFor = (go: () => void) => () => {
    if (form.submit.disabled) return;
    opening.close();
    go();
  };

  const form = createForm({
    content: [
      artIcon('lock', 'form-art'),
      account,
      password,
      enabled() &&
        textButton(
          t('auth.forgot'),
          leaveFor(() => forgot(account.control.value)),
        ),
    ],
    submit: t('auth.submit'),
    cancel: () => opening.close(),
    send,
  });
  form.submit.parentElement?.before(resend);
  const providers = element('div', { class: 'providers' });
  const opening = loginWindow.open({
    title: t('auth.title'),
    content: [form.element, providers, enabled() && registerButton(leaveFor(register))],
    focus: (known ? password : account).control,
  });
  void kulsoSor(providers, {
    mod: 'signin',
    signal: opening.signal,
    runBusy: form.runBusy,
    bezar: opening.close,
  });
  opening.signal.addEventListener('abort', () => remember());
  // The player may have signed in elsewhere, such as in another tab or by registering.
  listen('kestrine:auth', () => isLoggedIn() && opening.close(), opening.signal);
}
