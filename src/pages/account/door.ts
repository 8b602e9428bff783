import {
  type AuthFailure,
  type AuthResult,
  captcha,
  login,
  register,
  verifyEmail,
} from '../../foundation/client/accounts';
import { currentUser, kiesesOka, logout, online, restore } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import { LOCALE, t, type TextKey } from '../../foundation/text/strings';
import './door.css';

/** The texts of the refusals that a newcomer may meet; any other gets the general one. */
const REFUSALS = new Map<string, TextKey>([
  ['invalid_credentials', 'auth.errCreds'],
  ['validation_failed', 'auth.errCreds'],
  ['network', 'auth.errNetwork'],
  ['no_server', 'reg.noServer'],
  ['account_disabled', 'auth.errDisabled'],
  ['email_unverified', 'auth.errUnverified'],
  ['too_many_attempts', 'auth.errMany'],
  ['too_many_registrations', 'reg.errManyRegs'],
  ['captcha_failed', 'reg.captchaWrong'],
  ['already_exists', 'reg.errTaken'],
  ['token_used', 'auth.errTokenUsed'],
  ['token_expired', 'auth.errTokenExpired'],
  ['email_changed', 'auth.errEmailChanged'],
]);

function explain({ code, fields }: AuthFailure): string {
  const details = Object.values(fields ?? {}).join(' ');
  return details || t(REFUSALS.get(code) ?? 'auth.errOther');
}

type Input = 'text' | 'email' | 'password' | 'number';

function field(name: string, label: string, type: Input, autocomplete: string): HTMLLabelElement {
  const input = element('input', { attributes: { name, type, autocomplete, required: true } });
  return element('label', {}, element('span', {}, label), input);
}

/** A form whose button waits for the server and whose last line says what it answered. */
function form(title: string, fields: Node[], button: string, send: (values: FormData) => Promise<AuthResult>) {
  const answer = element('p', { class: 'door-answer', attributes: { role: 'status' } });
  const submit = element('button', { class: 'door-main' }, button);
  const made = element('form', {}, element('h2', {}, title), ...fields, submit, answer);
  made.addEventListener('submit', (event) => {
    event.preventDefault();
    submit.disabled = true;
    answer.textContent = t('auth.busy');
    void send(new FormData(made)).then((result) => {
      submit.disabled = false;
      answer.textContent = result.ok ? '' : explain(result);
    });
  });
  return made;
}

const text = (values: FormData, name: string): string => String(values.get(name) ?? '');

const signInForm = () =>
  form(
    t('auth.title'),
    [
      field('login', t('auth.login'), 'text', 'username'),
      field('password', t('auth.password'), 'password', 'current-password'),
    ],
    t('auth.submit'),
    (values) => login(text(values, 'login'), text(values, 'password')),
  );

async function signUpForm(say: (message: string) => void) {
  const question = await captcha();
  const sum = field('sum', t('reg.captcha'), 'number', 'off');
  if (question?.enabled) sum.append(element('b', {}, t('reg.captchaQ', { a: question.a, b: question.b })));
  return form(
    t('auth.registerTitle'),
    [
      field('email', t('auth.email'), 'email', 'email'),
      field('name', t('reg.name'), 'text', 'nickname'),
      field('password', t('auth.password'), 'password', 'new-password'),
      ...(question?.enabled ? [sum] : []),
    ],
    t('reg.submit'),
    async (values) => {
      const email = text(values, 'email');
      const result = await register({
        email,
        name: text(values, 'name'),
        password: text(values, 'password'),
        lang: LOCALE,
        terms: CONFIG.legal.termsVersion,
        captcha: question?.enabled ? { token: question.token, answer: text(values, 'sum') } : undefined,
      });
      if (result.ok && result.verifyRequired) say(t('reg.verifySent', { email }));
      return result;
    },
  );
}

/** Confirms the address when the page was opened by the mailed link, which leaves the address bar at once. */
async function followMailLink(say: (message: string) => void): Promise<void> {
  const address = new URL(location.href);
  const ticket = address.searchParams.get('verify');
  if (!ticket) return;
  address.searchParams.delete('verify');
  history.replaceState(null, '', address);
  const result = await verifyEmail(ticket);
  say(result.ok ? t('auth.verifyDoneLogin') : explain(result));
  if (result.ok) await restore();
}

/** The page before the map is there: greets the player, signs in and out, and says how the server fares. */
export function openDoor(host: HTMLElement): void {
  const news = element('p', { class: 'door-news', attributes: { role: 'status' } });
  const room = element('section', {});
  const link = element('p', { class: 'door-link' });
  const say = (message: string) => void (news.textContent = message);
  host.replaceChildren(element('h1', {}, t('app.title')), news, room, link);

  let shown: string | undefined;
  const paint = () => {
    link.textContent = online() ? '' : t('net.offline');
    const user = currentUser();
    const view = user?.name ?? '';
    if (view === shown) return;
    shown = view;
    if (user) {
      const leave = element('button', { class: 'door-main', on: { click: () => void logout() } }, t('menu.logout'));
      room.replaceChildren(element('h2', {}, t('auth.welcome', { name: user.name })), leave);
      return;
    }
    room.replaceChildren(signInForm());
    void signUpForm(say).then((signUp) => currentUser() || room.append(signUp));
  };

  const tellWhy = () => {
    const reason = kiesesOka();
    if (reason) say(t(reason === 'banned' ? 'auth.bannedWhat' : 'auth.replacedWhat'));
  };
  listen('kestrine:auth', paint);
  listen('kestrine:replaced', tellWhy);
  listen('kestrine:banned', tellWhy);
  tellWhy();
  void followMailLink(say);
}
