import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../testing/fakestore';

beforeEach(() => void fakeStore());
afterEach(() => void vi.unstubAllGlobals());

/** Opens a tab of the game. The returned function loads the tab's page, each time with the same session storage. */
function openTab() {
  const device = localStorage;
  const own = fakeStore();
  vi.stubGlobal('localStorage', device);
  return async function load() {
    vi.resetModules();
    vi.stubGlobal('sessionStorage', own);
    return import('./signout');
  };
}

test('each open tab, or else the next start, tells once why the player was signed out', async () => {
  const [first, second] = [openTab(), openTab()];
  const told = async (tab: ReturnType<typeof openTab>) => (await tab()).kiesesOka();
  for (const load of [second, first]) (await load()).notePlayer();
  (await first()).noteSignOut('replaced');
  expect([await told(first), await told(first), await told(openTab())]).toEqual(['replaced', null, null]);
  expect([await told(second), await told(second)]).toEqual(['replaced', null]);

  (await first()).noteSignOut('banned');
  // The first tab is closed before it could tell the player.
  const next = openTab();
  expect([await told(next), await told(next)]).toEqual(['banned', null]);
  (await first()).noteSignOut('replaced');
  (await first()).forgetSignOut();
  expect(await told(openTab())).toBeNull();
});
