import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import bank from '../public/i18n/quiz/en.json';
import { ensureDemoAccount } from '../server/accounts/demo';
import { evaluate, type Terms } from '../src/trials/riddle/riddle';
import { type Journey, startJourney, newPlayer, PASSWORD, waitForTown, signIn } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

const rightAnswers = new Map(bank.faith.map(({ q, a, c }) => [q, a[c] ?? '']));

async function answerQuiz(page: Page): Promise<void> {
  for (const n of [1, 2, 3]) {
    await page.waitForSelector(`text=question ${n} / 3`);
    const question = (await page.textContent('.quiz > h3')) ?? '';
    // A place on the map may have the same name as the answer.
    const answers = page.locator('.quiz').getByRole('button');
    await answers.getByText(rightAnswers.get(question) ?? '', { exact: true }).click();
    await page.click('text=Continue');
  }
}

const OPERATORS: Record<string, Terms[number]> = { '+': '+', '−': '-', '×': '*' };

/** The terms of a row before its "=". */
const termsOf = (signs: string[]): Terms =>
  signs
    .slice(
      0,
      signs.findIndex((sign) => sign.startsWith('=')),
    )
    .map((sign) => OPERATORS[sign] ?? (sign === 'kard' ? sign : Number(sign)));

/** The answer to a riddle with one symbol, worked out from its board. */
async function solveEasyRiddle(page: Page): Promise<number> {
  const rows = await page
    .locator('.riddle-board > p')
    .evaluateAll((drawn) =>
      drawn.map((row) => [...row.childNodes].map((sign) => (sign.nodeName === 'IMG' ? 'kard' : sign.textContent))),
    );
  const [row = [], question = []] = rows.map((signs) => signs.map((sign) => (sign ?? '').trim()));
  const result = Number(row.at(-1)?.slice(1));
  const kard = [1, 2, 3, 4, 5, 6, 7, 8, 9].find((value) => evaluate(termsOf(row), { kard: value }) === result);
  return evaluate(termsOf(question), { kard });
}

/** Presses each key in the moment when it lights up: on a busy machine a timer would come too late to win. */
const fight = (page: Page) =>
  page.evaluate(() => {
    new MutationObserver(() =>
      document.querySelector('.battle-keys > .lit')?.dispatchEvent(new PointerEvent('pointerdown')),
    ).observe(document.body, { subtree: true, attributeFilter: ['class'] });
  });

const purse = (page: Page) =>
  page.evaluate(() => ['coins', 'xp'].map((name) => Number(localStorage.getItem(`kestrine.${name}`))));

test('a player walks to a free church and wins its quiz, its riddle and its battle: the place is the player’s to guard, for all to see', async () => {
  const { name, password } = await ensureDemoAccount(game.server.game, { lat: 47.05, lon: 17.62, country: 'hu' });
  const page = await game.newDevice({ permissions: [] });
  await page.click('text=Already have an account? Log in');
  await signIn(page, name, password);
  await waitForTown(page);
  const [coins = 0, xp = 0] = await purse(page);

  await page.locator('.poi-pin[title="Szent Mihály-templom"]:visible').click();
  await page.click('text=Walk there (demo)');
  await page.click('#poi-chronicle');
  await page.waitForSelector('text=Nothing is written here yet.');
  await page.click('#poi-back');
  await page.click('#poi-quests:text("TRIALS")');
  await page.click('text=The trial of faith');
  await answerQuiz(page);
  await page.waitForSelector('#poi-claim:has-text("1 battle + 1 riddle to go")');
  // A player's first win at a type of place brings 25 more experience.
  expect(await purse(page)).toEqual([coins + 4, xp + 10 + 25]);

  await page.click('text=Back');
  await page.click('text=Trial of Wits');
  await page.click('text=Easy');
  await page.keyboard.type(String(await solveEasyRiddle(page)));
  await page.keyboard.press('Enter');
  await page.waitForSelector('#poi-claim:has-text("1 battle to go")');
  expect(await purse(page)).toEqual([coins + 4 + 2, xp + 10 + 25 + 6]);
  await page.click('text=Back');
  expect(await page.locator('.quest').allTextContents()).toEqual(['BattleClash']);

  await page.click('text=Clash');
  await fight(page);
  await page.click('.game .main-button');
  await page.waitForSelector('#notice-popup:has-text("You have claimed this location!")');
  await page.click('#notice-ok');
  const mine = page.locator('.poi-pin.mine[title="Szent Mihály-templom"]:visible');

  // By keyboard: the player stands there, so the compass pill under the marker covers the pin.
  await mine.press('Enter');
  await page.click('#poi-quests:text("Defence")');
  // Without mercenaries, a button leads to the market. Closing that leads back here.
  await page.click('#guard-market');
  await page.click('#market-guard');
  await page.click('#market-count-more');
  await page.click('#market-days-more');
  const [beforeHire = 0] = await purse(page);
  await page.click('#market-buy');
  await page.click('#notice-ok');
  expect(await purse(page)).toEqual([beforeHire - 12, expect.any(Number)]);
  await page.click('#market-close');
  await page.click('#guard-count-more');
  await page.click('#guard-days-more');
  await page.click('#guard-place');
  await page.waitForSelector('#notice-popup:has-text("2 quizzes + 2 battles + 1 riddle")');
  await page.click('#notice-ok');

  const rival = await game.device();
  await newPlayer(game, 'Bors');
  await signIn(rival, 'Bors', PASSWORD);
  await rival.locator('.poi-pin.owned[title="Szent Mihály-templom"]:visible').click();
  await rival.waitForSelector('#poi-guard:text("2")');
  await rival.waitForSelector('#poi-claim:has-text("2 quizzes + 2 battles + 1 riddle")');
});
