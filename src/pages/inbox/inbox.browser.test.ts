import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { add, clearMessages } from '../../game/inbox/messages';
import { fetchParts } from '../../windows/part';
import { wireMailFlag } from './envelope';

const showOnMap = vi.hoisted(() => vi.fn());
vi.mock('../../places/pins/spot', async (original) => ({ ...(await original<object>()), showOnMap }));
vi.mock('../../foundation/client/auth', async (original) => ({
  ...(await original<object>()),
  isLoggedIn: () => true,
}));

await fetchParts();

const flag = () => document.querySelector<HTMLElement>('#mail-flag');
const letters = (kind = '') => document.querySelectorAll(`.letters li${kind}`).length;

beforeEach(clearMessages);
afterEach(() => document.getElementById('profile-close')?.click());

test('the envelope shows while a message is unread; new ones are marked on the first opening only', () => {
  wireMailFlag();
  expect(flag()?.hidden).toBe(true);
  add('msg.daily', { n: 5 });
  add('msg.level', { level: 2 });
  expect(flag()?.hidden).toBe(false);

  flag()?.click();
  expect([letters('.unread'), flag()?.hidden]).toEqual([2, true]);
  flag()?.click();
  expect([letters(), letters('.unread')]).toEqual([2, 0]);
});

test('a message leads to its place and closes the page', () => {
  add('msg.claimed', { place: 'Mill' }, { lon: 0, lat: 47 });
  flag()?.click();
  document.querySelector<HTMLElement>('.letters button')?.click();
  expect(showOnMap.mock.calls).toEqual([[0, 47]]);
  expect(document.getElementById('profile-popup')?.hidden).toBe(true);
});
