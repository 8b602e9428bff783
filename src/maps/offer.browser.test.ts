import { expect, test, vi } from 'vitest';
import { isOfferLoading, isOfferOpen, showOffer } from './offer';

const network = vi.hoisted(() => ({
  download: (): Promise<void> => Promise.reject(new Error('The device is full.')),
  bring: () => {},
}));

vi.mock('./download', () => ({
  downloadMap: () => network.download(),
  failureText: ({ message }: Error) => message,
}));

const click = (id: string) => document.getElementById(id)?.click();
const shutsOut = () => document.querySelector('#offer:modal') !== null;

test('a mandatory map that fails to download can be put off', async () => {
  const elutasit = vi.fn();
  showOffer('hu', {
    tellsSize: true,
    kotelezo: true,
    otherwise: { tellsSize: true, szoveg: 'The old one stays.', elutasit },
  });
  expect([shutsOut(), document.getElementById('offer-dismiss')]).toEqual([true, null]);
  click('offer-accept');
  await expect.poll(shutsOut).toBe(false);
  expect(document.getElementById('offer-text')?.textContent).toBe('The old one stays.');
  expect(document.getElementById('offer-status')?.textContent).toBe('The device is full.');
  click('offer-dismiss');
  expect([document.getElementById('offer'), elutasit.mock.calls.length]).toEqual([null, 1]);
});

test('after a minute the player can play on while a mandatory map loads, but not cancel it', async () => {
  vi.useFakeTimers();
  network.download = () => new Promise((resolve) => (network.bring = resolve));
  showOffer('hu', { tellsSize: true, kotelezo: true, otherwise: { tellsSize: true } });
  click('offer-accept');
  const bar = document.querySelector('#offer .progress');
  vi.advanceTimersByTime(59_000);
  expect(shutsOut()).toBe(true);
  vi.advanceTimersByTime(1000);
  expect([shutsOut(), isOfferOpen(), isOfferLoading('hu')]).toEqual([false, true, true]);
  expect(document.querySelector('#offer .progress:not([hidden])')).toBe(bar);
  expect(document.querySelectorAll('#offer button:enabled')).toHaveLength(0);

  network.bring();
  await vi.runAllTimersAsync();
  expect([isOfferOpen(), isOfferLoading()]).toEqual([false, false]);
  vi.useRealTimers();
});
