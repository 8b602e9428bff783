import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { closePoiPopup, showPoiPopup } from '../../places/card/card';
import { registerFront } from '../../places/card/screen';
import { spot } from '../../places/testing';
import { type Frame, openGame } from './frame';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  closePoiPopup();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

function start(begin: (game: Frame) => void = () => undefined): void {
  registerFront('map', () => ({
    title: 'Hide and seek',
    render(host, card) {
      const game = openGame(host, card, {
        bar: element('div', {}, 'Nobody found'),
        texts: { intro: 'Somebody hides here.', howTo: 'Find them.', start: 'Seek' },
        controls: [],
        music: 'none',
        begin: () => begin(game),
      });
    },
  }));
  showPoiPopup({ ...spot, id: 'church', type: 'church', siege: false });
  document.querySelector<HTMLElement>('#poi-popup .main-button')?.click();
}

function putAway(): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
}

test.each([
  ['after its last words', () => vi.advanceTimersByTime(2000), '★Caught!'],
  ['when the phone is put away', putAway, '★Caught!'],
  ['when the player leaves', closePoiPopup, undefined],
])('a decided game books its result once: %s', (_, happens, shown) => {
  const book = vi.fn(() => ['Caught!']);
  start((game) => {
    game.decide('win', book);
    game.announceEnd('There!');
  });
  expect([document.querySelector('.game-words')?.textContent, book.mock.calls.length]).toEqual(['There!', 0]);
  happens();
  expect(document.querySelector('.trial-result')?.textContent?.replace('quest.back', '')).toBe(shown);
  vi.advanceTimersByTime(10_000);
  expect(book).toHaveBeenCalledOnce();
});

test('touches on the words over the picture reach the picture', () => {
  start();
  const meant = ['.game-bar', '.game-text'].map((words) => {
    const { x, y, width, height } = document.querySelector(words)?.getBoundingClientRect() ?? new DOMRect();
    return document.elementFromPoint(x + width / 2, y + height / 2)?.closest('.game-stage');
  });
  expect(meant).toEqual([expect.any(Element), expect.any(Element)]);
});
