import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { ReceiveState } from '../../platform/bridge';
import type { ApiResult, CallOptions } from '../../foundation/client/api';
import type { NotifyPrefs } from '../../foundation/client/wire';
import { announce } from '../../foundation/events';
import { add } from '../../game/inbox/messages';
import { pushKerdes } from '../greetings/push';
import { showCredits } from './credits';
import { fiokNyelvPotlas } from './language';
import { openMenu } from './menu';
import { showSettings } from './settings';

/** The installed app of a player with an unconfirmed address; `receive` is what the phone lets the game do. */
const phone = vi.hoisted(() => {
  const state = { receive: 'granted' as ReceiveState, answer: 'granted' as ReceiveState, signedIn: true };
  const permission = async () => ({ receive: state.receive });
  const FirebaseMessaging = {
    checkPermissions: permission,
    requestPermissions: () => {
      state.receive = state.answer;
      return permission();
    },
    getToken: async () => ({ token: 'tok' }),
  };
  Object.assign(globalThis, {
    Capacitor: { isNativePlatform: () => true, getPlatform: () => 'android', Plugins: { FirebaseMessaging } },
  });
  return state;
});
const call = vi.hoisted(() => vi.fn<(path: string, options?: CallOptions) => Promise<ApiResult | null>>());
vi.mock(import('../../foundation/client/api'), async (original) => ({
  ...(await original()),
  enabled: () => true,
  call,
}));
vi.mock(import('../../foundation/client/auth'), async (original) => ({
  ...(await original()),
  isLoggedIn: () => phone.signedIn,
  currentUser: () =>
    phone.signedIn ? { id: 'ilka', name: 'Ilka', email: 'ilka@gmial.example', email_verified: false } : null,
}));

const ON: NotifyPrefs = { email: true, push: true, push_available: true };

/** A server that keeps the account's switches, lacks the feature (503) or doesn't answer (null). */
function serve(account: NotifyPrefs | 503 | null): void {
  call.mockReset().mockImplementation(async (_, options) => {
    if (account === null) return null;
    if (account === 503) return { status: 503, data: {} };
    Object.assign(account, options?.body);
    return { status: 200, data: { ...account } };
  });
}

const buttonOf = (text: string) =>
  [...document.querySelectorAll('button')].find((each) => each.checkVisibility() && each.textContent.includes(text));
const press = (text: string) => buttonOf(text)?.click();
/** What a switch shows, with a mark while it can't be pressed. */
const shown = (name: string) => {
  const found = buttonOf(`menu.notify.${name}`);
  return found && `${found.querySelector('b')?.textContent.replace('menu.audio.', '')}${found.disabled ? '!' : ''}`;
};
const said = () => document.querySelector('#set-main [role=status]')?.textContent.replace('menu.notify.', '');
const state = () => [shown('email'), shown('push'), said()];
const asked = () => localStorage.getItem('kestrine.pushAsk') !== null;

beforeAll(() => void vi.useFakeTimers());
afterAll(() => void vi.useRealTimers());
afterEach(() => {
  document.getElementById('profile-close')?.click();
  document.getElementById('notice-ok')?.click();
  Object.assign(phone, { receive: 'granted', answer: 'granted', signedIn: true });
  localStorage.clear();
});

const entries = () =>
  ['menu-logout', 'menu-login'].map((id) => document.getElementById(id)?.checkVisibility() ?? false);

test('the open menu follows new messages, a sign-out and a sign-in', () => {
  openMenu();
  add('msg.daily', { n: 5 });
  expect(document.getElementById('menu-msg-badge')?.textContent).toBe('1');
  expect(entries()).toEqual([true, false]);
  for (const signedIn of [false, true]) {
    phone.signedIn = signedIn;
    announce('kestrine:auth');
    expect(entries()).toEqual([signedIn, !signedIn]);
  }
  document.getElementById('menu-close')?.click();
});

test.each<[string, NotifyPrefs | 503 | null, ReceiveState, ReturnType<typeof state>]>([
  ['all on', { ...ON }, 'granted', ['on', 'on', 'hint']],
  ['a phone that forbids it', { ...ON }, 'denied', ['on', 'off', 'pushDenied']],
  ['a server that sends none to phones', { ...ON, push_available: false }, 'granted', ['on', undefined, 'hint']],
  ['a server without the feature', 503, 'granted', ['–!', undefined, 'notReady']],
  ['no answer', null, 'granted', ['–!', undefined, 'offline']],
])('the switches for notifications with %s', async (_, account, receive, expected) => {
  serve(account);
  phone.receive = receive;
  showSettings();
  expect(shown('email')).toBe('…!');
  await expect.poll(state).toEqual(expected);
});

test('a switch changes only if server and phone agree', async () => {
  const account = { ...ON, push: false };
  serve(account);
  Object.assign(phone, { receive: 'prompt', answer: 'denied' });
  showSettings();
  await expect.poll(state).toEqual(['on', 'off', 'hint']);
  press('menu.notify.push');
  await expect.poll(state).toEqual(['on', 'off', 'pushDenied']);
  expect([account.push, asked()]).toEqual([true, true]);

  phone.receive = 'granted';
  press('menu.notify.push');
  await expect.poll(state).toEqual(['on', 'on', 'hint']);
  press('menu.notify.push');
  await expect.poll(state).toEqual(['on', 'off', 'hint']);
  expect(account.push).toBe(false);

  serve(null);
  press('menu.notify.email');
  await expect.poll(state).toEqual(['on', 'off', 'offline']);
});

test('the confirmation of an address is sent again once, after a failure too', async () => {
  serve(null);
  showSettings();
  // The address is shown, so that the player notices a typo.
  expect(document.getElementById('set-main')?.textContent).toContain('ilka@gmial.example');
  press('auth.verifyResend');
  await expect.poll(() => buttonOf('auth.errNetwork')?.disabled).toBe(false);
  serve({ ...ON });
  press('auth.errNetwork');
  await expect.poll(() => buttonOf('auth.verifySent')?.disabled).toBe(true);
});

test.each([
  ['is sent', 'ilka', 'en', true, false],
  ['of another account waits for that one', 'bela', 'en', false, true],
  ['that was changed again is dropped', 'ilka', 'de', false, false],
])('a language that did not reach its account %s', async (_, account, lang, isSent, isKept) => {
  serve({ ...ON });
  localStorage.setItem('kestrine.lang.pending', JSON.stringify({ account, lang }));
  await fiokNyelvPotlas();
  expect(call.mock.calls.some(([path]) => path === 'lang')).toBe(isSent);
  expect(localStorage.getItem('kestrine.lang.pending') !== null).toBe(isKept);
});

const question = () => document.getElementById('notice-popup')?.hidden === false;

test.each<[string, ReceiveState, Partial<NotifyPrefs>, boolean, boolean]>([
  ['a phone that has decided', 'denied', {}, false, true],
  ['an account that wants none', 'prompt', { push: false }, false, false],
  ['a server that sends none', 'prompt', { push_available: false }, false, false],
  // Must come last: its question stays in the line for the rest of the run.
  ['an undecided phone', 'prompt', {}, true, true],
])('the question about push messages on %s', async (_, receive, account, opens, isDone) => {
  serve({ ...ON, ...account });
  phone.receive = receive;
  await pushKerdes();
  await vi.advanceTimersByTimeAsync(3000);
  expect([question(), asked()]).toEqual([opens, isDone]);
  if (!opens) return;
  press('push.askYes');
  await expect.poll(() => call).toHaveBeenCalledWith('devices', expect.anything());
  expect(phone.receive).toBe('granted');
  await pushKerdes();
  await vi.advanceTimersByTimeAsync(3000);
  expect(question()).toBe(false);
});

test('the credits show the text of licences.txt', async () => {
  showCredits();
  press('MIT');
  await expect.poll(() => document.getElementById('profile-body')?.textContent).toContain('Arseny Kapoulkine');
});
