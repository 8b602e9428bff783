import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { accept, currentUser, forget } from '../../../foundation/client/auth';
import type { SessionUser } from '../../../foundation/client/wire';
import { CONFIG } from '../../../foundation/config/config';
import { announce } from '../../../foundation/events';
import { type Answer, fakeServer, type SentRequest } from '../../../foundation/testing/fakeserver';
import { player } from '../../../game/player/player';
import { showProfile } from '../../profile/profile';
import { handleMailLinks } from '../account';
import type { AppleButton } from '../providers/applelogin';
import type { GoogleButton } from '../providers/googlelogin';
import { showAccountDelete } from './deletion';

const google = vi.hoisted(() => ({
  elerheto: () => true,
  gomb: vi.fn<(hely: HTMLElement, o: GoogleButton) => Promise<boolean>>(),
}));
const apple = vi.hoisted(() => ({
  elerheto: vi.fn<() => boolean>(),
  gomb: vi.fn<(hely: HTMLElement, o: AppleButton) => Promise<boolean>>(),
}));
vi.mock('../providers/googlelogin', () => google);
vi.mock('../providers/applelogin', () => apple);

Object.assign(CONFIG.api, { enabled: true, baseUrl: 'https://server.example' });

const ILKA: SessionUser = { id: 'ilka', name: 'Ilka', email: 'ilka@home.example', password: true };
const signIn = (user: SessionUser) => {
  const tokens = { access_token: 'access', refresh_token: 'refresh' };
  accept({ status: 200, data: { tokens, user } });
  player.setName(user.name);
};
const refusal = (status: number, code: string, fields?: object): Answer => [status, { error: { code, fields } }];

const part = (id: string) => document.getElementById(id);
const shows = (id: string) => part(id)?.checkVisibility() ?? false;
const text = (selector: string) => document.querySelector(selector)?.textContent;
const notice = () => shows('notice-popup') && text('#notice-title');
const press = (id: string) => part(id)?.click();
/** Fills the open form in and sends it. */
function send(window: string, values: Record<string, string>): void {
  for (const [name, value] of Object.entries(values)) {
    const input = document.querySelector<HTMLInputElement>(`#${window} [name=${name}]`);
    if (input) input.value = value;
  }
  document.querySelector<HTMLElement>(`#${window} .main-button`)?.click();
}

let sent: SentRequest[];
let answer: (request: SentRequest) => Answer | Promise<Answer>;
beforeEach(() => {
  signIn(ILKA);
  sent = fakeServer((request) => answer(request));
  showProfile();
});
/** Keeps the server's answer back until the returned function gives it. */
function answerLater(): (given: Answer) => void {
  let give!: (given: Answer) => void;
  const held = new Promise<Answer>((resolve) => (give = resolve));
  answer = () => held;
  return give;
}
afterEach(() => {
  for (const id of ['account-close', 'name-close', 'profile-close', 'notice-ok']) press(id);
  forget();
});

const PASSWORDS = { current: 'the old one', password: 'the new one', password2: 'the new one' };

test.each([
  ['email', { password: '' }, null, '.wrong .problem', 'account.errPassNeeded'],
  ['email', { password: 'x' }, refusal(409, 'already_exists', { email: 'taken' }), '.wrong .problem', 'taken'],
  ['email', { password: 'x' }, refusal(409, 'already_exists'), '.form-message', 'account.errEmailTaken'],
  ['email', { password: 'x' }, null, '.form-message', 'auth.errNetwork'],
  ['pass', { ...PASSWORDS, password2: 'other' }, null, '.wrong .problem', 'reg.errPassMismatch'],
  ['pass', PASSWORDS, refusal(403, 'wrong_password', { current: 'wrong' }), '.wrong .problem', 'wrong'],
  ['pass', PASSWORDS, refusal(429, 'too_many_attempts'), '.form-message', 'auth.errMany'],
])('the editor of %s with %o, answered by %o, says in %s: %s', async (row, values, refused, where, says) => {
  answer = () => refused;
  press(`account-${row}`);
  send('account-popup', values);
  await expect.poll(() => text(`#account-popup ${where}`)).toBe(says);
});

test.each([
  [undefined, 'account.emailDone'],
  [false, 'account.emailDone. auth.verifyNote'],
])('a new address, confirmed: %s, shows in the profile, with a message', async (confirmed, news) => {
  answer = () => [200, { user: { ...ILKA, email: 'new@home.example', email_verified: confirmed } }];
  press('account-email');
  send('account-popup', { email: 'new@home.example', password: 'x' });
  await expect.poll(() => shows('account-popup')).toBe(false);
  expect(text('#account-email')).toContain('new@home.example');
  expect(text('#place-name')).toBe(news);
});

test('the mailed link of a new address asks for the password where nobody is signed in', async () => {
  forget();
  answer = () => (sent.length === 1 ? refusal(403, 'wrong_password') : [204]);
  const address = new URL(location.href);
  address.searchParams.set('verify', 'ticket');
  history.replaceState(history.state, '', address);
  void handleMailLinks();
  await expect.poll(() => shows('reset-popup')).toBe(true);
  send('reset-popup', { password: 'x' });
  await expect.poll(notice).toBe('auth.verifyDoneTitle');
  expect(sent.at(-1)?.body).toEqual({ token: 'ticket', password: 'x' });
  expect(shows('notice-action')).toBe(false);
});

test('an answer that comes after the windows closed opens none', async () => {
  const give = answerLater();
  press('account-pass');
  expect(document.querySelector('#account-popup [autocomplete=username]')).toHaveProperty('value', ILKA.email);
  send('account-popup', PASSWORDS);
  press('account-close');
  press('profile-close');
  give([200, { changed: true, sessions_closed: 1 }]);
  await expect.poll(() => text('#place-name')).toBe('account.passDoneClosed');
  expect(['account-popup', 'profile-popup'].filter(shows)).toEqual([]);
});

test.each([
  ['  Ilka ', null, '', 'Ilka', 0],
  ['ab', null, 'profile.nameShort', 'Ilka', 0],
  ['Bors', refusal(409, 'already_exists'), 'profile.nameTaken', 'Ilka', 1],
  ['Bors', refusal(429, 'too_many_attempts'), 'auth.errForgotTooMany', 'Ilka', 1],
  ['BORS', [200, { user: { ...ILKA, name: 'Bors' } }] as const, '', 'Bors', 1],
])('the name "%s", answered by %o: %s', async (name, given, says, after, requests) => {
  answer = () => given;
  press('profile-name');
  send('name-popup', { name });
  if (says) await expect.poll(() => text('#name-popup .game-form')).toContain(says);
  else await expect.poll(() => shows('name-popup')).toBe(false);
  expect([player.name, text('#profile-name'), sent.length]).toEqual([after, after, requests]);
});

test.each([
  [{ google: true }, 'account.noPass'],
  [{ apple: true }, 'account.noPassApple'],
])('an account without a password, %o, gets a mail to set one', async (links, says) => {
  signIn({ ...ILKA, ...links, password: false });
  answer = () => [202];
  press('account-pass');
  expect([text('#notice-lines'), shows('account-popup')]).toEqual([says, false]);
  press('notice-action');
  await expect.poll(() => text('#place-name')).toBe('account.noPassSent');
  expect(sent[0]?.body).toMatchObject({ login: ILKA.email });
});

test('a deleted account leaves nothing to the next one', async () => {
  localStorage.setItem('kestrine.daily', '2026-02-28');
  player.addCoins(90);
  answer = () => [200, { deleted: true, apple_revoked: false }];
  showAccountDelete();
  send('account-popup', { password: '' });
  expect([text('#account-popup .problem'), sent.length]).toEqual(['account.deletePassEmpty', 0]);
  await expect.poll(() => document.querySelector('#account-popup :disabled')).toBeNull();
  send('account-popup', { password: 'x' });
  await expect.poll(notice).toBe('account.deleteDone');
  expect(text('#notice-lines')).toContain('account.deleteAppleManual');
  expect([currentUser(), localStorage.getItem('kestrine.daily'), player.coins]).toEqual([
    null,
    null,
    CONFIG.coins.start,
  ]);
  expect(['account-popup', 'profile-popup'].filter(shows)).toEqual([]);
});

test('a deletion without an answer is completed once the server refuses the session', async () => {
  player.addCoins(90);
  answer = ({ method }) => (method === 'DELETE' ? null : [401]);
  showAccountDelete();
  send('account-popup', { password: 'x' });
  await expect.poll(notice).toBe('account.deleteDone');
  expect([currentUser(), localStorage.getItem('kestrine.name'), player.coins]).toEqual([
    null,
    null,
    CONFIG.coins.start,
  ]);
});

test('a deletion confirmed late leaves whoever signed in meanwhile alone', async () => {
  const give = answerLater();
  showAccountDelete();
  send('account-popup', { password: 'x' });
  await expect.poll(() => sent).toHaveLength(1);
  forget();
  announce('kestrine:auth');
  signIn({ ...ILKA, id: 'bors', name: 'Bors' });
  give([200, { deleted: true }]);
  await expect.poll(notice).toBe('account.deleteDone');
  expect([currentUser()?.id, player.name]).toEqual(['bors', 'Bors']);
});

test.each([
  [{ google: true }, true, ['google'], 'account.deleteGoogle'],
  [{ apple: true }, true, ['apple'], 'account.deleteApple'],
  [{ apple: true }, false, ['google'], 'account.deleteGoogle'],
  [{ apple: true, google: true }, true, ['google', 'apple'], 'account.deleteGoogle'],
])('with %o, Apple here: %s, %o confirm the deletion', async (links, appleHere, offered, says) => {
  google.gomb.mockReset();
  apple.gomb.mockReset();
  apple.elerheto.mockReturnValue(appleHere);
  signIn({ ...ILKA, ...links, password: false });
  answer = () => refusal(403, 'google_required');
  showAccountDelete();
  expect([google.gomb.mock.calls.length, apple.gomb.mock.calls.length]).toEqual(
    ['google', 'apple'].map((name) => Number(offered.includes(name))),
  );
  expect(text('#account-popup .game-form')).toContain(says);
  expect(document.querySelector('#account-popup .main-button')?.checkVisibility()).toBe(false);

  google.gomb.mock.lastCall?.[1].onToken('token');
  apple.gomb.mock.lastCall?.[1].onJegy({ idToken: 'token', nonce: 'once' });
  await expect.poll(() => text('#account-popup .form-message')).toBe('account.errGoogle');
  expect(sent).toHaveLength(1);
});
