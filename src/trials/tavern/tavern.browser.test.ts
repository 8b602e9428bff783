import { Mesh, type Object3D, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { today } from '../../foundation/day';
import { listen } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import type { GameKind } from '../../game/missions/kinds';
import type { ActiveMission } from '../../game/missions/state';
import { load, save } from '../../game/missions/store';
import { closePoiPopup, showPoiPopup } from '../../places/card/card';
import { registerFront } from '../../places/card/screen';
import { spot } from '../../places/testing';
import { diceGame } from '../dice/dice';
import { DiceStage } from '../dice/kocka3d';
import { cardPicture } from '../makao/hand';
import { kod, lapKodbol, pakli } from '../makao/kartya';
import { CardStage } from '../makao/kartya3d';
import { type MakaoState, szabaly, uj } from '../makao/makao';
import { makaoGame } from '../makao/makaoscreen';

const games = { dice: diceGame, makao: makaoGame };

const told: string[] = [];
listen('kestrine:misszio', ({ esemeny }) => told.push(esemeny));

const board = { key: 'inn', name: 'Inn', cat: 'poi/pub', lon: 19, lat: 47 };

const missionOf = (kind: GameKind): ActiveMission => ({
  id: `inn|${today()}|${kind}`,
  kind,
  n: 1,
  type: null,
  have: 0,
  coins: 7,
  xp: 25,
  board,
  at: Date.now(),
});

/** Opens the game that the player took on at a board. If it isn't `taken` any more, its day is over. */
function open(kind: keyof typeof games, taken = true): void {
  const mission = missionOf(kind);
  save({ ...load(), active: taken ? mission : null });
  let isNew = true;
  registerFront('map', () => ({
    title: 'board',
    render(_, card) {
      if (isNew) card.push(games[kind](mission, 'pub'), true);
      isNew = false;
    },
  }));
  showPoiPopup({ ...spot, id: 'inn', type: 'church', siege: false });
}

const find = (selector: string) => document.querySelector<HTMLElement>(`#poi-popup ${selector}`);
const result = () => find('.trial-result')?.dataset.mark;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Presses the first of the buttons as soon as there is one. */
async function press(): Promise<void> {
  while (!find('.game-foot .buttons > button')) await pass(100);
  find('.game-foot .buttons > button')?.click();
}

beforeEach(() => {
  localStorage.clear();
  told.length = 0;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
});
afterEach(() => {
  closePoiPopup();
  vi.restoreAllMocks();
  vi.useRealTimers();
  Object.assign(CONFIG.enemies.dice, { forcedRolls: null });
});

/** Starts a duel and keeps every roll until its last round is decided. */
async function playDuel(...rolls: number[]): Promise<void> {
  Object.assign(CONFIG.enemies.dice, { forcedRolls: rolls });
  open('dice');
  await press();
  for (let round = 0; round < rolls.length / 4; round++) {
    if (round > 0) await press();
    await press();
    await press();
  }
  while (!find('.game-words > strong')) await pass(50);
}

const WIN = [6, 6, 2, 2, 6, 5, 3, 3];

test('a duel is paid with its result, or as soon as nobody sees the page', async () => {
  await playDuel(...WIN);
  await pass(1300);
  expect([told, result()]).toEqual([[], undefined]);
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  expect([told, result()]).toEqual([['dice'], '★']);
  await pass(5000);
  expect(told).toEqual(['dice']);
});

test('a duel that was cut off after its last round ends with its result when it is opened again', async () => {
  await playDuel(...WIN);
  const kept = localStorage.getItem('kestrine.dice') ?? '';
  closePoiPopup();
  expect(told).toEqual([]);
  expect(JSON.parse(kept)).toMatchObject({ en: 2, ellen: 0 });
  open('dice');
  expect([told, result(), localStorage.getItem('kestrine.dice')]).toEqual([['dice'], '★', null]);
});

test.each([
  ['the own', undefined, 1],
  ['another account’s', 'somebody', 0],
])('%s stored duel (user %s): %d won', (_, user, won) => {
  localStorage.setItem('kestrine.dice', JSON.stringify({ id: missionOf('dice').id, user, en: 1, ellen: 0 }));
  open('dice');
  expect(document.querySelectorAll('.table-score .won')).toHaveLength(won);
});

test('the key that starts a duel rolls the dice, too', async () => {
  open('dice');
  find('.main-button')?.focus();
  await press();
  while (!find('.table-pad > button')) await pass(100);
  expect(document.activeElement?.textContent).toBe('dice.roll');
});

/** Stores a game that a card has just decided. */
function storeGame(winner: 'en' | 'ellen'): void {
  const st = { ...uj(szabaly()), vege: winner };
  localStorage.setItem('kestrine.makao', JSON.stringify({ id: missionOf('makao').id, st }));
}

test.each([
  ['en', true, 'makao', '★'],
  ['en', false, 'makao', '★'],
  ['ellen', true, 'makaoFail', '✕'],
] as const)('a stored card game won by %s, its mission taken: %s', (winner, taken, event, mark) => {
  storeGame(winner);
  open('makao', taken);
  expect([told, result(), localStorage.getItem('kestrine.makao')]).toEqual([[event], mark, null]);
  expect(document.querySelectorAll('.gains > li')).toHaveLength(taken ? 1 : 0);
});

const cards = (codes: string) => codes.split(' ').flatMap((code) => lapKodbol(code) ?? []);

/** Goes on with a game whose player holds these cards; a queen of spades lies on top. */
async function resume(hand: string, buntetes = 0): Promise<MakaoState> {
  const known = cards(`${hand} QS`).map(kod);
  const rest = pakli(() => 0).filter((card) => !known.includes(kod(card)));
  const ellen = rest.splice(0, 4);
  const st = { ...uj(szabaly()), en: cards(hand), ellen, dobott: cards('QS'), pakli: rest, buntetes };
  localStorage.setItem('kestrine.makao', JSON.stringify({ id: missionOf('makao').id, st }));
  open('makao');
  await press();
  while (!find('.hand .fits, .hand .dim')) await pass(100);
  return st;
}

test('a card game goes on with the same cards, and a tap plays one', async () => {
  const st = await resume('AS 5S 6S 7S 8S');
  expect(document.querySelectorAll('.hand .fits')).toHaveLength(5);
  // The stage covers the picture, but screen readers still find it.
  expect(find('.has-model > .top-card > img')?.checkVisibility()).toBe(true);
  find('.hand .fits')?.click();
  await pass(0);
  const kept = JSON.parse(localStorage.getItem('kestrine.makao') ?? '') as { st: typeof st };
  expect(kept.st).toEqual({ ...st, en: st.en.slice(1), dobott: [...st.dobott, st.en[0]] });
});

test.each([
  ['one fits', '5S 4H', 0, 2],
  ['a two answers the twos', '2H 4H', 2, 2],
  ['none fits', '5H 4H', 0, 1],
])('two cards left, and %s: %s with %d to draw has %d buttons', async (_, hand, buntetes, buttons) => {
  await resume(hand, buntetes);
  expect(document.querySelectorAll('.table-pad > button')).toHaveLength(buttons);
});

test('the table keeps its size, and each card can be tapped, however many the player holds', async () => {
  const heights = new Set<number | undefined>();
  const all = pakli(() => 0).map(kod);
  for (const n of [2, 8, 15]) {
    await resume(all.slice(0, n).join(' '), 2);
    heights.add(find('.game-stage')?.clientHeight);
    const held = [...document.querySelectorAll('.hand .card')];
    for (const motion of held.flatMap((card) => card.getAnimations())) motion.finish();
    const hit = held.map((card) => {
      const { left, top } = card.getBoundingClientRect();
      return document.elementFromPoint(left + 14, top + 20)?.closest('.card');
    });
    expect(hit).toEqual(held);
    closePoiPopup();
  }
  expect(heights.size).toBe(1);
});

test('a card whose file can’t be had is painted', async () => {
  const picture = cardPicture({ r: 'A', s: 'S' });
  picture.dispatchEvent(new Event('error'));
  while (!picture.src.startsWith('data:image')) await pass(10);
});

const SIDES = [
  [3, 1, 0, 0],
  [4, -1, 0, 0],
  [1, 0, 1, 0],
  [6, 0, -1, 0],
  [2, 0, 0, 1],
  [5, 0, 0, -1],
] as const;

/** The value on the upper side of a die. */
const upper = ({ quaternion }: Object3D) =>
  SIDES.find(([, x, y, z]) => new Vector3(x, y, z).applyQuaternion(quaternion).y > 0.999)?.[0];

test('every die comes to rest on the value that was rolled', () => {
  const host = element('div');
  document.body.append(host);
  const stage = new DiceStage(host);
  const dice = stage.scene.children
    .filter((thing) => thing instanceof Mesh && Array.isArray(thing.material))
    .slice(0, 2);
  let now = performance.now();
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  for (const values of [
    [1, 2],
    [3, 4],
    [5, 6],
  ]) {
    now += stage.dobEn(values) - 10;
    stage.update(0.1);
    expect(stage.mozog()).toBe(true);
    now += 10;
    stage.update(0.1);
    expect([stage.mozog(), dice.map(upper)]).toEqual([false, values]);
  }
  expect([stage.dobEn([1, 1], [0]), stage.dobEn([1, 1], []), stage.ujraEllen([1, 1], [])]).toEqual([900, 0, 0]);
  stage.dispose();
  host.remove();
});

test('the whole deck is shuffled, though the last gathered card lands as it begins', () => {
  const host = element('div');
  document.body.append(host);
  const stage = new CardStage(host);
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  for (const card of cards('2S 3S 4S')) stage.dob('en', card);
  now.mockReturnValue(stage.visszaszed(2));
  stage.kever();
  stage.update(0);
  expect(stage.allapot().pakli).toBe(14);
  stage.dispose();
  host.remove();
});
