import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { closePoiPopup, showPoiPopup } from '../../places/card/card';
import { offerFront } from '../../places/card/screen';
import { spot } from '../../places/testing';
import { openGame } from './frame';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  closePoiPopup();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

function putAway(): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
}

test.each([
  ['after its last words', () => vi.advanceTimersByTime(2000), '★Caught!'],
  ['when the phone is put away', putAway, '★Caught!'],
  ['when the player leaves', closePoiPopup, undefined],
])('a game that is decided and called out books and shows its result %s, once', (_, happens, shown) => {
  const book = vi.fn(() => ['Caught!']);
  offerFront('map', () => ({
    title: 'Hide and seek',
    render(host, card) {
      const game = openGame(host, card, {
        bar: element('div'),
        texts: { intro: 'Somebody hides here.', howTo: 'Find them.', start: 'Seek' },
        controls: [],
        music: 'none',
        begin() {
          game.decide('win', book);
          game.call('There!');
        },
      });
    },
  }));
  showPoiPopup({ ...spot, id: 'church', type: 'church', siege: false });
  document.querySelector<HTMLElement>('#poi-popup .main-button')?.click();
  expect([document.querySelector('.game-words')?.textContent, book.mock.calls.length]).toEqual(['There!', 0]);
  happens();
  expect(document.querySelector('.trial-result')?.textContent?.replace('quest.back', '')).toBe(shown);
  vi.advanceTimersByTime(10_000);
  expect(book).toHaveBeenCalledOnce();
});
