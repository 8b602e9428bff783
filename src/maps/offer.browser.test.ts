import { expect, test, vi } from 'vitest';
import { showOffer } from './offer';

vi.mock('./download', () => ({
  downloadMap: () => Promise.reject(new Error('The device is full.')),
  failureText: ({ message }: Error) => message,
}));

const click = (id: string) => document.getElementById(id)?.click();

test('whoever can’t get a map that the game insists on may put it off and plays on', async () => {
  const elutasit = vi.fn();
  showOffer('hu', { sized: true, kotelezo: true, otherwise: { sized: true, szoveg: 'The old one stays.', elutasit } });
  expect([document.querySelector('#offer:modal') !== null, document.getElementById('offer-dismiss')]).toEqual([
    true,
    null,
  ]);
  click('offer-accept');
  await expect.poll(() => document.querySelector('#offer:modal')).toBeNull();
  expect(document.getElementById('offer-text')?.textContent).toBe('The old one stays.');
  expect(document.getElementById('offer-status')?.textContent).toBe('The device is full.');
  click('offer-dismiss');
  expect([document.getElementById('offer'), elutasit.mock.calls.length]).toEqual([null, 1]);
});
