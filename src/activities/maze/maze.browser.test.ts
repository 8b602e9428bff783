/*
 * Plays whole runs from a church's card by keyboard, under a clock that the tests move, and checks
 * what a run pays and whether the entrance is offered afterwards. Coins, settings and localStorage
 * are shared, so they are set anew before each test. The last two tests go without the card: they
 * command a MazeStage directly and read its camera as time passes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { count } from '../../game/bag/inventory';
import { poiKey } from '../../game/chronicle/key';
import { player } from '../../game/player/player';
import { showPoiPopup } from '../../places/card/card';
import { spot, standAt } from '../../places/testing';
import type { MapPlace } from '../../places/types';
import { wireMapFront } from '../../quests/front/mapfront';
import { wireActivities } from '../activities';
import { liveStage } from '../../stages/live';
import { playByClock } from '../testing';
import { type Direction, DIRECTIONS, hely, type MazeLayout, neighbour, turned, ut } from './grid';
import { chestItem, labirintus, mag } from './labirintus';
import { MazeStage } from './mazestage';
import { CELLA } from './measures';

vi.mock(import('../../foundation/client/auth'), { spy: true });
wireMapFront();
wireActivities();
playByClock();
standAt(spot);

const church: MapPlace = { ...spot, type: 'church', id: 'church', siege: false };
/**
 * Five minutes before midnight, so that a sleep of five minutes carries a run into the next day.
 */
const EVENING = new Date(2026, 4, 9, 23, 55).getTime();
const MINUTE = 60_000;

const find = (selector: string) => document.querySelector<HTMLElement>(`#poi-popup ${selector}`);
const pass = (ms: number) => vi.advanceTimersByTime(ms);

/** The page sleeps for a while, then runs on. */
function sleep(ms: number): void {
  // Setting the clock fires no timers. The 2.5 seconds after it let the 200 ms tick notice the
  // lost time, and then the 1.7 seconds before a lost run's result go by.
  vi.setSystemTime(Date.now() + ms);
  pass(2500);
}

beforeEach(() => {
  localStorage.clear();
  player.setCoins(10);
  CONFIG.maze.itemChance = 1;
  vi.setSystemTime(EVENING);
});

/** Opens the church's card and lights the torch. */
function goDown(): void {
  showPoiPopup(church);
  find('#labirintus-sav-gomb')?.click();
  find('.game-foot .main-button')?.click();
}

function press(key: string): void {
  window.dispatchEvent(new KeyboardEvent('keydown', { key }));
}

/** Walks along the cells by keyboard, and through the door on the second push. Returns the direction at the end. */
function follow(maze: MazeLayout, way: readonly number[], from: Direction): Direction {
  let facing = from;
  for (const [i, cell] of way.slice(1).entries()) {
    const at = way[i] ?? cell;
    const dir = DIRECTIONS.find((each) => neighbour(maze, at, each) === cell) ?? 0;
    // Turns only to the right, so a left turn takes three presses. Each press waits, since of the
    // commands given during a move only the last one counts.
    while (facing !== dir) {
      press('ArrowRight');
      pass(200);
      facing = turned(facing, 1);
    }
    // With the key in hand, the first push opens the door but leaves the player in `a`; the push
    // below takes the step.
    if (at === maze.ajto.a && cell === maze.ajto.b) {
      press('ArrowUp');
      pass(800);
    }
    press('ArrowUp');
    pass(250);
  }
  return facing;
}

/** What the church offers now. */
function offer(): string | undefined {
  showPoiPopup(church);
  return find('#labirintus-sav')?.querySelector('button') ? 'open' : find('#labirintus-sav')?.textContent;
}

test('a chest found without 3D pays once, for the day on which the torch was lit', () => {
  const key = poiKey(church);
  const maze = labirintus(key, player.level);
  const gift = chestItem(mag(key)) ?? '';
  goDown();
  const facing = follow(maze, ut(maze, maze.start, maze.kulcs, maze.ajto) ?? [], maze.startIrany);
  const canvas = find('.maze-stage canvas.stage-canvas') as HTMLCanvasElement;
  canvas.getContext('webgl2')?.getExtension('WEBGL_lose_context')?.loseContext();
  for (let frame = 0; frame < 70; frame++) liveStage()?.update(0.05);
  expect(find('.maze-nostage')).not.toBeNull();
  sleep(5 * MINUTE);
  follow(maze, ut(maze, maze.kulcs, maze.lada) ?? [], facing);
  // The 22 coins are 10 from the outset, 10 from the chest at the lowest tier and 2 for the torch:
  // of a bonus of 5, a share from 0.3 to just under 0.5 rounds to 2.
  expect([player.coins, count(gift)]).toEqual([22, 1]);
  pass(2000);
  expect(find('.trial-result')?.dataset.mark).toBe('★');
  // Midnight has passed, but the win belongs to the day before: today's entrance is open, and it
  // shows as done only once the clock is set back.
  expect(offer()).toBe('open');
  vi.setSystemTime(EVENING);
  expect(offer()).toBe(t('maze.done.sirbolt'));
});

test.each([
  ['burnt out', 10 * MINUTE, '✕'],
  ['left alone', MINUTE, undefined],
])('a torch that was %s closes the entrance for an hour', (_, ms, mark) => {
  // Ten hours earlier, at 13:55, so that the hour of closing ends on the same day.
  vi.setSystemTime(EVENING - 600 * MINUTE);
  goDown();
  sleep(ms);
  expect(find('.trial-result')?.dataset.mark).toBe(mark);
  expect(offer()).toBeUndefined();
  // Both sleeps together make an hour and 5 seconds from the lighting of the torch, just past the
  // closing time.
  sleep(60 * MINUTE - ms);
  expect(offer()).toBe('open');
});

test('the camera ends at the player, however fast commands come', () => {
  const maze = labirintus(poiKey(church), 1);
  const host = document.body.appendChild(element('div'));
  const stage = new MazeStage(host, maze, 'kripta');
  const next = neighbour(maze, maze.start, 0) ?? 0;
  stage.lep(next);
  for (const dir of [3, 2, 3, 0] as const) stage.fordul(dir);
  vi.advanceTimersByTime(80);
  stage.update(0);
  // The player turns from the west to the north, a quarter turn to the right.
  expect(Math.cos(stage.camera.rotation.y)).toBeCloseTo(Math.SQRT1_2);
  stage.koppan(0);
  vi.advanceTimersByTime(200);
  stage.update(0);
  const { position, rotation } = stage.camera;
  const [x, z] = hely(maze, next);
  expect(stage.allapot()).toEqual({ cell: next, dir: 0, mozog: false });
  // Turns can add up to full circles, hence the remainder. Adding 0 makes 0 of −0, which `toEqual`
  // tells apart.
  expect([position.x, position.z, rotation.y % (2 * Math.PI)].map((n) => n + 0)).toEqual([x * CELLA, z * CELLA, 0]);
  stage.dispose();
  host.remove();
});

test.each([
  ['at the end of a blind alley', -1],
  ['in the midst of a way', -2],
])('a chest %s is neither above nor below the picture on the way to it', (_, at) => {
  const maze = labirintus(poiKey(church), 1);
  const way = ut(maze, maze.start, maze.lada) ?? [];
  const [before = 0, lada = 0] = [way.at(at - 1), way.at(at)];
  const host = document.body.appendChild(element('div'));
  const stage = new MazeStage(host, { ...maze, lada }, 'kripta');
  const chest = stage['chest'].group.position;
  // A copy, since `chest` is the live position and would otherwise be compared with itself at the
  // end.
  const place = chest.clone();
  stage.lep(before);
  stage.fordul(DIRECTIONS.find((dir) => neighbour(maze, before, dir) === lada) ?? 0);
  vi.advanceTimersByTime(200);
  stage.lep(lada);
  stage.ladaFel();
  for (let ms = 0; ms < 1500; ms += 50) {
    vi.advanceTimersByTime(50);
    stage.update(0);
    // `project` uses the camera's inverse matrix, which would still be that of an earlier position
    // without this call.
    stage.camera.updateMatrixWorld();
    // Projected heights run from −1 to 1 within the picture, so 0.8 keeps a tenth of its height
    // free at either edge.
    expect(Math.abs(chest.clone().setY(0.55).project(stage.camera).y)).toBeLessThan(0.8);
  }
  expect(chest).toEqual(place);
  stage.dispose();
  host.remove();
});
