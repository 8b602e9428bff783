import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ensureDemoAccount } from '../server/accounts/demo';
import { type Journey, startJourney, waitForTown, signIn } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

test('a player without a position signs in to the demo and walks by taps into the next town', async () => {
  const village = { lat: 47.0274, lon: 17.6178, country: 'hu' };
  const { name, password } = await ensureDemoAccount(game.server.game, village);
  const page = await game.newDevice({ permissions: [], hasTouch: true });
  // The sun is setting there, which the clock alone can't tell.
  const now = Date.now() / 1000;
  const forecast = { daily: { sunrise: [now - 30_000], sunset: [now] } };
  await page.route(/weather\?lat=47\.0&lon=17\.6$/, (route) => route.fulfill({ json: forecast }));

  await page.click('text=Already have an account? Log in');
  await signIn(page, name, password);
  await page.waitForSelector('text=Tap the map to walk there.');
  await page.waitForSelector('#place-name:text("Darutelek")');
  await page.waitForSelector('html[data-daytime=dusk]');
  await waitForTown(page);
  let tries = 0;
  const walkNorth = async () => {
    // A tap may have met a pin on the way, or the player's own marker: the next one goes beside it.
    await page.keyboard.press('Escape');
    await page.touchscreen.tap(146 + 60 * (tries++ % 3), 130);
    return page.textContent('#place-name');
  };
  await expect.poll(walkNorth, { interval: 500 }).toBe('Vércsevár');
});

/** Draws a finger over the map. */
async function pan(page: Page): Promise<void> {
  const screen = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: 100, y: 300 });
  for (let x = 120; x <= 300; x += 20) await touch('touchMove', { x, y: 300 });
  await touch('touchEnd');
}

/** The view once it has come to rest. It glides frame by frame, and frames are slow on a busy machine. */
const restingView = (page: Page): Promise<string | undefined> =>
  page.evaluate(async () => {
    const { dataset } = document.getElementById('map') as HTMLElement;
    let since = performance.now();
    let before = dataset.view;
    for (let frames = 0; frames < 5 || performance.now() - since < 900; frames++) {
      await new Promise(requestAnimationFrame);
      if (dataset.view === before) continue;
      before = dataset.view;
      since = performance.now();
      frames = 0;
    }
    return before;
  });

test('the marker stands still in a noisy position, and the map turns with the walk and comes back to it', async () => {
  const page = await game.device({ hasTouch: true });
  await waitForTown(page);
  await page.click('#login-close');
  // The canvas fills the screen, however many pixels that has.
  expect(await page.locator('#map > canvas').boundingBox()).toMatchObject({ width: 412, height: 800 });
  const goTo = async (longitude: number, latitude = 47.05) => {
    await page.context().setGeolocation({ longitude, latitude, accuracy: 12 });
    return restingView(page);
  };

  const home = await goTo(17.62);
  for (const metre of [3, -4, 2, -3]) expect(await goTo(17.62 + metre * 1.3e-5, 47.05 - metre * 5e-6)).toBe(home);

  await goTo(17.6203);
  await goTo(17.6206);
  // The map stops turning five degrees short of the walk's direction, so that it doesn't sway with inaccurate
  // positions.
  await page.waitForSelector('#map[data-view$="17.62060/275/42"]');

  // The map comes back to the player after some time on the page's clock, which must stand still while a slow machine
  // draws.
  const setClock = (ms: number) => page.evaluate((now) => void (Date.now = () => now), ms);
  const panned = Date.now();
  await setClock(panned);
  await pan(page);
  // The east is at the top, so a finger that moves to the right brings what lies further north into view.
  for (const east of [17.6209, 17.6212]) expect(await goTo(east)).toMatch(/47\.051\d\d\/17\.620/);
  await setClock(panned + 8000);
  await goTo(17.6215);
  await page.waitForSelector('#map[data-view*="47.05000/17.62150"]');

  // Browsers remember all addresses, so none may say where the player was. A reload keeps the view all the same.
  expect(page.url()).toBe(game.address);
  await page.context().clearPermissions();
  await page.reload();
  await page.waitForSelector('#map[data-view*="47.05000/17.62150"]');
  await page.goto(`${game.address}&lat=47.03#17/47.04/17.61`);
  await page.waitForSelector('#map[data-view*="47.04000/17.61000"]');
  expect(page.url()).toBe(game.address);
});
