import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { today } from '../../foundation/day';
import { announce } from '../../foundation/events';
import type { MissionKind } from '../../game/missions/kinds';
import { accept, active } from '../../game/missions/mission';
import type { ActiveMission } from '../../game/missions/state';
import { clear } from '../../game/missions/store';
import { player } from '../../game/player/player';
import { Projection } from '../../map/earth/geo';
import { closePoiPopup, showPoiPopup } from '../../places/card/card';
import { spot } from '../../places/testing';
import type { BoardPlace } from '../../places/types';
import { missionGame, missionGames } from '../../quests/catalogue';
import { endMissionGame } from '../../quests/missionend';
import { setViewer, type Viewer } from '../../view/live';
import { fetchParts, lazyPart as later } from '../../windows/part';
import { flash } from '../../windows/status';
import { wireMissions } from './boards';

vi.mock(import('../../foundation/client/auth'), async (original) => ({
  ...(await original()),
  isLoggedIn: () => true,
}));
vi.mock(import('../../sync/sync'), async (original) => ({ ...(await original()), push: async () => true }));

const board: BoardPlace = { ...spot, type: 'board', key: 'b|19,47', cat: 'poi/pub' };
const at = { x: 0, z: 0 };

const part = (selector: string) => document.querySelector<HTMLElement>(selector);
const shown = (selector: string) => part(selector)?.checkVisibility() ?? false;
const press = (selector: string) => part(selector)?.click();

function take(kind: MissionKind, n = 1): void {
  const offer = { id: `${board.key}|${today()}|${kind}`, kind, n, type: 'castle', coins: 12, xp: 30 };
  expect(accept(offer, board)).toEqual({ ok: true });
}

beforeAll(() => {
  vi.useFakeTimers();
  const cam = { stopFollow: vi.fn(), setView: vi.fn(), targetZoom: 17 };
  const map = {
    scene: { marker: { position: at } },
    proj: new Projection(47, 19),
    cam,
    tiles: { requestUpdate: vi.fn() },
  };
  setViewer(map as unknown as Viewer);
  wireMissions();
});
beforeEach(() => {
  at.x = 0;
  player.setElixir(10);
});
afterEach(() => {
  press('#notice-ok');
  closePoiPopup();
  clear();
});
afterAll(() => void vi.useRealTimers());

const win = (more: object) => () => {
  const place = { key: 'k', type: 'castle', name: '', lon: 19, lat: 47 };
  const detail = {
    key: 'k',
    kind: 'quiz' as const,
    owner: null,
    mine: false,
    claimed: false,
    firstOfType: false,
    place,
  };
  announce('kestrine:won', { ...detail, ...more });
};
const signal = (esemeny: 'forage' | 'treasure' | 'sell' | 'guard' | 'tour', n?: number) => () =>
  announce('kestrine:misszio', { esemeny, ...(n && { n }) });

test.each<[MissionKind, n: number, happens: () => void]>([
  ['win', 2, win({})],
  ['battle', 2, win({ kind: 'battle' })],
  ['quizPerfect', 2, win({})],
  ['riddle', 2, win({ kind: 'riddle' })],
  ['type', 2, win({})],
  ['claim', 2, win({ claimed: true })],
  ['siege', 2, win({ owner: 'Anna' })],
  ['newType', 2, win({ firstOfType: true })],
  ['forage', 2, signal('forage', 1)],
  ['treasure', 2, signal('treasure')],
  ['sell', 6, signal('sell', 3)],
  ['guard', 2, signal('guard')],
  ['tour', 2, signal('tour')],
])('%s: the badge follows, and the end is paid at once and told in a quiet moment', (kind, n, happens) => {
  const before = { coins: player.coins, xp: player.xp };
  take(kind, n);
  expect(part('#mission-badge')?.textContent).toBe(`0/${n}`);
  happens();
  expect([shown('#mission-badge'), part('#mission-badge')?.textContent]).toEqual([true, `${n / 2}/${n}`]);
  showPoiPopup(board);
  happens();
  expect([player.coins - before.coins, player.xp - before.xp, shown('#mission-badge')]).toEqual([12, 30, false]);
  vi.advanceTimersByTime(5000);
  expect(shown('#notice-popup')).toBe(false);
  closePoiPopup();
  vi.advanceTimersByTime(5000);
  expect(part('#notice-popup h2')?.textContent).toBe('mission.doneTitle');
});

test.each<[string, metres: number, change: () => void, taken: boolean, paid: number]>([
  ['before the board it costs nothing', 50, () => undefined, true, 0],
  ['from afar it costs the way', 1200, () => undefined, true, 4],
  ['without the elixir it isn’t even asked', 4000, () => undefined, false, 0],
  ['what was spent since the question counts', 1200, () => player.setElixir(3), false, 0],
  ['a mission that was taken meanwhile costs nothing', 1200, () => take('guard'), true, 0],
])('taking a mission: %s', (_, metres, change, taken, paid) => {
  at.x = metres;
  showPoiPopup(board);
  press('.board-take');
  change();
  const before = player.elixir;
  press('#notice-action');
  expect([active() !== null, before - player.elixir]).toEqual([taken, paid]);
});

test('the message of a taken mission hides when its game starts, others stay', () => {
  showPoiPopup(board);
  press('#board-offers > :last-child .board-take');
  expect(part('#place-name')?.textContent).toBe('mission.taken');
  announce('kestrine:battle', { on: true });
  expect(shown('#place-name')).toBe(false);
  flash('No network');
  announce('kestrine:battle', { on: true });
  expect(shown('#place-name')).toBe(true);
});

test('a mission’s game begins on the board, and again from the panel, wherever the player is', async () => {
  const dice = missionGame('mission.title', (host, _, { kind }, inside) => host.append(`${kind} in ${inside}`));
  missionGames.set(
    'dice',
    later(async () => dice),
  );
  await fetchParts();
  at.x = 5000;
  take('dice');
  press('#mission-badge');
  press('#notice-action');
  expect(part('#poi-screen')?.textContent).toBe('dice in pub');
  press('#poi-back');
  press('#mission-resume');
  expect(part('#poi-screen')?.textContent).toBe('dice in pub');
});

test('a lost game ends its own mission, and none that another device took meanwhile', () => {
  take('dice');
  const dice = active() as ActiveMission;
  clear();
  take('guard');
  expect([endMissionGame('dice', dice, false), active()?.kind]).toEqual([[], 'guard']);
  clear();
  take('dice');
  expect(endMissionGame('dice', dice, false)).toEqual(['dice.failedNote']);
  expect([active(), shown('#mission-badge')]).toEqual([null, false]);
});
