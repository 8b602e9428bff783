import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Journey, startJourney, NEWCOMER, newPlayer, PASSWORD, waitForTown, signIn } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

/** The windows that are open after the game has had time to open more. */
async function openWindows(page: Page): Promise<string[]> {
  await page.waitForSelector('[id$="-popup"]:visible');
  await page.waitForTimeout(5000);
  return page.locator('[id$="-popup"]:visible').evaluateAll((windows) => windows.map(({ id }) => id));
}

test('a new player meets the guide, the sign-in and the daily gift, each once and alone', async () => {
  await newPlayer(game, 'Ilka');
  const page = await game.device(NEWCOMER);
  await waitForTown(page);
  expect(await openWindows(page)).toEqual(['tutorial-popup']);
  for (let step = 0; step < 4; step++) await page.click('text="Next"');
  // A screen reader reads out the page of the guide that the player has turned to.
  expect(await page.locator('[aria-live="polite"]:visible').allInnerTexts()).toEqual([
    'Collect every day',
    expect.stringContaining('Sign in and'),
  ]);
  await page.click('text="Let\'s go!"');
  expect(await openWindows(page)).toEqual(['login-popup']);
  await signIn(page, 'Ilka', PASSWORD);
  await page.waitForSelector('text=Daily gold');
  expect(await openWindows(page)).toEqual(['notice-popup']);
  await page.click('#notice-ok');

  await page.reload();
  await waitForTown(page);
  await page.waitForTimeout(5000);
  expect(await page.locator('[id$="-popup"]:visible').count()).toBe(0);
});
