import { afterEach, expect, test, vi } from 'vitest';
import { accept, currentUser } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { type Answer, fakeServer } from '../../foundation/testing/fakeserver';
import { player } from '../../game/player/player';
import { idle, start } from '../../sync/sync';
import { doLogout } from './welcome';

afterEach(() => void vi.useRealTimers());

function signIn(): Promise<void> {
  const tokens = { access_token: 'a', refresh_token: 'r' };
  accept({ status: 200, data: { tokens, user: { id: 'ilka', name: 'Ilka' } } });
  announce('kestrine:auth');
  return idle();
}

test('signing out saves the game first, but a silent server or a closing page can’t stop it', async () => {
  CONFIG.api.baseUrl = 'https://game.example';
  const silence = new Promise<Answer>(() => undefined);
  let isSilent = false;
  const sent = fakeServer(({ body }) => (isSilent ? silence : [200, { ...(body as object) }]));
  start();
  await signIn();
  player.addCoins(90);
  sent.length = 0;
  await doLogout();
  expect(sent.map(({ method, url }) => `${method} ${new URL(url).pathname}`)).toEqual(
    expect.arrayContaining(['PUT /me/progress', 'POST /auth/logout']),
  );
  expect(sent[0]?.body).toMatchObject({ coins: player.coins });

  await signIn();
  isSilent = true;
  vi.useFakeTimers();
  void doLogout();
  await vi.advanceTimersByTimeAsync(1000);
  expect(currentUser()?.id).toBe('ilka');
  await vi.advanceTimersByTimeAsync(4000);
  expect(currentUser()).toBeNull();

  isSilent = false;
  await signIn();
  isSilent = true;
  void doLogout();
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);
  expect(currentUser()).toBeNull();
});
