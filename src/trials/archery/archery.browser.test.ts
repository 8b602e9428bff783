import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { active, accept, drop } from '../../game/missions/mission';
import type { ActiveMission } from '../../game/missions/state';
import { clear } from '../../game/missions/store';
import { closePoiPopup, screenLocked, showPoiPopup } from '../../places/card/card';
import { registerFront } from '../../places/card/screen';
import { spot } from '../../places/testing';
import { showNotice } from '../../windows/notice/notice';
import { chaseGame } from '../chase/chase';
import { score, type TargetHit } from '../target/score';
import { targetGame } from '../target/target';
import { TargetStage } from '../target/targetstage';

const games = { chase: chaseGame, target: targetGame };

const signals: string[] = [];
listen('kestrine:misszio', ({ esemeny }) => signals.push(esemeny));

const shoot = () =>
  document.querySelector('.bow')?.dispatchEvent(new PointerEvent('pointerdown', { cancelable: true }));
const pressSpace = () => document.body.dispatchEvent(new KeyboardEvent('keydown', { key: ' ', bubbles: true }));
const quiver = () => document.querySelector('.bow > b')?.textContent;
const aims = () => document.querySelector('.crosshair.shown') !== null;
const onMark = () => document.querySelector('.crosshair.shown.on-mark') !== null;
const result = () => document.querySelector('.trial-result')?.textContent ?? '';

/** Opens a board's game on a device that can't draw in 3D. */
function open(kind: keyof typeof games): void {
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null);
  const board = { key: 'b', name: '', cat: 'poi/pub', lon: 17, lat: 47 };
  accept({ id: `${kind}|1`, kind, n: 1, coins: 9, xp: 25, points: 1, model: 'bandit' }, board);
  const mission = active() as ActiveMission;
  registerFront('board', () => games[kind](mission, 'pub'));
  showPoiPopup({ ...spot, ...board, type: 'board' });
}

async function start(kind: keyof typeof games): Promise<void> {
  open(kind);
  document.querySelector<HTMLElement>('#poi-popup .game .main-button')?.click();
  expect(screenLocked()).toBe(true);
  shoot();
  vi.advanceTimersByTime(1000 * CONFIG.enemies.chase.countdown);
  await vi.waitFor(() => expect(aims()).toBe(true), 20_000);
}

beforeEach(() => {
  vi.useFakeTimers();
  signals.length = 0;
  clear();
});
afterEach(() => {
  closePoiPopup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Shoots whenever the crosshair shows a hit, until the game is decided. */
function hunt(): void {
  for (let frame = 0; frame < 8000 && screenLocked(); frame++) {
    vi.advanceTimersByTime(16);
    if (onMark()) shoot();
  }
}

test('a chase without 3D is won by hits, paid at once, and told once', async () => {
  await start('chase');
  hunt();
  expect(signals).toEqual(['chase']);
  vi.advanceTimersByTime(5000);
  expect(document.querySelectorAll('.trial-result')).toHaveLength(1);
  expect(result()).toContain('mission.reward');
});

test('a runner that nobody hits escapes when the time is up', async () => {
  await start('chase');
  vi.advanceTimersByTime(1000 * CONFIG.enemies.chase.seconds);
  expect([signals, screenLocked()]).toEqual([['chaseFail'], false]);
  vi.advanceTimersByTime(5000);
  expect(result()).toContain('chase.failedNote');
});

test('ten arrows off the board lose the target', async () => {
  await start('target');
  for (let frame = 0; frame < 8000 && screenLocked(); frame++) {
    vi.advanceTimersByTime(16);
    if (aims() && !onMark()) shoot();
  }
  expect(signals).toEqual(['targetFail']);
});

test('a win promises nothing once its mission has lapsed', async () => {
  await start('target');
  drop();
  hunt();
  vi.advanceTimersByTime(5000);
  expect(result()).toMatch(/^★target.wonquest/);
});

test('a win counts at once, whatever becomes of the page', async () => {
  await start('target');
  hunt();
  closePoiPopup();
  expect(signals).toEqual(['target']);
});

test('where no crosshair shows, no arrow flies', async () => {
  await start('target');
  document.querySelector('.flat-face')?.remove();
  vi.advanceTimersByTime(50);
  expect(aims()).toBe(false);
  for (let i = 0; i < 12; i++) {
    shoot();
    vi.advanceTimersByTime(900);
  }
  expect([signals, quiver()]).toEqual([[], '×10']);
});

test('a key shoots wherever the focus is, but not under a message', async () => {
  await start('target');
  const close = showNotice({ keepPoi: true });
  pressSpace();
  close();
  expect(quiver()).toBe('×10');
  pressSpace();
  expect(quiver()).toBe('×9');
});

/** The colour in which a field is painted. The ring with the numbers is of dark wood. */
function colourOf({ kind, sector }: TargetHit): string {
  if (kind === 'bull') return 'green';
  if (kind === 'bullseye' || kind === 'triple' || kind === 'double') return sector === 1 ? 'green' : 'red';
  return sector === 1 ? 'light' : 'dark';
}

function seen([r = 0, g = 0, b = 0]: Uint8ClampedArray): string {
  if (Math.min(r, g, b) > 110) return 'light';
  if (r > 1.7 * g && r > 70) return 'red';
  return g > 1.25 * r && g > 50 ? 'green' : 'dark';
}

test.each([
  ['wide', 900, 320],
  ['tall', 360, 700],
])('in a %s box a shot counts as the field that is drawn there', async (_, width, height) => {
  vi.useRealTimers();
  const box = document.createElement('div');
  Object.assign(box.style, { position: 'fixed', inset: '0', width: `${width}px`, height: `${height}px` });
  document.body.append(box);
  const stage = new TargetStage(box, { variant: 0 });
  stage.szembol();
  const board = () => {
    stage.update(0.01);
    return stage.board();
  };
  await expect.poll(board).toBeDefined();
  stage.update(0.01);
  const picture = box.querySelector('canvas') as HTMLCanvasElement;
  const pen = new OffscreenCanvas(picture.width, picture.height).getContext('2d') as OffscreenCanvasRenderingContext2D;
  pen.drawImage(picture, 0, 0);
  const sharpness = picture.width / width;
  const { x, y, rx, ry } = stage.board() as NonNullable<ReturnType<TargetStage['board']>>;
  const { bull, outer, tripleIn, tripleOut, doubleIn } = CONFIG.enemies.target.rings;
  const wrong: string[] = [];
  for (const degrees of [-6, 0, 6, 12, 18]) {
    for (const edge of [bull, outer, tripleIn, tripleOut, doubleIn, 1]) {
      for (const r of [edge - 0.025, edge + 0.025]) {
        const [nx, ny] = [r * Math.sin((degrees * Math.PI) / 180), r * Math.cos((degrees * Math.PI) / 180)];
        const point = [(x + nx * rx) * sharpness, (y - ny * ry) * sharpness].map(Math.round) as [number, number];
        const [is, shows] = [colourOf(score(nx, ny)), seen(pen.getImageData(...point, 1, 1).data)];
        if (is !== shows) wrong.push(`${r.toFixed(3)} at ${degrees}°: ${is}, drawn ${shows}`);
      }
    }
  }
  expect(wrong).toEqual([]);
  stage.dispose();
  box.remove();
});
