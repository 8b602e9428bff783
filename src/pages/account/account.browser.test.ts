import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { accept, forget } from '../../foundation/client/auth';
import { announce } from '../../foundation/events';
import { shows } from '../../windows/calm';
import { doors } from '../../windows/doors';
import { followSignOuts } from './account';

beforeAll(() => {
  vi.useFakeTimers();
  followSignOuts();
});
afterAll(() => void vi.useRealTimers());

/** Whether the sign-in window opens by itself; the player waves it away. */
function opens(): boolean {
  vi.advanceTimersByTime(5000);
  const isOpen = shows('login-popup');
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

test('who signed in again before that can sign out in peace', () => {
  announce('kestrine:ended');
  accept({ status: 200, data: { tokens: { access_token: 'a', refresh_token: 'r' }, user: { id: 'u', name: 'Ilka' } } });
  expect(opens()).toBe(false);
  forget();
  expect(opens()).toBe(false);
});
