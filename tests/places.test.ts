import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ensureDemoAccount } from '../server/accounts/demo';
import { addExampleNotices } from '../server/places/examples';
import { addRival } from '../server/places/rival';
import { strongholds } from '../tools/maps/places';
import { type Journey, startJourney, waitForTown, signIn } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

const pin = (page: Page, name: string) => page.locator(`.poi-pin[title="${name}"]:visible`);

/** Hides the page and shows it again: the game then asks whether its server is there. */
const lookAway = (page: Page) =>
  page.evaluate(() => {
    for (const visibilityState of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }
  });

test('a player finds places to walk to, sees whose they are, and without a server only those that need none', async () => {
  const { name, password } = await ensureDemoAccount(game.server.game, { lat: 47.05, lon: 17.62, country: 'hu' });
  addExampleNotices(game.server.game);
  addRival(game.server.game, strongholds(`${game.mapsFolder}/hu.map`));
  const page = await game.newDevice({ permissions: [], hasTouch: true });
  await page.click('text=Already have an account? Log in');
  await signIn(page, name, password);
  await waitForTown(page);
  await page.locator('.poi-pin.near[title="Welcome, traveller"]:visible').waitFor();

  await page.locator('.poi-pin.owned[title="Vércse Színház"]:visible').click();
  const card = page.locator('#poi-popup');
  await card.locator('text=Blackthorn').waitFor();
  expect(await card.locator('#poi-distance').textContent()).toMatch(/^\d+ m$/);
  await page.click('#poi-close');

  await game.stopServer();
  await lookAway(page);
  await expect.poll(() => pin(page, 'Szent Mihály-templom').count()).toBe(0);
  expect(await pin(page, 'Sólyom-kút').count()).toBe(1);
  // The pins come back even for a player who only waits.
  await game.startServer();
  await pin(page, 'Szent Mihály-templom').waitFor();
});
