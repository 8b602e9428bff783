import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { CONFIG, type QuizQuestion } from '../foundation/config/config';
import { listen } from '../foundation/events';
import { tap } from '../foundation/testing/thumb';
import { player } from '../game/player/player';
import { closePoiPopup, screenLocked, showPoiPopup } from '../places/card/card';
import { registerFront } from '../places/card/screen';
import { spot } from '../places/testing';
import type { MapPlace } from '../places/types';
import { questListScreen } from '../quests/list';
import { quizQuota, type LimitedKind } from '../quests/quota';
import { showNotice } from '../windows/notice/notice';
import { fetchParts } from '../windows/part';
import { wireTrials } from './trials';

wireTrials();
await fetchParts();
registerFront<MapPlace>('map', (place) => ({
  title: 'front',
  render: (_, card) => card.push(questListScreen(place)),
}));

const notices: string[] = [];
listen('kestrine:notice', ({ title = '', lines = [] }) => notices.push([title, ...lines].join(' ')));

let places = 0;
let place: MapPlace;

const press = (selector: string) => document.querySelector<HTMLElement>(`#poi-popup ${selector}`)?.click();
const standing = (kind: LimitedKind = 'quiz') => ({
  coins: player.coins,
  hp: player.hp,
  left: quizQuota(place, kind).left,
  notices: notices.length,
  locked: screenLocked(),
});

/** Opens a trial at a place of its own, with 10 coins and full health. */
function open(n: number): void {
  places += 1;
  place = { ...spot, lat: 47 + places / 100, id: `church${places}`, type: 'church', siege: false };
  showPoiPopup(place);
  press(`.quest:nth-child(${n})`);
}

const question = (q: string): QuizQuestion => ({ q, a: ['right', 'wrong', 'no'], c: 0 });

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout', 'Date'] });
  const bank = Object.fromEntries(
    Object.values(CONFIG.quests.categoryByType).map((category) => [category, ['1', '2', '3'].map(question)]),
  );
  CONFIG.quiz = { en: bank };
  player.setCoins(10);
  player.reset();
  notices.length = 0;
});
afterEach(() => {
  closePoiPopup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function quiz(): Promise<void> {
  open(1);
  await expect.poll(() => document.querySelector('.quiz-answers')).not.toBeNull();
}
const answer = (text: string) =>
  [...document.querySelectorAll<HTMLElement>('.quiz-answers > button')].find((b) => b.textContent === text)?.click();

const full = () => player.max;

test('a quiz is won by its last right answer, and only then', async () => {
  await quiz();
  for (let i = 0; i < 3; i++) {
    answer('right');
    expect(standing('quiz')).toMatchObject({ coins: 10, locked: true });
    press('.main-button');
  }
  expect(standing('quiz')).toEqual({ coins: 14, hp: full(), left: 1, notices: 0, locked: false });
  vi.advanceTimersByTime(120_000);
  expect(standing('quiz')).toMatchObject({ coins: 14, notices: 0 });
});

test('a double tap on “Continue” answers no question unread', async () => {
  await quiz();
  answer('right');
  tap(document.querySelector('.quiz .main-button'));
  tap(document.querySelector('.quiz-answers > :nth-child(2)'));
  expect([document.querySelector('.quiz-answers > .wrong'), screenLocked()]).toEqual([null, true]);
});

test.each([
  ['a wrong answer', () => answer('wrong'), 8, 'riddle.solved'],
  ['a time-out', () => vi.advanceTimersByTime(60_000), 8, 'quest.timeoutNote'],
  // A round that was cut off, for whatever reason, uses up one try, but costs nothing else.
  ['closing the card', () => closePoiPopup(), 10, ''],
])('the penalty for %s in a quiz', async (_, end, coins, reason) => {
  await quiz();
  end();
  vi.advanceTimersByTime(120_000);
  const costs = coins < 10;
  expect(standing('quiz')).toEqual({
    coins,
    hp: full() - (costs ? 2 : 0),
    left: 1,
    notices: costs ? 1 : 0,
    locked: false,
  });
  expect(notices.join()).toContain(reason);
});

test('without a question there is no round', async () => {
  CONFIG.quiz = {};
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('There is no network.')));
  open(1);
  await expect.poll(() => document.querySelector('#poi-screen .buttons')).not.toBeNull();
  expect(standing('quiz')).toMatchObject({ coins: 10, left: 2, locked: false });
  vi.unstubAllGlobals();
});

test('a riddle counts from the choice of its level, takes one answer and leaves the keyboard alone afterwards', async () => {
  open(3);
  expect(standing('riddle')).toMatchObject({ left: 2, locked: false });
  press('.riddle-level');
  expect(standing('riddle')).toMatchObject({ left: 1, locked: true });
  await userEvent.keyboard('00123456{Backspace}');
  expect(document.querySelector('.riddle-answer')?.textContent).toBe('1234');
  await userEvent.keyboard('{Enter}');
  expect(standing('riddle')).toEqual({ coins: 8, hp: full() - 2, left: 1, notices: 1, locked: false });
  const field = document.createElement('input');
  document.body.append(field);
  field.focus();
  await userEvent.keyboard('7');
  expect(field.value).toBe('7');
  field.remove();
});

test('by keyboard, each new question has the focus, and Enter presses the button that it is on', async () => {
  await quiz();
  answer('right');
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement?.textContent).toBe(document.querySelector('.quiz > h3')?.textContent);
  closePoiPopup();

  open(3);
  // Another key in between, or both presses of Enter would count as a double one.
  await userEvent.keyboard('{Tab}');
  document.querySelector<HTMLElement>('.riddle-level')?.focus();
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement?.className).toBe('question');
  await userEvent.keyboard('12');
  document.querySelector<HTMLElement>('.riddle-keys > :nth-child(10)')?.focus();
  await userEvent.keyboard('{Enter}');
  expect(document.querySelector('.riddle-answer')?.textContent).toBe('1');
  expect(screenLocked()).toBe(true);
  (document.activeElement as HTMLElement).blur();
  await userEvent.click(document.querySelector('.riddle-keys > button') as HTMLElement);
  await userEvent.keyboard('{Enter}');
  expect(screenLocked()).toBe(false);
});

type Press = (key: Element | null) => void;
const byThumb: Press = (key) => key?.dispatchEvent(new PointerEvent('pointerdown'));
const byEnter: Press = (key) => key?.dispatchEvent(new MouseEvent('click'));
const byEnterOnPad: Press = (key) =>
  key?.dispatchEvent(Object.defineProperty(new MouseEvent('click'), 'timeStamp', { value: 0 }));
const byNumber: Press = (key) =>
  key && window.dispatchEvent(new KeyboardEvent('keydown', { key: key.getAttribute('aria-keyshortcuts') ?? '' }));

const lit = () => document.querySelector<HTMLElement>('.battle-keys > .lit');

/** Presses the lit key, or another one, until the fight is over. */
function fight(right: boolean, strike = byThumb): void {
  press('.main-button');
  vi.advanceTimersByTime(3000);
  for (let beat = 0; beat < 600 && screenLocked(); beat++) {
    vi.advanceTimersByTime(100);
    const key = lit();
    strike(right ? key : key && document.querySelector('.battle-keys > :not(.lit)'));
  }
}

test.each([
  ['thumb', byThumb],
  ['Enter', byEnter],
  ['Enter on an iPad', byEnterOnPad],
  ['number', byNumber],
])('a battle is won by %s, without a picture of the enemy; it pays at once and tells afterwards', (_, strike) => {
  open(2);
  expect(standing()).toMatchObject({ locked: false });
  fight(true, strike);
  const { coins, ...rest } = standing();
  expect(coins).toBeGreaterThanOrEqual(16);
  expect(rest).toMatchObject({ hp: full(), notices: 0, locked: false });
  expect(document.querySelector('.trial-result')).toBeNull();
  vi.advanceTimersByTime(1500);
  expect(document.querySelectorAll('.trial-result')).toHaveLength(1);
  vi.advanceTimersByTime(10_000);
  expect(document.querySelectorAll('.trial-result')).toHaveLength(1);
  expect(standing().coins).toBe(coins);
});

test('an Enter that is held strikes once', async () => {
  open(2);
  press('.main-button');
  vi.advanceTimersByTime(3600);
  lit()?.focus();
  await userEvent.keyboard('{Enter>5/}');
  expect([lit(), player.hp]).toEqual([null, full()]);
});

test('a lost battle is a death, booked at once and told once the player has seen it', () => {
  open(2);
  fight(false);
  expect(standing()).toMatchObject({ coins: 0, hp: full(), notices: 0 });
  vi.advanceTimersByTime(10_000);
  expect(standing()).toMatchObject({ coins: 0, hp: full(), notices: 1, locked: false });
});

const pressOn = () => byNumber(document.querySelector('.battle-keys > button'));

function putAway(hidden = true): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

test.each([
  ['the page is hidden', 3600, putAway, () => putAway(false)],
  ['the page is hidden since the countdown', 1000, putAway, () => putAway(false)],
  ['a message covers its keys', 3600, showNotice, () => document.getElementById('notice-ok')?.click()],
])('a battle rests while %s, and goes on some time after the return', (_, after, leave, comeBack) => {
  open(2);
  press('.main-button');
  vi.advanceTimersByTime(after);
  leave();
  expect(lit()).toBeNull();
  pressOn();
  vi.advanceTimersByTime(22_200);
  comeBack();
  pressOn();
  vi.advanceTimersByTime(499);
  expect([lit(), player.hp]).toEqual([null, full()]);
  vi.advanceTimersByTime(1);
  expect(lit()).not.toBeNull();
  vi.advanceTimersByTime(1100);
  expect(player.hp).toBeLessThan(full());
});

test('a decided battle doesn’t go on when the player comes back to it', () => {
  open(2);
  fight(true);
  putAway();
  putAway(false);
  vi.advanceTimersByTime(20_000);
  expect(standing()).toMatchObject({ hp: full(), notices: 0 });
});

test('a battle that was left costs the blows taken and goes on nowhere', () => {
  open(2);
  press('.main-button');
  vi.advanceTimersByTime(3600);
  document.querySelector('.battle-keys > :not(.lit)')?.dispatchEvent(new PointerEvent('pointerdown'));
  const { hp } = standing();
  expect(hp).toBeLessThan(full());
  closePoiPopup();
  vi.advanceTimersByTime(20_000);
  expect(standing()).toMatchObject({ coins: 10, hp, notices: 0, locked: false });
});
