import { expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { player } from '../../game/player/player';
import { showPoiPopup } from '../../places/card/card';
import { spot, standAt } from '../../places/testing';
import type { MapPlace } from '../../places/types';
import { wireMapFront } from '../../quests/front/mapfront';
import { wireBlessing } from './blessing';

const call = vi.hoisted(() => vi.fn());
vi.mock('../../foundation/client/api', async (original) => ({ ...(await original<object>()), call }));
vi.mock('../../foundation/client/auth', async (original) => ({
  ...(await original<object>()),
  currentUser: () => ({ id: '7', name: 'Anna' }),
}));
vi.mock('../../sync/sync', async (original) => ({ ...(await original<object>()), hasAccountState: () => true }));

wireMapFront();
wireBlessing();
standAt(spot);

const church: MapPlace = { ...spot, type: 'church', id: 'church', siege: false };

test('one blessing is requested at a time, again if no answer came, and paid in one tab only', async () => {
  CONFIG.sundayBlessing.now = '2025-06-01T09:30:00';
  player.setCoins(10);
  const waiting: ((answer: unknown) => void)[] = [];
  call.mockImplementation(() => new Promise((resolve) => waiting.push(resolve)));

  showPoiPopup(church);
  showPoiPopup({ ...church, id: 'cathedral' });
  expect(call).toHaveBeenCalledOnce();
  waiting.pop()?.(null);
  await new Promise((done) => setTimeout(done));
  expect(player.coins).toBe(10);

  showPoiPopup(church);
  expect(call).toHaveBeenCalledTimes(2);
  // With the same id, so that the server repeats a blessing whose answer got lost.
  expect(call.mock.calls[1]).toEqual(call.mock.calls[0]);
  waiting.pop()?.({ status: 200, data: { ok: true, coins: 45 } });
  await expect.poll(() => player.coins).toBe(55);
  expect(document.getElementById('vasarnap-sav')).not.toBeNull();
  showPoiPopup(church);
  expect(call).toHaveBeenCalledTimes(2);

  CONFIG.sundayBlessing.now = '2025-06-08T09:30:00';
  showPoiPopup(church);
  localStorage.setItem('kestrine.sunday', '{"7":"2025-06-08"}');
  waiting.pop()?.({ status: 200, data: { ok: true, coins: 45 } });
  // Another tab has received today's blessing meanwhile, so this one must add no gold.
  await expect.poll(() => document.getElementById('vasarnap-sav')).not.toBeNull();
  expect(player.coins).toBe(55);
});
