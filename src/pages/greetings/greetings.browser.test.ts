import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { announce } from '../../foundation/events';
import { player } from '../../game/player/player';
import { closePoiPopup, showPoiPopup } from '../../places/card/card';
import { type CardContext, registerFront } from '../../places/card/screen';
import { spot } from '../../places/testing';
import { sfx } from '../../stages/sound/audio';
import { doors } from '../../windows/doors';
import { wireNotice } from '../../windows/notice/notice';
import { wireGreetings } from './greetings';

const server = vi.hoisted(() => ({ isThere: true, isAsked: false }));
vi.mock(import('../../foundation/client/auth'), async (original) => ({
  ...(await original()),
  isLoggedIn: () => true,
  online: () => server.isThere,
}));
vi.mock(import('../../sync/sync'), async (original) => ({
  ...(await original()),
  settled: () => true,
  isAskingServer: () => server.isAsked,
  hasAccountState: () => true,
}));
vi.mock(import('../../stages/sound/audio'), { spy: true });

const HOUR_MS = 3_600_000;
const notice = () => document.getElementById('notice-popup');
const ceremony = () => document.getElementById('rang-popup');

/** Says which notice opened within a few seconds, and closes it. */
function greeting(): string | undefined {
  vi.advanceTimersByTime(5000);
  const title = notice()?.hidden === false ? notice()?.querySelector('h2')?.textContent : undefined;
  document.getElementById('notice-ok')?.click();
  return title;
}

/** The player puts the phone away and takes it out again. */
function comeBack(): void {
  const state = vi.spyOn(document, 'visibilityState', 'get');
  for (const seen of ['hidden', 'visible'] as const) {
    state.mockReturnValue(seen);
    document.dispatchEvent(new Event('visibilitychange'));
  }
}

beforeAll(() => {
  localStorage.setItem('kestrine.safety', '2026-03-01');
  vi.useFakeTimers({ now: Date.parse('2026-03-01T22:00:00Z') });
  wireNotice();
  wireGreetings();
});
beforeEach(() => vi.mocked(sfx).mockClear());
afterAll(() => {
  vi.useRealTimers();
  localStorage.clear();
});

test('the daily gift greets once, and again a player who comes back on another day', () => {
  const before = player.coins;
  expect([greeting(), greeting()]).toEqual(['daily.title', undefined]);
  vi.advanceTimersByTime(4 * HOUR_MS);
  // Midnight has passed, but the player never left.
  expect(greeting()).toBeUndefined();
  comeBack();
  // The gift waits while the server is asked whether another device has taken it, but not for a server out of reach.
  server.isAsked = true;
  expect(greeting()).toBeUndefined();
  server.isThere = false;
  expect(greeting()).toBeUndefined();
  server.isAsked = false;
  // The card stays open: the player may have paid for the journey to its place.
  showPoiPopup({ ...spot, id: 'church', type: 'church', siege: false });
  expect([greeting(), greeting()]).toEqual(['daily.title', undefined]);
  expect(document.getElementById('poi-popup')?.hidden).toBe(false);
  closePoiPopup();
  expect(player.coins).toBe(before + 5 + 6);
});

const played = (end: (card: CardContext) => void) => () => {
  registerFront('map', () => ({
    title: 'Church',
    render(_, card) {
      card.run.lock('trial');
      card.run.unlock();
      end(card);
    },
  }));
  showPoiPopup({ ...spot, id: 'church', type: 'church', siege: false });
};

const slowly = () => new Promise<void>((resolve) => void setTimeout(resolve, 1750));

const won = (celebrate: () => Promise<void>) => () => {
  doors.celebrateClaim = celebrate;
  announce('kestrine:notice', { title: 'Won', unnep: spot });
};

test.each<[string, () => void, (string | undefined)[]]>([
  [
    'the news of a death',
    played(({ run }) =>
      run.after(
        1800,
        run.guarantee(() => announce('kestrine:notice', { title: 'Fallen' })),
      ),
    ),
    ['Fallen', 'daily.title'],
  ],
  ['the result of a game', played(() => void setTimeout(closePoiPopup, 9000)), [undefined, 'daily.title']],
  ['the celebration of a place just won', won(slowly), ['Won', 'daily.title']],
  ['a failed celebration', won(() => Promise.reject(new Error('no pin'))), ['Won', 'daily.title']],
])('the daily gift waits for %s, and no longer', async (_, happens, told) => {
  vi.setSystemTime(Date.now() + 24 * HOUR_MS);
  comeBack();
  happens();
  const heard: (string | undefined)[] = [];
  for (const __ of told) {
    await vi.advanceTimersByTimeAsync(3000);
    heard.push(greeting());
  }
  expect(heard).toEqual(told);
});

/** Reaches two ranks at once, and waits until the ceremony has opened. */
function rise(): void {
  announce('kestrine:rang', { level: 3, rank: 'rank.wanderer', gift: 40 });
  announce('kestrine:rang', { level: 7, rank: 'rank.pilgrim', gift: 60 });
  vi.advanceTimersByTime(1000);
}

function leave(): void {
  ceremony()?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  vi.advanceTimersByTime(5000);
}

test('ranks reached together are one ceremony, which sounds unless the player leaves at once', () => {
  rise();
  expect(ceremony()?.querySelector('h2')?.textContent).toBe('rank.pilgrim');
  leave();
  expect([ceremony(), vi.mocked(sfx).mock.calls]).toEqual([null, []]);
  rise();
  vi.advanceTimersByTime(500);
  leave();
  expect([ceremony(), vi.mocked(sfx).mock.calls]).toEqual([null, [['rang']]]);
});

test('a rank reached with a place waits until its pin has celebrated and the news was read', async () => {
  won(slowly)();
  rise();
  await vi.advanceTimersByTimeAsync(1000);
  expect([ceremony(), greeting()]).toEqual([null, 'Won']);
  vi.advanceTimersByTime(1000);
  expect(ceremony()?.querySelector('h2')?.textContent).toBe('rank.pilgrim');
  leave();
});
