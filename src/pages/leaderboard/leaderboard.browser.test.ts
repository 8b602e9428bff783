import { beforeEach, expect, test, vi } from 'vitest';
import type { LeaderboardAnswer } from '../../foundation/client/wire';
import { showPage } from '../page';
import { showLeaderboard } from './leaderboard';

type Answer = LeaderboardAnswer | { nemKesz: true } | null;

const server = vi.hoisted(() => ({ answer: (): Promise<unknown> => Promise.resolve(null), on: ['hu'], here: 'hu' }));
vi.mock('../../foundation/client/api', async (original) => ({
  ...(await original<object>()),
  leaderboard: () => server.answer(),
}));
vi.mock('../../foundation/client/gamestate', () => ({
  leaderboardOn: (code?: string) => (code ? server.on.includes(code) : server.on.length > 0),
  noteLeaderboard: vi.fn(),
}));
vi.mock('../../maps/here', () => ({ ittOrszag: () => server.here }));

const row = (rank: number, name: string, me = false) => ({ rank, name, n: 20 - rank, me });
const answer = { country: 'hu', players: 20, places: 99, top: [row(1, '<b>Ilka</b> & Co'), row(2, 'Bors')] };

const page = () => document.getElementById('profile-body');
const entries = () => Array.from(document.querySelectorAll('.ranking li'), (entry) => entry.textContent);

beforeEach(() => void Object.assign(server, { on: ['hu'], here: 'hu' }));

test('names show as they were typed, and the player’s own place below the best', async () => {
  server.answer = () => Promise.resolve({ ...answer, me: row(14, 'Demo') });
  await showLeaderboard();
  expect(entries()).toEqual(['1.<b>Ilka</b> & Co19', '2.Bors18', '14.Demo rank.you6']);
  server.answer = () => Promise.resolve({ ...answer, top: [row(1, 'Demo', true)], me: row(1, 'Demo') });
  await showLeaderboard();
  expect(entries()).toEqual(['1.Demo rank.you19']);
});

test.each<[string, Answer, string[], string]>([
  ['rank.offline', null, ['hu'], 'hu'],
  ['rank.notReady', { nemKesz: true }, ['hu'], 'hu'],
  ['rank.disabled', null, ['at'], 'hu'],
  ['rank.disabled', { ...answer, disabled: true }, ['hu'], 'hu'],
  ['rank.noCountry', answer, ['hu'], ''],
  ['rank.disabled', answer, [], ''],
])('%s instead of a list', async (told, given, on, here) => {
  Object.assign(server, { answer: () => Promise.resolve(given), on, here });
  await showLeaderboard();
  expect(page()?.textContent).toBe(told);
});

test('an answer that comes after the player went on changes nothing', async () => {
  server.answer = async () => {
    await expect.poll(() => page()?.textContent).toBe('Bread');
    return answer;
  };
  const shown = showLeaderboard();
  await expect.poll(() => page()?.textContent).toBe('rank.loading');
  showPage('Bag', 'Bread');
  await shown;
  expect(page()?.textContent).toBe('Bread');
});
