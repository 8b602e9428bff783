import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Journey, startJourney, newPlayer, PASSWORD, waitForTown, signIn, storeMap } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

async function openSettings(page: Page): Promise<void> {
  await page.click('#menu-button');
  await page.click('#menu-settings');
}

const storedGames = (page: Page) => page.evaluate(() => caches.keys());

const storedMaps = (page: Page) =>
  page.evaluate(async () => {
    const names: string[] = [];
    for await (const name of (await navigator.storage.getDirectory()).keys()) names.push(name);
    return names.filter((name) => name.startsWith('map-'));
  });

test('the stored game outlasts every try to renew it without a network, a new language waits for one, and a map goes', async () => {
  const id = await newPlayer(game, 'Ilka');
  const languageOfAccount = () =>
    game.server.game.db.get<{ lang: string }>('SELECT lang FROM accounts WHERE id = ?', [id])?.lang;
  const page = await game.device();
  await page.evaluate(storeMap, [`${new URL(game.address).searchParams.get('maps')}/hr.map`, 'map-hr.data']);
  await page.reload();
  await waitForTown(page);
  await signIn(page, 'Ilka', PASSWORD);
  await page.evaluate(() => navigator.serviceWorker.ready);
  const stored = await storedGames(page);

  await game.goOffline();
  await openSettings(page);
  await page.click('text="Update to the latest version"');
  await page.waitForSelector('text=Could not reach the server.');
  await page.goto(`${game.address}&fresh=1`);
  await page.waitForURL(/\?v=/);
  expect(await storedGames(page)).toEqual(stored);
  await page.goto(game.address);
  await openSettings(page);
  await page.click('.lang-picker summary');
  await page.click('[data-lang=de]');
  await page.waitForSelector('html[lang=de]');
  await waitForTown(page);
  await openSettings(page);
  await page.waitForSelector('text=Keine Verbindung zum Server');

  await game.goOnline();
  expect(languageOfAccount()).not.toBe('de');
  await page.goto(game.address);
  await expect.poll(languageOfAccount).toBe('de');
  await openSettings(page);
  await Promise.all([page.waitForEvent('load'), page.click('text="Neueste Version laden"')]);

  await waitForTown(page);
  await openSettings(page);
  await page.click('[data-code=hr]');
  await page.waitForSelector('#set-confirm :text("Kroatien")');
  await page.click('#set-confirm .danger');
  await page.waitForURL((url) => url.search === '');
  await waitForTown(page);
  expect(await storedMaps(page)).toEqual(['map-hu.data']);
});
