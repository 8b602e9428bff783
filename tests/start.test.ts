import { copyFile, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { waitingPage } from '../src/shell/offline/between';
import { INSECURE_HOST, type Journey, startJourney, waitForTown } from './journey';

/** A few streets from where the journeys begin. */
const AWAY = { latitude: 47.0525, longitude: 17.62, accuracy: 8 };

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

/** Puts another edition on the map host, in which the town has a new name. */
async function publishEdition(): Promise<void> {
  const file = join(game.mapsFolder, 'hu.map');
  const bytes = await readFile(file);
  for (const [old, fresh] of [
    [' v:', ' v:~'],
    ['Vércsevár', 'Vércsekút'],
  ] as const) {
    for (let at = bytes.indexOf(old); at >= 0; at = bytes.indexOf(old, at + 1)) bytes.write(fresh, at);
  }
  await writeFile(file, bytes);
}

/** Makes the browser behave like a Firefox that refuses all cookies and all 3D. */
function refuseMuch(): void {
  Object.defineProperties(globalThis, {
    localStorage: {
      get() {
        throw new Error('The operation is insecure.');
      },
    },
    // Creating a channel fails in that browser, too.
    BroadcastChannel: { value: undefined },
  });
  HTMLCanvasElement.prototype.getContext = () => null;
}

/** Removes the map, which fails while a page has its file open. */
async function removeMap(): Promise<string> {
  const root = await navigator.storage.getDirectory();
  return root.removeEntry('map-hu.data').then(() => 'removed', String);
}

test('a new player downloads the map, plays offline and in two tabs, and gets a new edition in both', async () => {
  const page = await game.newDevice();
  await page.waitForSelector('text=It seems you are here: Hungary.');
  await page.click('text=Download the map of Hungary');
  // The download may be over before anybody can look.
  await page.waitForSelector('text=/(0\\.\\d) MB \\/ \\1 MB/', { state: 'attached' });
  await waitForTown(page);
  await page.reload();
  await waitForTown(page);

  await page.evaluate(() => navigator.serviceWorker.ready);
  await game.goOffline();
  await page.reload();
  await waitForTown(page);
  await game.goOnline();

  const otherTab = await page.context().newPage();
  await otherTab.goto(game.address);
  await waitForTown(otherTab);
  await publishEdition();
  await page.reload();
  // The new map is offered once the sign-in window is closed, so that it interrupts nobody who is signing in.
  await page.click('#login-close');
  await page.waitForSelector('text=The game continues only with the new map');
  await page.click('#offer-accept');
  await page.waitForSelector('text=The map of Hungary has been updated.');
  // After a short walk, without a reload, both tabs show the town's new name.
  await page.context().setGeolocation(AWAY);
  for (const tab of [page, otherTab]) await tab.waitForSelector('#place-name:text("Vércsekút")');
});

test('a page that is put away lets go of the map, and starts anew when the player comes back to it', async () => {
  const page = await game.device();
  await waitForTown(page);
  const tell = (type: string) =>
    page.evaluate((name) => void dispatchEvent(new PageTransitionEvent(name, { persisted: true })), type);
  await tell('pagehide');
  await expect.poll(() => page.evaluate(removeMap)).toBe('removed');
  await tell('pageshow');
  await page.waitForSelector('text=Download the map of Hungary');
});

test('a player who refuses the position chooses the country, and then learns how to allow it', async () => {
  const file = (code: string) => join(game.mapsFolder, `${code}.map`);
  // With so many countries there is a list to choose from.
  for (const code of ['at', 'cz', 'li']) await copyFile(file('hu'), file(code));
  const page = await game.newDevice({ permissions: [], geolocation: AWAY });
  await page.waitForSelector('text=We could not work out where you are.');
  const opened = page.context().waitForEvent('page');
  await page.click('text=Privacy policy');
  await (await opened).waitForSelector('h1:text("Privacy")');
  await page.selectOption('#setup-map-select', { label: 'Hungary' });
  await page.click('text=Download the map of Hungary');
  await page.waitForSelector('text=Click the icon at the left of the address bar');
  await page.context().grantPermissions(['geolocation']);
  await page.click('#geo-retry');
  // The view moves to the player's position.
  await page.waitForSelector('#map[data-view*="/47.0525"]');
});

/** Opens the page with its HTML changed by `alter`, for a player without a map. */
async function alteredPage(alter: (page: string) => string): Promise<Page> {
  const page = await game.newDevice({ serviceWorkers: 'block' });
  await page.route(
    (url) => url.href === game.address,
    async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, body: alter(await response.text()) });
    },
  );
  await page.reload();
  return page;
}

test('the page that waits for a newer version doesn’t say that the game is lost', async () => {
  const page = await alteredPage((text) => waitingPage(text, 4000));
  expect(await page.locator('#booting .loading-ring').count()).toBe(1);
});

test('the game begins where a host lets none of the page’s own scripts run', async () => {
  const page = await alteredPage((text) => text.replace(/<script>.*?<\/script>/gs, ''));
  await page.waitForSelector('text=Download the map of Hungary');
});

test('whatever keeps the game from starting is told in a sentence', async () => {
  const insecure = await game.newDevice();
  await insecure.goto(game.address.replace('localhost', INSECURE_HOST));
  await insecure.waitForSelector('text=The game can only start over a secure connection (HTTPS).');
  await insecure.addInitScript(refuseMuch);
  await insecure.goto(game.address);
  await insecure.waitForSelector('text=WebGL 2 ✗');
  // Chrome 109, which lacks `toSorted`, can store maps, too.
  await insecure.addInitScript(() => Reflect.deleteProperty(Array.prototype, 'toSorted'));
  await insecure.reload();
  await insecure.waitForSelector('text=/sync ✓$/');

  const page = await game.newDevice();
  await page.route('**/i18n/en.json', (route) => route.fulfill({ status: 404 }));
  await page.reload();
  await page.waitForSelector('text=A játék szövegei nem tölthetők be.');
  await page.unroute('**/i18n/en.json');
  await page.route('**/assets/index-*.js', (route) => route.abort());
  await page.reload();
  await page.waitForSelector('text=The game could not be loaded.');
  await page.unroute('**/assets/index-*.js');
  // Acts like a browser whose cache keeps a script that was cut short, until the page itself fetches the script again.
  let isCut = true;
  await page.route('**/assets/index-*.js', (route) => {
    isCut &&= route.request().resourceType() !== 'fetch';
    return isCut ? route.fulfill({ contentType: 'text/javascript', body: 'export' }) : route.continue();
  });
  await page.reload();
  await page.click('#booting-late button');
  await page.waitForSelector('text=Download the map of Hungary');

  // The map would be black without its colours.
  let lost = 0;
  await page.route('**/themes/*.css', (route) => (++lost < 5 ? route.abort() : route.continue()));
  // What an extension adds to the page may fail as well, and is no reason to give up.
  await page.addInitScript(() =>
    addEventListener('DOMContentLoaded', () => {
      document.head.insertAdjacentHTML('beforeend', '<link rel="stylesheet" crossorigin href="lost.css">');
      JSON.parse('{');
    }),
  );
  await page.reload();
  await page.waitForSelector('#booting .loading-ring');
  await page.waitForSelector('text=Download the map of Hungary');
  const ground = await page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--map-bg'));
  expect(ground).not.toBe('');

  const store = await page.context().newCDPSession(page);
  const { origin } = new URL(game.address);
  await store.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 100_000 });
  await page.click('text=Download the map of Hungary');
  await page.waitForSelector('text=There is no room left on this device for the map.');
  await store.send('Storage.overrideQuotaForOrigin', { origin });
  await page.click('text=Download the map of Hungary');
  await waitForTown(page);

  // A player who has the map needs no more room.
  await store.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 });
  await page.reload();
  await waitForTown(page);
});
