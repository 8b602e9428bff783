import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { accept, forget, restore } from '../../foundation/client/auth';
import { noteSignOut } from '../../foundation/client/signout';
import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import { isShown } from '../../windows/calm';
import { doors } from '../../windows/doors';
import { queueWindow } from '../../windows/line';
import { belepesKinal, followSignOuts, handleMailLinks } from './account';

beforeAll(() => {
  vi.useFakeTimers();
  followSignOuts();
});
afterAll(() => void vi.useRealTimers());

/** Whether the sign-in window opens by itself. Closes the window again. */
function opens(): boolean {
  vi.advanceTimersByTime(5000);
  const isOpen = isShown('login-popup');
  document.getElementById('login-close')?.click();
  return isOpen;
}

test('who is signed out during play is led to the sign-in window once, but not out of a trial', () => {
  let trial = true;
  doors.placeCard = { close: () => undefined, locked: () => trial };
  announce('kestrine:ended');
  expect(opens()).toBe(false);
  trial = false;
  expect([opens(), opens()]).toEqual([true, false]);
});

const signIn = () =>
  accept({ status: 200, data: { tokens: { access_token: 'a', refresh_token: 'r' }, user: { id: 'u', name: 'Ilka' } } });

test('after a new sign-in, a sign-out opens no window', () => {
  announce('kestrine:ended');
  signIn();
  expect(opens()).toBe(false);
  forget();
  expect(opens()).toBe(false);
});

test('only the sign-in window waits for an open map offer, and no longer opens after a sign-in', async () => {
  Object.assign(CONFIG.api, { enabled: true, baseUrl: 'https://server.example' });
  await restore();
  const offer = element('dialog', { id: 'offer' });
  document.body.append(offer);
  let news = 1;
  queueWindow('gift', { waits: () => news > 0, open: () => (news -= 1) });
  belepesKinal();
  expect([opens(), news]).toEqual([false, 0]);
  news = 1;
  signIn();
  expect([opens(), news]).toEqual([false, 0]);
  forget();
  offer.remove();
  expect(opens()).toBe(false);
});

/** Whether the player is told of a sign-in elsewhere. */
function isTold(): boolean {
  noteSignOut('replaced');
  announce('kestrine:replaced');
  return isShown('notice-popup');
}

test('a page that a mailed link opened asks nobody to sign in again, until somebody has signed in there', () => {
  history.replaceState(null, '', '?newpass=ticket');
  void handleMailLinks();
  expect(isTold()).toBe(false);
  signIn();
  forget();
  expect(isTold()).toBe(true);
});

test.each([
  ['is down behind a proxy', 502, '<html>Bad Gateway</html>', 'auth.errNetwork'],
  ["doesn't know it", 404, '{"error":{"code":"not_found"}}', 'auth.errTokenInvalid'],
])('the message for a mailed link when the server %s', async (_, status, body, reason) => {
  Object.assign(CONFIG.api, { enabled: true, baseUrl: 'https://server.example' });
  const fetching = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(body, { status }));
  history.replaceState(null, '', '?verify=ticket');
  await handleMailLinks();
  fetching.mockRestore();
  expect(document.getElementById('notice-popup')?.textContent).toContain(reason);
});
