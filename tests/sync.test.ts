import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Journey, startJourney, newPlayer, PASSWORD, reopenWith, sendLogin, signIn } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

const CHAPEL = 'Chapel|chapel|-107000,-50000';
const NEW_PLAYER = { coins: 10, bag: {} };

/** What the server holds of a player. */
function saved(id: string) {
  const { db } = game.server.game;
  const { state = '{}' } = db.get<{ state: string }>('SELECT state FROM progress WHERE account = ?', [id]) ?? {};
  const items = db.all<{ item: string; got: number }>('SELECT item, got FROM bags WHERE account = ?', [id]);
  const bag = Object.fromEntries(items.map(({ item, got }) => [item, got]));
  return { coins: (JSON.parse(state) as { coins?: number }).coins, bag };
}

const holderOf = (place: string) =>
  game.server.game.db.get<{ holder: string }>('SELECT holder FROM places WHERE key = ?', [place])?.holder;

const seesCoins = (page: Page, coins: number) =>
  page.waitForFunction((n) => localStorage.getItem('kestrine.coins') === n, String(coins));

/** Signs in on the first screen, for which the device needs no map. */
async function enter(page: Page, name: string): Promise<void> {
  await page.click('text=Already have an account? Log in');
  await sendLogin(page, name, PASSWORD);
}

const loseNextAnswer = (path: string) =>
  game.server.app.inject({ method: 'POST', url: '/test/next', payload: { path, drop: 'before' } });

test('the same game goes on on another device, and what was spent stays spent', async () => {
  const id = await newPlayer(game, 'Ilka');
  const phone = await game.newDevice();
  await enter(phone, 'Ilka');
  await expect.poll(() => saved(id)).toEqual(NEW_PLAYER);
  const at = Date.now();
  const claim = { id: 'claim', at, by: 'Ilka', kind: 'claim' };
  const place = { type: 'chapel', name: 'Chapel', last: at, owner: 'Ilka', since: at, claims: 1, entries: [claim] };
  await reopenWith(game, phone, {
    coins: 77,
    inventory: { v: 2, got: { makk: 3 }, sold: {} },
    chronicle: { v: 1, kulcs: 2, places: { [CHAPEL]: place } },
  });
  await expect.poll(() => saved(id)).toEqual({ coins: 77, bag: { makk: 3 } });
  await expect.poll(() => holderOf(CHAPEL)).toBe(id);

  const tablet = await game.newDevice();
  await enter(tablet, 'Ilka');
  await seesCoins(tablet, 77);
  await tablet.waitForFunction(
    ([bag = '', places = '']) =>
      localStorage.getItem('kestrine.inventory')?.includes(bag) &&
      localStorage.getItem('kestrine.chronicle')?.includes(places),
    ['"makk":3', CHAPEL],
  );
  await loseNextAnswer('/me/progress');
  await reopenWith(game, tablet, { coins: 60 });
  await expect.poll(() => saved(id).coins).toBe(60);
  await seesCoins(tablet, 60);

  // The phone's session has ended, since the player signed in on the tablet.
  await phone.reload();
  await enter(phone, 'Ilka');
  await seesCoins(phone, 60);
  await phone.click('.lang-picker summary');
  await phone.click('[data-lang=de]');
  await phone.waitForSelector('html[lang=de]');
  await tablet.reload();
  await enter(tablet, 'Ilka');
  await tablet.waitForSelector('html[lang=de]');
  await seesCoins(tablet, 60);
});

test('who signs in on another player’s device finds their own game, and leaves the other’s alone', async () => {
  const [ilona, bors] = [await newPlayer(game, 'Ilona'), await newPlayer(game, 'Bors')];
  const page = await game.device();
  await signIn(page, 'Ilona', PASSWORD);
  await expect.poll(() => saved(ilona)).toEqual(NEW_PLAYER);
  await reopenWith(game, page, { coins: 77, inventory: { v: 2, got: { makk: 3 }, sold: {} } });
  await expect.poll(() => saved(ilona)).toEqual({ coins: 77, bag: { makk: 3 } });

  const signOut = async () => {
    await page.click('#menu-button');
    await page.click('text="Sign out"');
    await page.waitForSelector('text=Signed out.');
    await page.reload();
  };
  await signOut();
  await signIn(page, 'Bors', PASSWORD);
  // Bors gets a gift of his own, whatever the other player was given today.
  await page.click('#notice-ok');
  await seesCoins(page, 15);
  await expect.poll(() => saved(bors)).toEqual({ ...NEW_PLAYER, coins: 15 });
  await reopenWith(game, page, { coins: 20 });
  await expect.poll(() => saved(bors)).toEqual({ ...NEW_PLAYER, coins: 20 });

  await signOut();
  await signIn(page, 'Ilona', PASSWORD);
  await seesCoins(page, 77);
  expect([saved(ilona), saved(bors)]).toEqual([
    { coins: 77, bag: { makk: 3 } },
    { ...NEW_PLAYER, coins: 20 },
  ]);

  // What couldn't be saved before somebody else signed in comes back.
  await game.stopServer();
  await reopenWith(game, page, { coins: 90 });
  await signOut();
  await game.startServer();
  await page.reload();
  await signIn(page, 'Bors', PASSWORD);
  await seesCoins(page, 20);
  await signOut();
  await signIn(page, 'Ilona', PASSWORD);
  await expect.poll(() => [saved(ilona).coins, saved(bors).coins]).toEqual([90, 20]);
});
