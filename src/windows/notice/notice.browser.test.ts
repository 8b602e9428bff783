import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { announce } from '../../foundation/events';
import { doors } from '../doors';
import { showNotice, wireNotice } from './notice';

const part = (id: string) => document.getElementById(`notice-${id}`);
const shows = () => part('popup')?.hidden === false;

beforeAll(wireNotice);
afterEach(() => {
  part('ok')?.click();
  for (const name of Object.keys(doors) as (keyof typeof doors)[]) delete doors[name];
});

test('shows its lines as they are written, and no empty ones', () => {
  showNotice({ title: 'News', lines: ['a < b & c', '', '<b>bold</b>'], kind: 'bad' });
  expect([...(part('lines')?.children ?? [])].map((line) => line.textContent)).toEqual(['a < b & c', '<b>bold</b>']);
  expect(part('popup')?.dataset.parazs).toBe('piros');
});

test('a newer notice takes nothing over from the one that it replaces', () => {
  const onOk = vi.fn();
  showNotice({ onOk, onlyOk: true, action: { label: 'Go', run: onOk } });
  showNotice({ title: 'Newer' });
  expect(part('action')).toBeNull();
  part('ok')?.click();
  expect([onOk.mock.calls.length, shows()]).toEqual([0, false]);
});

test('OK may open the next notice', () => {
  showNotice({ onOk: () => showNotice({ title: 'Next' }) });
  part('ok')?.click();
  expect([shows(), part('title')?.textContent]).toEqual([true, 'Next']);
});

test.each([
  ['closes the free card at once', false, {}, false, 1, 1],
  ['keeps the card until its action leads on', false, { keepPoi: true }, false, 0, 1],
  ['keeps the card for an action from which the player returns', false, { keepPoi: true }, true, 0, 0],
  ['never cuts off a running trial', true, {}, false, 0, 0],
])('%s', (_, locked, options, returnsToCard, atOnce, afterAction) => {
  const close = vi.fn();
  doors.placeCard = { close, locked: () => locked };
  showNotice({ ...options, action: { label: 'Go', run: () => undefined, returnsToCard } });
  expect(close).toHaveBeenCalledTimes(atOnce);
  part('action')?.click();
  expect(close).toHaveBeenCalledTimes(afterAction);
});

test('a trial’s news leads to the lost place, and waits for the celebration of a won one', async () => {
  const showOnMap = vi.fn();
  Object.assign(doors, { showOnMap, celebrateClaim: () => Promise.reject(new Error('no pin')) });
  announce('kestrine:notice', { title: 'Lost', at: { lon: 0, lat: 47 } });
  part('action')?.click();
  expect(showOnMap).toHaveBeenCalledWith(0, 47);
  announce('kestrine:notice', { title: 'Won', unnep: { lon: 19, lat: 47 } });
  expect(shows()).toBe(false);
  // The card of another place, which the player opens meanwhile.
  doors.placeCard = { close: vi.fn(), locked: () => false };
  await expect.poll(() => part('title')?.textContent).toBe('Won');
  expect(doors.placeCard.close).not.toHaveBeenCalled();
});
